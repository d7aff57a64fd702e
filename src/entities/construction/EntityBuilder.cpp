#include "entities/construction/EntityBuilder.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/ExIcons.h"
#include "core/language/ExLocalization.h"
#include "core/time/Delay.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/FinalizeDialog.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityBuilder, soundOnUnpack, soundOnUnpackDelay)

namespace {

constexpr const char* WorkBubbles = "wip";

Vector3 Snapped(Vector3 position, const EntityData& kind) {
    return Map::SnapToNavGrid(position, glm::ceil(kind.Size()), false);
}

int CutByBooster(int time) {
    float percent = DecorBonusAbility::PercentOf(BoosterType::ReduceConstructionTime);
    return percent == 0 ? time : int(std::ceil((1 - percent / 100) * float(time)));
}

std::span<const Owned<EntityBuildData>> PacksOf(const EntityData* kind) {
    const auto* shop = kind->GetData<ComponentShopData>();
    if (!shop) return {};
    return shop->ShopPacks();
}

// For a site that a script puts up of a kind that isn't sold.
EntityBuildData& TokenPack() {
    static Ref<EntityBuildData> token;
    if (!token) {
        token = &Assets::Keep(Make<EntityBuildData>());
        token->time = 1;
        token->Item = Item(Item::CoinID(), 1);
    }
    return *token;
}

// What appears without a tent comes down from the finger, as if it had been the thing dragged.
void PlayPutDown(const EntityBase& building) {
    auto* onMap = building.GetData<ComponentMapObjectData>();
    MapObject* view = onMap ? onMap->GetMapObject() : nullptr;
    if (!view) return;
    view->OnDragStart();
    view->SelectSkipToEnd();
    view->OnDragEnd();
}

}

// Making a site

EntityData* EntityBuilder::GetDatabaseEntry() {
    static Ref<EntityData> databaseEntry;
    if (databaseEntry) return databaseEntry;
    auto kinds = EntityDatabase::Instance().GetByBehaviour<EntityBuilder>();
    if (kinds.empty()) Log::Error("Can't find object with EntityBuilder behaviour in the database!");
    else databaseEntry = kinds.front();
    return databaseEntry;
}

EntityBuilder* EntityBuilder::CreateSite(EntityData& kind, Vector3 position) {
    auto* site = static_cast<EntityBuilder*>(Create(GetDatabaseEntry(), position));
    if (!site) return nullptr;
    site->SetIsSet(false);
    site->ApplyEntity(kind);
    return site;
}

EntityBuilder* EntityBuilder::CreateDraggable(EntityData& kind, bool takeMoney) {
    Ref<EntityBuilder> site = CreateSite(kind, Snapped(GameCamera::PointMouse(), kind));
    if (!site) return nullptr;
    if (!site->pack) Log::Error(Format("Object {0} does not have a shop pack, yet was created!", kind.Name()), site);
    site->StartDrag(takeMoney);
    if (site) site->OnPlaced();
    if (site) OnGlobalPlaced(*site);
    return site;
}

EntityBuilder* EntityBuilder::CreateStatic(EntityData& kind, Vector3 position, bool doSnap) {
    EntityBuilder* site = CreateSite(kind, doSnap ? Snapped(position, kind) : position);
    if (!site) return nullptr;
    site->SetIsSet(true);
    if (!site->pack) {
        Log::Warning("Building entity that does not have a Shop Pack!", site);
        site->pack = &TokenPack();
    }
    site->ViewObjectCreate();
    site->jobs->AddJob(0);
    site->BuildTimerComplete();
    return site->IsDestroyed() ? nullptr : site;
}

// Without the base's event: whoever hears of a new entity there would take the site for a building.
void EntityBuilder::Init() {
    jobs = GetData<ComponentJobQueueData>();
    map = GetData<ComponentMapObjectData>();
    if (!jobs || !map) throw std::runtime_error(Format("The site {0} needs a queue and a map component", Name()));
    OnFinalClick.Add<&EntityBuilder::SendCompleteEvent>(this);
}

void EntityBuilder::ApplyEntity(EntityData& kind) {
    // First, or the site would count as one more of the kind, and get the terms of the next.
    pack = ExShop::GetPack(&kind, GetPlayer());
    SetEntity(kind);
    SetEntityData(&kind);
    if (auto* building = kind.GetData<ComponentMapObjectData>()) {
        map->SetMapSize(building->WorldSize());
        map->SetSettings(building->Settings());
    }
}

EntityData* EntityBuilder::Entity() const { return EntityDatabase::Instance()[entityID]; }
void EntityBuilder::SetEntity(const EntityData& kind) { entityID = kind.id; }
EntityBuildData* EntityBuilder::Pack() const { return pack; }
void EntityBuilder::SetPack(EntityBuildData* value) { pack = value; }
int EntityBuilder::PackTime() const { return pack ? pack->time : 0; }
MapObject* EntityBuilder::GetMapObject() const { return map->GetMapObject(); }

EntityData* EntityBuilder::EntityOrLeave() {
    if (EntityData* kind = Entity()) return kind;
    Log::Error(Format("Entity with ID {0} does not exists. Can't build it", entityID), this);
    Destroy();
    return nullptr;
}

void EntityBuilder::SetIsSet(bool value) {
    isSet = value;
    SetTemporary(!value);
}

// Placing it

void EntityBuilder::StartDrag(bool takeMoney) {
    ViewObjectCreate();
    MapObject* view = GetMapObject();
    if (!view) return PayDecline();
    dragRules = Make<SiteDragRules>(*view);
    auto confirm = [this, takeMoney] { BuildTimerStart(PackTime(), /*forced*/ false, takeMoney); };
    view->StartDrag({this, confirm}, {this, [this] { PayDecline(); }});
    // No drag began, so no answer will come.
    if (dragRules && !Map::IsDragging()) PayDecline();
}

void EntityBuilder::OnDestroy(bool) { dragRules = nullptr; }

void EntityBuilder::BuildTimerStart(int time, bool forced, bool takeMoney) {
    dragRules = nullptr;
    if (!OnStartBuild.All(true, GetEntityData(), Position())) return Destroy();
    if (entityID < 0) {
        Log::Error("Can't start constuction. Entity is not assigned!", this);
        return Destroy();
    }
    if (jobs->GotJob()) return Log::Warning("Trying to set build timer even though it's already set.", this);
    if (IsDestroyed() || (takeMoney && !forced && !TakeMoney())) return;
    if (!takeMoney) Controller()->RemoveEntityFromStorage(Entity());

    time = takeMoney ? CutByBooster(time) : 0;
    SetIsSet(true);
    if (time >= 1) {
        ViewObjectDestroy();
        ViewObjectCreate();
        jobs->AddJob(time);
    }
    TellConfirm(true);
    if (time < 1) BuiltEntity(false);
}

// Whether it was there to take. If not, the payment goes on by itself, now or when the player has answered.
bool EntityBuilder::TakeMoney() {
    if (!pack || PlayerItems::Get(GetPlayer())->RemoveItem(pack->Item, ViewGameObject())) return true;
    Payment::Pay(pack->Item, {this, [this] { BuildTimerStart(PackTime(), /*forced*/ true, /*takeMoney*/ true); }},
                 {this, [this] { PayDecline(); }}, ViewGameObject());
    return false;
}

void EntityBuilder::PayDecline() {
    // A script may start the work in the middle of the drag, which the map then cancels.
    if (isSet || IsDestroyed()) return;
    dragRules = nullptr;
    TellConfirm(false);
    if (PackTime() == 0) TellBuilt(*this, false);
    Destroy();
}

void EntityBuilder::TellConfirm(bool confirmed) {
    if (confirmed) PlayPurchase(GetEntityData());
    OnConfirm(confirmed);
    OnGlobalConfirm(*this, confirmed);
}

void EntityBuilder::TellBuilt(EntityBase& entity, bool built) {
    OnBuilt(built);
    OnGlobalBuilt(entity, built);
}

// The work

void EntityBuilder::BuildTimerComplete() { jobs->DoCurrentJob(); }

EntityState EntityBuilder::OnStateChanged(EntityState asked) {
    if (CurrentEntityState() != EntityState::PRODUCE || asked == EntityState::PRODUCE) return asked;
    SetIsComplete(true);
    return EntityState::IDLE;
}

void EntityBuilder::SetIsComplete(bool value) {
    isComplete = value;
    if (!tentView) return;
    ShowBubbles();
    tentView->SetIsComplete(value);
}

std::vector<PushNotifications::Message> EntityBuilder::PushMessage() {
    if (jobs->Timer() <= 0) return {};
    return {{.Key = "build",
             .TimeLeft = jobs->Timer(),
             .MessageTag = "NOTIF_BUILD",
             .MessageTagArguments = {ExLocalization::CapitalLocalize(Name())}}};
}

// The view

SceneObject* EntityBuilder::ViewObjectInstantiate(EntityData& kind) {
    return Base::ViewObjectInstantiate(isSet ? OwnEntityData() : kind);
}

void EntityBuilder::OnViewEnable() {
    if (isSet) tentView = GetViewComponent<TentViewController>();
    if (!tentView) return;
    // What stands behind it is seen over a tent, however high the building will be.
    map->SetHeightSeen(TentViewController::RoofOver(map->GetSize(false)));
    tentView->SetSize(map->GetSize(false));
    map->OnSelectFirst.AddOnce<&EntityBuilder::OnSelect>(this);
    SetIsComplete(isComplete);
    if (isUnpacking) OpenTent();
}

void EntityBuilder::OnViewDisable() {
    tentView = nullptr;
    // Not from here: the site itself, or the whole farm, may be what is going.
    if (isUnpacking) Delay::Call({this, [this] { OpenTent(); }});
}

void EntityBuilder::ShowBubbles() {
    BubbleNode* node = pack && !HasFinalizePrice() ? nullptr : GetBubbleNode();
    if (!node) return;
    if (!isComplete || isUnpacking) Bubbles::Hide(node, WorkBubbles);
    else ExBubbleIcon::Icon(node->GroupAdd(WorkBubbles), ExIcons::GetSprite(Icons::wip), BubbleType::Drop);
}

// Unpacking

bool EntityBuilder::HasFinalizePrice() const { return pack && !pack->FinalizePrice.empty(); }

bool EntityBuilder::OnSelect(bool isSelf) {
    if (!isSelf || !isComplete) return false;
    if (isUnpacking) return true;
    if (HasFinalizePrice()) FinalizeDialog::Show(pack->FinalizePrice, {this, [this] { PayFinalizePrice(); }});
    else DoOnSelect();
    return true;
}

void EntityBuilder::PayFinalizePrice() {
    if (!isUnpacking) Payment::Pay(pack->FinalizePrice, {this, [this] { DoOnSelect(); }}, {}, ViewGameObject());
}

void EntityBuilder::DoOnSelect() {
    if (std::exchange(isUnpacking, true)) return;
    ShowBubbles();
    OpenTent();
}

void EntityBuilder::StopAwaitingFinalClick() {
    OnFinalClick.Remove<&EntityBuilder::SendCompleteEvent>(this);
    map->SetDraggable(false);
}

void EntityBuilder::SendCompleteEvent() {
    StopAwaitingFinalClick();
    PlayUnpacking();
    OnGlobalUnpack(*this);
}

// During a visit nothing is built: a friend's rewards are not the player's, and his own farm is not saved meanwhile,
// so he would get them again at home.
void EntityBuilder::OpenTent() {
    if (!Player::IsCurrent(GetPlayer()) || !Controller()->IsShown()) return;
    OnFinalClick();
    if (!tentView) BuiltEntity(false);
}

// The building

void EntityBuilder::BuiltEntity(bool keepView) {
    if (IsDestroyed() || std::exchange(isBuilt, true)) return;
    BuildTimerComplete();
    EntityData* kind = EntityOrLeave();
    if (!kind) return;
    Ref<EntityBase> building = CreateBuilding(*kind);
    // It is paid for: the site stays in the profile, and tries again after the next load.
    if (!building) return;
    Destroy(false, !keepView);
    if (building) building->ViewObjectCreate();
    if (!building) return;

    if (!pack) LookUpMissingPack(*kind);
    if (PackTime() <= 0) PlayPutDown(*building);
    if (pack) PlayerItems::Current()->AddItems(pack->Rewards, building->ViewGameObject(), ProcessMethod::NoCheck);
    if (building) TellBuilt(*building, true);
}

EntityBase* EntityBuilder::CreateBuilding(EntityData& kind) {
    EntityBase* building = Create(&kind, Position(), 0, Controller());
    if (!building) return nullptr;
    TakeOverPackedBuilding();
    if (JsonObject record = std::exchange(packedBuilding, nullptr)) {
        building->Deserialize(record);
        building->AfterDeserialize(record);
        // The tent may have been moved since.
        building->SetViewObjectPosition(ViewObjectPosition());
    }
    building->OnBuild();
    if (auto* onMap = building->GetData<ComponentMapObjectData>()) onMap->SetFlipped(map->IsFlipped());
    return building;
}

void EntityBuilder::LookUpMissingPack(const EntityData& kind) {
    pack = ExShop::GetPack(&kind, GetPlayer());
    Log::Error(Format("ShopPack for {0} is Null. {1}", kind.Name(), pack ? "Fixed." : "No other pack found"), this);
}

// Saving

// The site never leaves its own record in JSONData, so whatever is there was put there for the building.
void EntityBuilder::TakeOverPackedBuilding() {
    if (JSONData()) packedBuilding = JSONData();
    SetJSONData(nullptr);
}

JsonObject EntityBuilder::Serialize() {
    if (!isSet || !Entity()) return nullptr;
    TakeOverPackedBuilding();
    JsonObject json = Base::Serialize();
    SetJSONData(nullptr);
    json.Set("bld", entityID);
    const auto packs = PacksOf(Entity());
    if (auto own = std::ranges::find(packs, pack.Get()); own != packs.end())
        json.Set("terms", int(own - packs.begin()));
    if (packedBuilding) json.Set("packed", packedBuilding);
    if (isUnpacking) json.Set("paid", true);
    return json;
}

void EntityBuilder::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    entityID = json.Get("bld", 0);
    SetIsComplete(!jobs->GotJob());
    EntityData* kind = EntityOrLeave();
    if (!kind) return;
    ApplyEntity(*kind);
    // Those of the purchase: a later one that was built first would give it its own.
    const auto packs = PacksOf(kind);
    if (int own = json.GetIndex("terms", packs.size()); own >= 0) pack = packs[size_t(own)];
    SetIsSet(true);
    packedBuilding = json.GetObject("packed");
    isUnpacking = json.Get("paid", false);
    if (isUnpacking) StopAwaitingFinalClick();
}
