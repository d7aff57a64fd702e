#include "game_steps/guided/TutorialPrefabBuyItem.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "engine/ui/ScrollView.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/guided/Guidance.h"
#include "game_steps/guided/KindGhost.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "windows/main_display/ShopButton.h"
#include "windows/shop/ShopItemInfo.h"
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
// So long a list rests without the row before that comes back.
static constexpr double SecondsToLookAround = 1.5;

std::string TutorialPrefabBuyItem::Autoname() const {
    return Entity ? Base::Autoname() + ": " + Entity->Name() : Base::Autoname();
}

// Beginning and end

void TutorialPrefabBuyItem::OnBegin() {
    Targets().clear();
    UITargets().clear();
    GameCamera::UpdateRestrictions(TargetsKey());
    path = ShopWindow::Instance() ? ShopWindow::Instance()->GetItemPath(Entity) : std::nullopt;
    if (!path) {
        Log::Error(Format("The shop has no {0}", Entity ? Entity->Name() : "entity without a kind"), this);
        return Complete();
    }
    entityShopData = Entity->GetData<ComponentShopData>();
    desiredCountTemp = DesiredCount > 0 ? DesiredCount : PlayerEntities::Current()->CountOf(Entity) - DesiredCount;
    if (!CanBuy()) return Complete();

    Guidance::GiveWayToOtherWindows(*this, {&ThisTurn(), [this] { UpdateStage(); }});
    if (UsePreferedPosition && !preferedPositionTrans) {
        preferedPositionTrans = &SceneObject::Create("temp");
        UpdatePreferedPosition(nullptr);
    }
    if (preferedPositionTrans)
        Undo().Add(preferedPositionTrans.Get(), [marker = preferedPositionTrans] {
            if (marker) DestroyNow(marker.Get());
        });
    builder = nullptr;
    ElementVisible = true;
    Subscribe();
    state = IsOnSale() ? State::Shopping : State::WaitForAvailable;
    EnableUpdate();
    AddPause();

    const uint32_t begun = Phase();
    if (AutoOpen == OpenType::OpenShop) ShopWindow::Show(Entity);
    if (IsStillIn(begun)) UpdateStage();
}

void TutorialPrefabBuyItem::Subscribe() {
    Listen<&Self::NotAllowed>(Map::BeforeDragCancel);
    Listen<&Self::OnMissplaced>(Map::BeforeDragCancel);
    Listen<&Self::OnPlaced>(EntityBuilder::OnGlobalPlaced);
    if (entityShopData->GetBuildTime() < 1) Listen<&Self::OnBuilt>(EntityBuilder::OnGlobalBuilt);
    else Listen<&Self::OnBought>(EntityBuilder::OnGlobalConfirm);

    ShopWindow& shop = *ShopWindow::Instance();
    Listen<&Self::OnShopOpen>(shop.OnThisOpened);
    Listen<&Self::UpdateStage>(shop.OnThisClosed);
    Listen<&Self::OnCategoryChanged>(ShopWindow::OnCategoryChanged);
    Listen<&Self::OnCategoryChanged>(ShopWindow::OnSubcategoryChanged);
    Listen<&Self::OnTargetShown>(shop.Rows().OnItemShow);
    Listen<&Self::OnTargetHidden>(shop.Rows().OnItemHide);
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

bool TutorialPrefabBuyItem::CanBuy() const {
    return PlayerEntities::Current()->CountOf(Entity) < desiredCountTemp && (!QuitIsUnbuyable || IsOnSale());
}

// Guidance

void TutorialPrefabBuyItem::UpdateStage() {
    if (IsComplete()) return;
    const uint32_t begun = Phase();
    Guidance::Clear(*this);
    if (!IsStillIn(begun)) return;
    GameCamera::Disallow(this);
    isRowAwaited = false;
    if (state == State::Placing) ShowPlacing();
    else if (state != State::End) ShowShopping();
}

void TutorialPrefabBuyItem::ShowShopping() {
    ShopWindow* shop = ShopWindow::Instance();
    if (!shop) return;
    const bool isOpen = shop->IsOpened() && !shop->IsLoading();
    if (isOpen && shop->IsCategorySelected(*path) && shop->IsSubcatSelected(*path)) return PointAtRow(*shop);

    ShowPosition(false);
    // It remembers the kind, and shows its row as soon as the right list is there.
    if (isOpen) GUIController::ShowShop(Entity.Get());
    if (!isOpen) {
        ShowMessage(TextClickShop, Position::OverHead);
        if (ShopButton* button = ShopButton::Instance())
            PointAt(button->GetObject(), UnblockOpenPart ? Restrictions::Everything : Restrictions::None);
    } else if (!shop->IsCategorySelected(*path)) {
        ShowMessage(TextSelectCategory, Position::TopRight);
        if (Button* tab = shop->GetCategoryObject(*path)) PointAt(tab->GetObject());
    } else {
        ShowMessage(TextSelectSubcategory, Position::TopRight);
        if (Button* next = shop->GetSubcategoryObject(*path)) PointAt(next->GetObject());
    }
}

void TutorialPrefabBuyItem::PointAt(SceneObject& button, Restrictions lifted) {
    // From the right, unless that is beyond the screen.
    const Rect area = Frame::Of(button).ScreenRect();
    const bool fits = area.Max().x + area.Size().x < float(Screen::Size().x);
    FloatingGUI::ArrowShow(Root(), &button, fits ? AxisRight : AxisUp, fits ? -90 : 0);
    GameCamera::Allow(this, lifted, button);
}

void TutorialPrefabBuyItem::PointAtRow(ShopWindow& shop) {
    isRowAwaited = true;
    PooledScrollPanel& rows = shop.Rows();
    if (!ElementVisible) return GameCamera::Allow(this, Restrictions::None, rows.Scroller->Content()->GetObject());

    // Scrolling there would cut short the player's own.
    auto* row = dynamic_cast<ShopItem*>(rows.Find([this](const RowData& data) { return Match(data); }, false));
    if (!row) row = shop.GetItemObject(*path);
    if (!row) return;
    FloatingGUI::HandBegin(Root(), &row->GetObject(), EaseType::EaseInOutBack);
    GameCamera* camera = GameCamera::Instance();
    if (EntityBase* parent = ParentOwned()) {
        if (camera) camera->Show(parent->Position());
        FloatingGUI::HandAppend(Root(), parent->ViewGameObject());
    } else if (!preferedPositionTrans) {
        FloatingGUI::Hide(Root());
    } else {
        ShowPosition(true);
        if (camera) camera->Zoom(GameCamera::ZoomLevel::Normal);
        if (camera) ShowBeside(shop, *camera);
        FloatingGUI::HandAppend(Root(), preferedPositionTrans);
    }
    GameCamera::Allow(this, Restrictions::None, [row = Ref<SceneObject>(&row->GetObject())] {
        return GameCamera::Objects{row, row ? row->Parent() : nullptr};
    });
    ShowMessage(TextBuyObject, Position::TopRight);
}

// Upright, the shop would cover the place.
void TutorialPrefabBuyItem::ShowBeside(ShopWindow& shop, GameCamera& camera) const {
    const Button* tab = shop.GetCategoryObject(*path);
    const float covered = tab ? Frame::Of(tab->GetObject()).ScreenRect().Max().x : 0;
    camera.ShowBeside(PreferedPosition, {covered, 0});
}

// Nothing else would lead a player there who has scrolled on, or whose list has shrunk with the screen.
void TutorialPrefabBuyItem::StageUpdate() {
    ShopWindow* shop = isRowAwaited && !IsComplete() ? ShopWindow::Instance() : nullptr;
    if (!shop || !shop->IsOpened()) return;
    const ScrollView& list = *shop->Rows().Scroller;
    if (list.IsDragged() || list.Velocity() != Vector2(0) || IsRowInReach(*shop)) lookedAround = Clock::Now();
    else if (Clock::Now() - lookedAround > SecondsToLookAround) shop->GetItemObject(*path);
}

// The hand begins in its middle.
bool TutorialPrefabBuyItem::IsRowInReach(ShopWindow& shop) const {
    const Rect list = shop.Rows().Scroller->Viewport().ScreenRect();
    return std::ranges::any_of(shop.AllItems(), [&](const ShopItem* row) {
        return row && row->Entity() == Entity && list.Contains(Frame::Of(row->GetObject()).ScreenRect().Center());
    });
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
    if (site && site->GetMapObject())
        Map::FindFreeSpace(site->GetMapObject(), PreferedPosition, place, PreferedPositionRadius);
    else place = Map::SnapToNavGrid(PreferedPosition, glm::ceil(Entity->Size()), false);
    preferedPositionTrans->SetPosition(place);
}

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
    if (glm::distance(PreferedPosition, entity.Position()) > ToleratedMiss * glm::length(footprint)) return;
    Vector3 place;
    if (!Map::FindFreeSpace(onMap, PreferedPosition, place)) return;
    entity.SetViewObjectWorldPosition(place);
    onMap->ApplyToMap();
}

// The shop

bool TutorialPrefabBuyItem::Match(const RowData& row) const { return ShopItem::Info::Of(row)->Data == Entity; }

void TutorialPrefabBuyItem::OnShopOpen() {
    if (IsComplete()) return;
    ShopWindow& shop = *ShopWindow::Instance();
    if (AutoOpen == OpenType::CategorySelect) {
        if (!preferedPositionTrans) GUIController::ShowShop(Entity.Get());
        shop.changeCategory(Entity.Get());
    } else if (!ElementVisible && shop.IsSubcatSelected(*path)) {
        shop.JumpTo(*Entity);
    }
}

void TutorialPrefabBuyItem::OnCategoryChanged() {
    ElementVisible =
        ShopWindow::Instance()->Rows().Find([this](const RowData& row) { return Match(row); }, false) != nullptr;
    UpdateStage();
}

void TutorialPrefabBuyItem::OnTargetShown(IPooledScrollPanelItem& row) {
    if (!isRowAwaited || ElementVisible || !Match(row.Data())) return;
    ElementVisible = true;
    UpdateStage();
}

void TutorialPrefabBuyItem::OnTargetHidden(IPooledScrollPanelItem& row) {
    if (!isRowAwaited || !ElementVisible || !Match(row.Data())) return;
    ElementVisible = false;
    UpdateStage();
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
    if (isClearing || state != State::Placing || (builder && builder->IsBuilt())) return;
    state = State::Shopping;
    UpdateStage();
}

void TutorialPrefabBuyItem::OnBought(EntityBuilder& site, bool confirmed) { OnBuilt(site, confirmed); }

void TutorialPrefabBuyItem::OnBuilt(EntityBase& entity, bool success) {
    const auto* site = dynamic_cast<const EntityBuilder*>(&entity);
    if (!IsComplete() && (site ? site->Entity() : &entity.GetEntityData()) == Entity) Finisher(entity, success);
}

void TutorialPrefabBuyItem::Finisher(EntityBase& entity, bool success) {
    ShowPosition(false);
    if (success && AutoTarget) {
        Targets() = {&entity};
        GameCamera::UpdateRestrictions(TargetsKey());
    }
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
    if (!IsComplete() && GameCamera::IsRestricted(Restrictions::UI)) allowed = false;
}
