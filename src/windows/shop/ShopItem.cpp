/*
 * Draws one row of the shop's list and turns a drag on it into a scroll or a purchase. OnShow
 * works the row's plain Info up into a ShopItemInfo, and Init paints the view from that. Each drag
 * event goes to the scroller first; only then does OnDrag decide whether the row is pulled along,
 * sent back or bought. Buy notes the kind in static members that all rows share, and
 * OnPlacementEnded reads them when the site is confirmed, to bring the shop back.
 */
#include "windows/shop/ShopItem.h"

#include "camera/GameCamera.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "entities/construction/EntityBuilder.h"
#include "presentation/switching/ModeSwitcher.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/ItemPrefab.h"
#include "windows/shop/ShopItemInfo.h"
#include "windows/shop/ShopWindow.h"

FIELDS(ShopItem, image, newBuildingImage, coinImage, nameText, priceText, countText, descriptionText, infoButton,
       modeSwitcher, dragger, scroller, takeMoney, tooDear, laterPrice)

static constexpr float AppearSeconds = 0.2f, PumpDelay = 0.5f, PumpSeconds = 0.5f;
static constexpr float PullExponent = 0.65f, ReturnFactor = 0.1f, RestDistance = 0.1f;

static bool IsUIRestricted() { return GameCamera::IsRestricted(GameCamera::Restrictions::UI); }

EntityData* ShopItem::Entity() const { return entity; }
ShopItem::Modes ShopItem::Mode() const { return Modes(modeSwitcher->Mode()); }

void ShopItem::OnWake() {
    if (!scroller) scroller = GetObject().GetComponentAbove<ScrollView>();
    // Plays on the dragger, so the scale of the row's own object stays free for the pump in
    // ShowAnimation.
    tweener = TweenScaleMulti::Begin(dragger->GetObject(), AppearSeconds, Vector3(1),
                                     {Vector3(0.1f), Vector3(1.1f), Vector3(1)});
    infoButton->RemoveAllListeners();
    infoButton->OnClick.Add<&ShopItem::ShowHint>(this);
    // The balance can change while the row is in sight, and the price's colour has to follow it.
    PlayerItems::ItemsUpdatedEventGlobal.Add<&ShopItem::ShowPriceAnew>(this);
}

void ShopItem::OnEnable() {
    tweener->ResetToBeginning();
    tweener->PlayForward();
}

// A hidden row hears no more of its drag, and the list would wait for that finger for ever.
void ShopItem::OnDisable() {
    if (!finger || !scroller) return;
    // The exchange empties finger before the scroller is told, so the same lift can't be passed on
    // twice.
    PointerEvent lifted{.finger = *std::exchange(finger, std::nullopt)};
    scroller->OnDragEnd(lifted);
}

// Drawing

void ShopItem::OnShow() {
    // Data that is worked up already is drawn as it is. The terms aren't asked for again, and the
    // pump doesn't repeat.
    if (const auto* kept = data.As<ShopItemInfo>()) return Init(*kept);
    auto info = std::make_shared<ShopItemInfo>(*data.As<Info>());
    data = info;
    Init(*info);
    if (info->Pump) StartRoutine(ShowAnimation(info->LevelNeeded()));
}

void ShopItem::Init(const ShopItemInfo& info) {
    // The view may have served another row before. A pump cut short would leave it at an odd
    // scale, and a pull would leave the dragger off its anchor, so both are undone first.
    if (auto* pump = GetComponent<TweenScaleMulti>()) pump->SetEnabled(false);
    GetObject().SetLocalScale(Vector3(1));
    returning.Stop();
    dragger->SetAnchoredPosition({});

    entity = info.Data;
    // The verdict dates from when the Info was made; it isn't asked for anew here.
    _active = info.Buyable.IsSuccess();
    modeSwitcher->SetMode(info.Mode);
    for (Image* picture : image) picture->SetSprite(entity->icon);
    nameText->SetText(info.Name);
    countText->SetEnabled(!info.CountText.empty());
    countText->SetText(info.CountText);
    ShowNewBadge(_active && info.IsNew);
    ShowLaterPrice(_active ? info.Pack : nullptr);
    if (_active) SetItemDescription(info);
    else descriptionText->SetText(info.Description);
}

void ShopItem::SetItemDescription(const ShopItemInfo& info) {
    priceText->SetText(info.PriceText);
    // Without a pack, or where no money is taken, the price counts as payable. At a price of 50, a
    // balance of 50 will do and 49 won't. This changes only the colour and tooDear; _active is
    // left alone.
    const bool canPay =
        !info.Pack || !takeMoney || PlayerItems::Current()->ItemCount(info.Pack->Item.Id()) >= info.Pack->Price();
    priceText->SetColor(canPay ? StandartColor() : BadColor());
    if (tooDear) tooDear->SetActive(!canPay);
    if (const ItemData* currency = info.Pack ? info.Pack->ItemType() : nullptr) coinImage->SetSprite(currency->icon);
}

void ShopItem::ShowPriceAnew() {
    // The event can reach a view that has no worked-up data yet, or one whose kind is refused and
    // shows a reason instead of a price.
    const auto* info = data.As<ShopItemInfo>();
    if (info && _active) SetItemDescription(*info);
}

void ShopItem::ShowLaterPrice(const EntityBuildData* pack) {
    if (!laterPrice) return;
    // Cleared even when there is no pack, or the items of the kind shown before would stay.
    laterPrice->Clear();
    if (!pack) return;
    for (int index = 0; const Item& item : pack->FinalizePrice)
        laterPrice->GetItem<ItemPrefab>(index++)->ShowPlainCount(item);
}

void ShopItem::ShowNewBadge(bool shown) { newBuildingImage->GetObject().SetActive(shown); }

Routine ShopItem::ShowAnimation(int levelNeeded) {
    // The shop may still be opening, which ends by taking any floating message away.
    co_await NextFrame();
    if (levelNeeded > 0) SoaringText::Show(levelNeeded, 0);
    co_await Seconds(PumpDelay);
    static const std::array<Vector3, 3> stages{{{0.95f, 0.95f, 1}, {1.1f, 1.1f, 1}, {1, 1, 1}}};
    // Begun on the row's own object, which is where Init looks for the tween to switch it off.
    TweenScaleMulti::Begin(GetObject(), PumpSeconds, Vector3(1), stages);
}

void ShopItem::ShowHint() { ShopWindow::Instance()->HintShow(entity, GetObject().Position()); }

// Dragging

void ShopItem::OnDragPossible(PointerEvent& event) { scroller->OnDragPossible(event); }

void ShopItem::OnDragBegin(PointerEvent& event) {
    // The first finger keeps the row until it is lifted or let go; a second one is ignored.
    if (finger) return;
    finger = event.finger;
    scroller->OnDragBegin(event);
}

void ShopItem::OnDrag(PointerEvent& event) {
    // An empty finger equals no event's finger, so whatever still arrives after a purchase or a
    // release is dropped here.
    if (finger != event.finger) return;
    scroller->OnDrag(event);
    if (!IsInSight()) {
        // This view is about to serve another row: the list goes on with the finger by itself.
        event.dragged = &scroller->GetObject();
        // The scroller gets no OnDragEnd here, because for it the drag goes on.
        finger.reset();
        StartRoutine(returning, Return());
    } else if (!MayLeaveList(event)) {
        // The list has scrolled already; the row just isn't pulled any further.
        return;
    } else if (IsFarEnough(event)) {
        // Comes before Buy, so that the list is rid of the finger before the shop closes. It also
        // starts the way back, which Buy then stops.
        OnDragEnd(event);
        Buy();
    } else {
        PullAlong(event);
    }
}

void ShopItem::OnDragEnd(PointerEvent& event) {
    if (finger != event.finger) return;
    finger.reset();
    scroller->OnDragEnd(event);
    StartRoutine(returning, Return());
}

// Only the first finger can carry a site over the map.
bool ShopItem::MayLeaveList(const PointerEvent& event) const {
    if (!_active || !ShopWindow::Instance()->IsOpened() || event.position != Input::PointerPosition()) return false;
    if (!MayTakeOut.All(true, *entity)) return false;
    return !IsUIRestricted() || !GameCamera::CheckUIClickBlocked(&GetObject(), true);
}

bool ShopItem::IsFarEnough(const PointerEvent& event) {
    // What counts is where the finger is, not how far it has moved. On a screen 1000 wide, 351
    // buys and 350 doesn't.
    return event.position.x / float(Screen::Size().x) > popTreshold;
}

bool ShopItem::IsInSight() const {
    return Frame::Of(GetObject()).ScreenRect().Overlaps(scroller->Viewport().ScreenRect());
}

void ShopItem::PullAlong(const PointerEvent& event) {
    // Otherwise the routine would go on drawing the row back each frame, against the finger.
    returning.Stop();
    // Measured from where the press began, in canvas units, so nothing adds up from one event to
    // the next.
    Vector2 pull = (event.position - event.pressPosition) / Canvas::ScaleFactor();
    // The row lags more the farther it is pulled: 100 units become about 20, which dragDelta makes
    // 40. The power is taken of the absolute value, since a negative base would give NaN, and the
    // sign is put back afterwards.
    pull.x = std::copysign(std::pow(std::abs(pull.x), PullExponent), pull.x);
    dragger->SetAnchoredPosition(pull * dragDelta);
}

Routine ShopItem::Return() {
    while (glm::length(dragger->AnchoredPosition()) > RestDistance) {
        // A tenth is left after each frame: 40 goes to 4, 0.4 and 0.04, which is below
        // RestDistance. The last step to zero is made after the loop, as multiplying alone would
        // hardly get there.
        dragger->SetAnchoredPosition(dragger->AnchoredPosition() * ReturnFactor);
        co_await NextFrame();
    }
    dragger->SetAnchoredPosition({});
}

// Buying

const EntityData* ShopItem::LastBought() { return lastBought; }

void ShopItem::Buy() {
    returning.Stop();
    dragger->SetAnchoredPosition({});
    openShop = false;
    lastBought = entity;
    // A different kind ends the run of purchases, so OpenShop won't explain a refusal for the
    // earlier one.
    if (cameBackWith != entity) cameBackWith = nullptr;
    EntityBuilder::CreateDraggable(*entity, takeMoney);
    // The site closes it. A second time would end its way out at once.
    if (ShopWindow::Instance()->IsOpened()) ShopWindow::Instance()->Close();
}

void ShopItem::Install() { EntityBuilder::OnGlobalConfirm.AddOnce<&ShopItem::OnPlacementEnded>(); }

void ShopItem::OnPlacementEnded(EntityBuilder& site, bool confirmed) {
    // Forgetting comes first, so that the next line fails and the shop stays shut while the UI is
    // restricted.
    if (IsUIRestricted()) ForgetLastBought();
    if (lastBought && confirmed && site.Entity() == lastBought) OpenShop(*lastBought);
}

// Say there is room for two. After the first is placed the shop returns and cameBackWith holds the
// kind. After the second CanBuy fails, the exchange finds the same kind, and the reason is shown
// once. Had there been room for one only, cameBackWith would be empty and nothing would be said.
void ShopItem::OpenShop(EntityData& kind) {
    if (openShop) return;
    if (ExShop::CanBuy(&kind).IsSuccess()) {
        openShop = true;
        cameBackWith = &kind;
        ShopWindow::Show(&kind);
    } else if (std::exchange(cameBackWith, nullptr) == &kind) {
        SoaringText::Show(ShopItemInfo(Info(kind, false)).Refusal());
    }
}
