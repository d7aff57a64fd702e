/*
 * Leads the player to buy and place a kind of entity until he owns enough of it. The state starts
 * at Shopping or WaitForAvailable, turns to Placing when a site is put down, and returns to
 * Shopping if the site is lost or more are wanted. Changes short of the end go through
 * UpdateStage, which clears the last hints and shows the way through the shop, from ShopGuide, or
 * the place to build. OnBegin has to find the kind in the shop first, since later code uses the
 * guide and the shop data unchecked.
 */
#include "game_steps/guided/TutorialPrefabBuyItem.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/guided/Guidance.h"
#include "game_steps/guided/KindGhost.h"
#include "game_steps/guided/ShopGuide.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "ui/pointers/FloatingGUI.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(TutorialPrefabBuyItem, Entity, AutoTarget, DesiredCount, QuitIsUnbuyable, UsePreferedPosition, PreferedPosition,
       preferedPositionTrans, TextClickShop, TextSelectCategory, TextSelectSubcategory, TextBuyObject,
       TextConfirmBought, SpeakerObject, UnblockOpenPart, AutoCloseShop, AutoOpen)
CONSTANTS(TutorialPrefabBuyItem, Name)

using Position = UITutorialInterface::TutorialPosition;
using Restrictions = InputRestrictions::Restrictions;

// How far beside the place it may be put, in lengths of its footprint's diagonal.
static constexpr float ToleratedMiss = 0.75f;
static constexpr int PreferedPositionRadius = 8;
// So much of the screen at each side shows too little of a site to take hold of it.
static constexpr float ScreenEdge = 0.1f;
// How high its buttons stand over it.
static constexpr float ButtonsHeight = 3;

std::string TutorialPrefabBuyItem::Autoname() const {
    return Entity ? Base::Autoname() + ": " + Entity->Name() : Base::Autoname();
}

// Beginning and end

void TutorialPrefabBuyItem::OnBegin() {
    Targets().clear();
    UITargets().clear();
    GameCamera::UpdateRestrictions(TargetsKey());
    guide = Make<ShopGuide>(Entity.Get());
    if (!guide->IsListed()) {
        Log::Error(Format("The shop has no {0}", Entity ? Entity->Name() : "entity without a kind"), this);
        return Complete();
    }
    entityShopData = Entity->GetData<ComponentShopData>();
    // A positive DesiredCount is a total to own; zero or less is an amount to add to what is owned
    // now. With 3 owned, 5 means 5, -2 gives 3 + 2 = 5, and 0 gives 3, which is met at once.
    desiredCountTemp = DesiredCount > 0 ? DesiredCount : PlayerEntities::Current()->CountOf(Entity) - DesiredCount;
    if (!CanBuy()) return Complete();

    Guidance::GiveWayToOtherWindows(*this, {&ThisTurn(), [this] { UpdateStage(); }});
    // A marker that is already assigned is used where it stands. Either kind is destroyed by the
    // undo entry below.
    if (UsePreferedPosition && !preferedPositionTrans) {
        preferedPositionTrans = &SceneObject::Create("temp");
        UpdatePreferedPosition(nullptr);
    }
    if (preferedPositionTrans)
        Undo().Add(preferedPositionTrans.Get(), [marker = preferedPositionTrans] {
            if (marker) DestroyNow(marker.Get());
        });
    builder = nullptr;
    Subscribe();
    state = IsOnSale() ? State::Shopping : State::WaitForAvailable;
    AddPause();

    // OnShopOpen and the guide's listener can run inside Show, so the phase is compared before the
    // stage is drawn.
    const uint32_t begun = Phase();
    if (AutoOpen == OpenType::OpenShop) ShopWindow::Show(Entity);
    if (IsStillIn(begun)) UpdateStage();
}

void TutorialPrefabBuyItem::Subscribe() {
    Listen<&Self::NotAllowed>(Map::BeforeDragCancel);
    Listen<&Self::OnMissplaced>(Map::BeforeDragCancel);
    Listen<&Self::OnPlaced>(EntityBuilder::OnGlobalPlaced);
    Listen<&Self::KeepSiteInSight>(GameCamera::OnScrollEnd);
    Listen<&Self::KeepSiteInSight>(GameCamera::OnClick);
    // A build time under 1 waits for the finished entity, while a longer one counts from the
    // confirmation, so the step needn't last through the construction: 0.5 listens to
    // OnGlobalBuilt, 60 to OnGlobalConfirm.
    if (entityShopData->GetBuildTime() < 1) Listen<&Self::OnBuilt>(EntityBuilder::OnGlobalBuilt);
    else Listen<&Self::OnBought>(EntityBuilder::OnGlobalConfirm);

    guide->Follow({&ThisTurn(), [this] { UpdateStage(); }});
    Listen<&Self::OnShopOpen>(ShopWindow::Instance()->OnThisOpened);
    Listen<&Self::MayTakeOut>(ShopItem::MayTakeOut);
    Listen<&Self::CheckAvailable>(PlayerItems::Current()->ItemsUpdatedEvent);
}

TutorialPrefab::StateRes TutorialPrefabBuyItem::OnStageChangedLast() {
    UITutorialInterface::Hide();
    return StateRes::Continue;
}

void TutorialPrefabBuyItem::OnEnd() {
    if (ShopWindow* shop = ShopWindow::Instance(); shop && AutoCloseShop && shop->IsOpened()) shop->Close();
    Guidance::Clear(*this);
    if (GameCamera* camera = GameCamera::Instance()) camera->Zoom(GameCamera::ZoomLevel::Normal);
}

bool TutorialPrefabBuyItem::IsOnSale() const { return entityShopData && entityShopData->CanBuy().IsSuccess(); }

// Without QuitIsUnbuyable only the count matters, so this can be true of a kind that isn't on
// sale; the state WaitForAvailable is for that case.
bool TutorialPrefabBuyItem::CanBuy() const {
    return PlayerEntities::Current()->CountOf(Entity) < desiredCountTemp && (!QuitIsUnbuyable || IsOnSale());
}

// Guidance

void TutorialPrefabBuyItem::UpdateStage() {
    if (IsComplete()) return;
    const uint32_t begun = Phase();
    Guidance::Clear(*this);
    // Clearing may set off listeners that move the step on; what follows would then draw over the
    // newer phase.
    if (!IsStillIn(begun)) return;
    GameCamera::Disallow(this);
    guide->SetRowAwaited(false);
    if (state == State::Placing) ShowPlacing();
    else if (state != State::End) ShowShopping();
}

void TutorialPrefabBuyItem::ShowShopping() {
    if (!guide->IsListed()) return;
    const ShopGuide::Stop stop = guide->Where();
    if (stop == ShopGuide::Stop::AtList) return PointAtRow();
    ShowPosition(false);
    const bool isOutside = stop == ShopGuide::Stop::Outside;
    if (isOutside) ShowMessage(TextClickShop, Position::OverHead);
    else
        ShowMessage(stop == ShopGuide::Stop::OtherTab ? TextSelectCategory : TextSelectSubcategory, Position::TopRight);
    if (SceneObject* next = guide->Next())
        PointAt(*next, isOutside && UnblockOpenPart ? Restrictions::Everything : Restrictions::None);
}

void TutorialPrefabBuyItem::PointAt(SceneObject& button, Restrictions lifted) {
    // From the right, unless that is beyond the screen.
    const Rect area = Frame::Of(button).ScreenRect();
    // The space to the right must be wider than the button itself. On a screen 1000 wide, a button
    // from 700 to 800 needs 900 and gets the arrow from the right; one from 880 to 980 would need
    // 1080 and gets it from above.
    const bool fits = area.Max().x + area.Size().x < float(Screen::Size().x);
    FloatingGUI::ArrowShow(Root(), &button, fits ? AxisRight : AxisUp, fits ? -90 : 0);
    GameCamera::Allow(this, lifted, button);
}

void TutorialPrefabBuyItem::PointAtRow() {
    guide->SetRowAwaited(true);
    // With the row out of sight only the list is freed, for scrolling. When the row appears,
    // NoteRow leads back here through UpdateStage.
    if (!guide->IsRowShown()) return GameCamera::Allow(this, Restrictions::None, guide->List());
    SceneObject* row = guide->Next();
    if (!row) return;
    FloatingGUI::HandBegin(Root(), row, EaseType::EaseInOutBack);
    GameCamera* camera = GameCamera::Instance();
    // Upright, the shop would cover the place.
    const Vector2 covered(ShopWindow::Instance()->Width(), 0);
    // The hand moves from the row to the parent if one is owned, else to the marker. With neither,
    // the drag has no end to show, so the hand is hidden again.
    if (EntityBase* parent = ParentOwned()) {
        if (camera) camera->ShowBeside(parent->Position(), covered);
        FloatingGUI::HandAppend(Root(), parent->ViewGameObject());
    } else if (!preferedPositionTrans) {
        FloatingGUI::Hide(Root());
    } else {
        ShowPosition(true);
        if (camera) camera->Zoom(GameCamera::ZoomLevel::Normal);
        if (camera) camera->ShowBeside(PreferedPosition, covered);
        FloatingGUI::HandAppend(Root(), preferedPositionTrans);
    }
    // The row's parent is allowed too, so that the list can still scroll; MayTakeOut keeps other
    // kinds from being taken out of it.
    GameCamera::Allow(this, Restrictions::None, [row = Ref<SceneObject>(row)] {
        return GameCamera::Objects{row, row ? row->Parent() : nullptr};
    });
    ShowMessage(TextBuyObject, Position::TopRight);
}

void TutorialPrefabBuyItem::ShowPlacing() {
    ShowMessage(TextConfirmBought, Position::Top);
    ShowPosition(true);
    if (const IMapObject* dragged = Map::DraggedObject()) {
        FloatingGUI::HandBegin(Root(), &dragged->GetSceneObject(), EaseType::EaseInOutBack);
        const EntityBase* parent = ParentOwned();
        FloatingGUI::HandAppend(Root(), parent ? parent->ViewGameObject() : preferedPositionTrans.Get());
    }
    GameCamera::Allow(
        this, Restrictions::Zoom | Restrictions::Move,
        [site = builder] {
            BubbleNode* bubbles = site ? site->GetBubbleNode() : nullptr;
            return bubbles ? GameCamera::Objects{&bubbles->GetObject()} : GameCamera::Objects();
        },
        [site = builder] { return GameCamera::Getters{site.Get()}; });
}

EntityBase* TutorialPrefabBuyItem::ParentOwned() const {
    const EntityData* parent = entityShopData->GetParent();
    return parent ? PlayerEntities::Current()->GetEntity(parent) : nullptr;
}

void TutorialPrefabBuyItem::ShowMessage(const StringLocale& text, Position position) {
    Guidance::Say(*this, text, position, SpeakerObject);
}

// The preferred place

void TutorialPrefabBuyItem::UpdatePreferedPosition(const EntityBuilder* site) {
    if (!preferedPositionTrans) return;
    Vector3 place;
    // A site on the map allows a search for free space. Before there is one, the place is only
    // snapped to the grid by the kind's size, rounded up, so that 1.5 counts as 2.
    if (site && site->GetMapObject())
        Map::FindFreeSpace(site->GetMapObject(), PreferedPosition, place, PreferedPositionRadius);
    else place = Map::SnapToNavGrid(PreferedPosition, glm::ceil(Entity->Size()), false);
    preferedPositionTrans->SetPosition(place);
}

// The ghost is the marker's child, and its presence stands for being visible, so repeated calls
// neither add a second one nor destroy one twice.
void TutorialPrefabBuyItem::ShowPosition(bool visible) {
    if (!preferedPositionTrans) return;
    const auto& children = preferedPositionTrans->Children();
    if (visible && children.empty()) KindGhost::Create(*Entity, *preferedPositionTrans);
    else if (!visible && !children.empty()) DestroyNow(children.front());
}

void TutorialPrefabBuyItem::MoveToPreferedPosition(EntityBase& entity) const {
    const auto* map = entity.GetData<ComponentMapObjectData>();
    MapObject* onMap = map ? map->GetMapObject() : nullptr;
    if (!onMap) return;
    const Vector3 footprint = map->MapSize() * Vector3(1, 0, 1);
    // Beyond the tolerated miss the entity stays where the player put it. A footprint of 3 by 4
    // has a diagonal of 5, so it is moved from up to 0.75 * 5 = 3.75 away.
    if (glm::distance(PreferedPosition, entity.Position()) > ToleratedMiss * glm::length(footprint)) return;
    Vector3 place;
    if (!Map::FindFreeSpace(onMap, PreferedPosition, place)) return;
    entity.SetViewObjectWorldPosition(place);
    onMap->ApplyToMap();
}

// The shop

void TutorialPrefabBuyItem::OnShopOpen() {
    // CategorySelect leaves it to the player to open the shop and then jumps to the kind's
    // category; with OpenShop, OnBegin has opened it for the kind already.
    if (IsComplete() || AutoOpen != OpenType::CategorySelect) return;
    if (!preferedPositionTrans) GUIController::ShowShop(Entity.Get());
    ShopWindow::Instance()->changeCategory(Entity.Get());
}

// The whole list takes touches, since it must scroll. With another kind he might spend what this one costs.
bool TutorialPrefabBuyItem::MayTakeOut(EntityData& kind) {
    return IsComplete() || &kind == Entity || !GameCamera::IsRestricted(Restrictions::UI);
}

void TutorialPrefabBuyItem::CheckAvailable(int, double) {
    if (state != State::WaitForAvailable || !IsOnSale()) return;
    state = State::Shopping;
    UpdateStage();
}

// The site

void TutorialPrefabBuyItem::OnPlaced(EntityBuilder& site) {
    if (IsComplete() || site.Entity() != Entity) return;
    builder = &site;
    Listen<&Self::OnSiteGone>(site.OnThisEntityDestroy);
    GameCamera::Disallow(this);
    state = State::Placing;
    UpdatePreferedPosition(&site);
    UpdateStage();
}

// Not every site that is dropped tells of its end.
void TutorialPrefabBuyItem::OnSiteGone(bool isClearing) {
    // The end of a site that has been built is no loss; only one dropped while placing sends the
    // player back to the shop.
    if (isClearing || state != State::Placing || (builder && builder->IsBuilt())) return;
    state = State::Shopping;
    UpdateStage();
}

// He may look around meanwhile, but nothing else takes a touch, and the hand that shows him the place begins there.
void TutorialPrefabBuyItem::KeepSiteInSight() {
    const IMapObject* held = state == State::Placing ? Map::DraggedObject() : nullptr;
    GameCamera* camera = GameCamera::Instance();
    // The camera keeps still while the pointer is held, so it doesn't pull against the player's
    // own drag.
    if (!held || !camera || Input::PointerHeld()) return;
    const SceneObject& view = held->GetSceneObject();
    const Vector2 point(GameCamera::PointObject2Screen(&view)), screen(Screen::Size());
    // With an edge of 0.1, a screen of 1000 by 600 leaves the room from (100, 60) to (900, 540). A
    // site in there needs no move unless the guide covers it.
    const Rect room = Rect::Between(screen * ScreenEdge, screen * (1 - ScreenEdge));
    if (room.Contains(point) && !UITutorialInterface::Covered().Contains(point)) return;
    camera->Show(view.Position() + GameCamera::PointHeightOffset(ButtonsHeight));
}

void TutorialPrefabBuyItem::OnBought(EntityBuilder& site, bool confirmed) { OnBuilt(site, confirmed); }

void TutorialPrefabBuyItem::OnBuilt(EntityBase& entity, bool success) {
    // A site is an entity too, but stands for the kind it will become, so that kind is compared; a
    // finished entity is compared by its own data.
    const auto* site = dynamic_cast<const EntityBuilder*>(&entity);
    if (!IsComplete() && (site ? site->Entity() : &entity.GetEntityData()) == Entity) Finisher(entity, success);
}

void TutorialPrefabBuyItem::Finisher(EntityBase& entity, bool success) {
    ShowPosition(false);
    if (success && AutoTarget) {
        Targets() = {&entity};
        GameCamera::UpdateRestrictions(TargetsKey());
    }
    // The step ends only when nothing more is to be bought: the count is reached or, with
    // QuitIsUnbuyable, the kind is no longer on sale. Otherwise, as after a failure, shopping
    // starts again.
    if (success && !CanBuy()) {
        MoveToPreferedPosition(entity);
        state = State::End;
        return TryContinue();
    }
    state = State::Shopping;
    UpdateStage();
}

void TutorialPrefabBuyItem::OnMissplaced(bool&, bool failedToAccept) {
    const auto* dragged = dynamic_cast<const MapObject*>(Map::DraggedObject());
    const auto* site = failedToAccept && dragged ? dynamic_cast<const EntityBuilder*>(dragged->Entity()) : nullptr;
    if (site && !site->IsSet() && site->Entity() == Entity) TutorialPurchaseActionFail(InstanceName());
}

void TutorialPrefabBuyItem::NotAllowed(bool& allowed, bool) {
    // The flag is only ever cleared here, so a refusal by another listener stands. While the
    // interface is restricted, the held site can't be dropped by cancelling the drag.
    if (!IsComplete() && GameCamera::IsRestricted(Restrictions::UI)) allowed = false;
}
