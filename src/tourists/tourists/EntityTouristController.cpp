/*
 * Brings tourists by train and keeps the book of who has booked where. A single job in the queue
 * is the clock: while it runs the train is away, and when it is done its drop stands for a train
 * that waits. A tap then clears the drop, lets tourists out one by one within the capacity, sends
 * the train off and starts the next job. Bookings are kept twice, by tourist in mobCon and by spot
 * in spotCon, and both have to change together. Tourists and spots enter and leave the lists
 * through creation and destruction events.
 */
#include "tourists/tourists/EntityTouristController.h"

#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ExShop.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "entities/repair/ComponentRepairableData.h"
#include "presentation/effects/Effects.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/Train.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityTouristController, Capacity, SpawnCount, TouristTasksAsked, ArriveCooldown, PresentGenerator, mobs)
FIELDS(EntityTouristController::MobKind, Entity, Level, MaxCount, PlayerGot)

static uint64_t KeyOf(const ITouristSpot& spot) { return Ref<const ITouristSpot>(&spot).Id(); }

Train* EntityTouristController::Vehicle() const { return vehicle; }
Vector3 EntityTouristController::PreEntrancePoint() const { return map->PreEntrancePosition(); }
// The drop stays until ReleaseTourists clears it, so it also tells after loading that a train is
// here.
bool EntityTouristController::GotArrived() const { return job->GotDrop(); }

void EntityTouristController::Init() {
    map = GetData<ComponentMapObjectData>();
    job = GetData<ComponentJobQueueData>();
    if (!map || !job)
        throw std::runtime_error(Format("The tourist centre {0} needs a map component and a queue", Name()));
    Base::Init();
    // A friend's centre works with its own lists but never becomes the current one.
    if (Player::IsCurrent(GetPlayer())) current = this;

    // Tourists who exist before the centre does are taken in here; later ones come through the
    // event.
    for (EntityNPC* npc : Controller()->GetEntities<EntityNPC>()) UseTourist(*npc);
    EntityNPC::OnNPCCreate.Add<&EntityTouristController::UseTourist>(this);
    EntityNPC::OnNPCDestroy.Add<&EntityTouristController::FreeTourist>(this);
    map->OnSelectFirst.Add<&EntityTouristController::ReleaseTourists>(this);
    job->OnProduceFinish.Add<&EntityTouristController::OnJobFinished>(this);
    Capacity.OnUpgrade.Add<&EntityTouristController::OnCapacityUpgraded>(this);
    BuildSpots();
}

void EntityTouristController::OnDestroy(bool isClearing) {
    // The whole book goes at once, so no tourist is told and no place is reported as free.
    mobCon.clear();
    spotCon.clear();
    spots.clear();
    for (MobKind& kind : mobs) kind.Existing.clear();
    Base::OnDestroy(isClearing);
    // Another centre may have become the current one by now, and that one must stay.
    if (current == this) current = nullptr;
}

// Tourists in town

EntityTouristController::MobKind* EntityTouristController::MobKindOf(const EntityNPC& npc) {
    // Null for another player's characters, for those who are no tourists and for kinds that
    // aren't in mobs. The casts in UseTourist and FreeTourist rely on this.
    if (npc.GetPlayer() != GetPlayer() || !dynamic_cast<const EntityTourist*>(&npc)) return nullptr;
    auto kind = std::ranges::find(mobs, npc.GetEntityData().id, &MobKind::Entity);
    return kind == mobs.end() ? nullptr : &*kind;
}

void EntityTouristController::UseTourist(EntityNPC& npc) {
    MobKind* kind = MobKindOf(npc);
    if (!kind) return;
    auto& tourist = static_cast<EntityTourist&>(npc);
    tourist.SetTouristController(this);
    // He is entered twice: by kind for MaxCount, and in the full list for the capacity.
    kind->Existing.push_back(&tourist);
    existing.push_back(&tourist);
}

void EntityTouristController::FreeTourist(EntityNPC& npc) {
    MobKind* kind = MobKindOf(npc);
    if (!kind) return;
    std::erase(kind->Existing, &npc);
    std::erase(existing, &npc);
    // His booking goes with him, or the place would stay taken by nobody.
    TouristFree(static_cast<EntityTourist&>(npc));
}

// The train

bool EntityTouristController::IsOpen() const {
    auto* repair = GetData<ComponentRepairableData>();
    // A centre that has no repair component is open from the start.
    return !repair || !repair->NeedsRepair();
}

void EntityTouristController::OnViewEnable() {
    Base::OnViewEnable();
    vehicle = GetViewComponentInChildren<Train>();
    // Only the player's own centre runs the train; at a friend's no timer is started.
    if (!vehicle || !Player::IsCurrent(GetPlayer())) return;
    if (IsOpen()) StartCycle();
    else heard.To<&EntityTouristController::OpenAtLast>(ComponentRepairable::OnRepaired);
}

void EntityTouristController::OpenAtLast(EntityBase& repaired) {
    if (&repaired != this) return;
    // Stopped before StartCycle, which uses the same listener for the train's return; the other
    // way round that would be lost too.
    heard.Stop();
    StartCycle();
}

void EntityTouristController::StartCycle() {
    constexpr int firstArrivalSeconds = 5;
    if (!vehicle) return;
    // A waiting train is shown again and a running job is left alone. Only an empty queue starts
    // the short first wait.
    if (job->GotDrop()) TouristsArrived();
    else if (!job->GotJob()) StartTimer(firstArrivalSeconds);
    heard.To<&EntityTouristController::OnVehicleBack>(vehicle->OnReturnEvent);
}

void EntityTouristController::OnViewDisable() {
    heard.Stop();
    vehicle = nullptr;
    Base::OnViewDisable();
}

void EntityTouristController::StartTimer(int seconds) {
    // Repeated calls don't queue a second train, since a running job or a waiting drop keeps them
    // out.
    if (!job->GotJob() && !job->GotDrop()) job->AddJob(seconds, Item::ExperienceID(), 1);
}

// The next train hurries also when the player can't pay; it comes no earlier for that.
void EntityTouristController::SpeedUp() {
    // Set before the queue is hurried, so that it is already there if the job ends within that
    // call.
    isSpeedUp = true;
    if (!job->SpeedUp()) GUIController::ShowBank(Item::GemID());
}

void EntityTouristController::TouristsArrived() {
    if (!vehicle) return OnArrived();
    // The wish to hurry is used up here, so it counts for one train only.
    if (std::exchange(isSpeedUp, false)) vehicle->SpeedUp(0);
    else vehicle->Summon();
    Effects::Play(vehicle->GetObject().Position());
}

std::string_view EntityTouristController::WaitsFor() const {
    if (vehicle && !vehicle->Available()) return "wait_button";
    // Tourists of all kinds count together: with a capacity of 5 and 5 in town the train has to
    // wait. An empty result means that nothing holds them back.
    if (Capacity <= double(existing.size())) return "tourist_capacity";
    return {};
}

std::string_view EntityTouristController::ArrivalNews() const {
    // The order of the tests matters: a running job or a closed centre comes first, then a train
    // that is still coming, and only then what a waiting one lacks.
    if (job->GotJob() || !IsOpen()) return "tourist_nobody";
    if (!GotArrived()) return "tourist_train_arriving";
    const std::string_view reason = WaitsFor();
    return reason.empty() ? "tourist_train_waits" : reason;
}

bool EntityTouristController::ReleaseTourists(bool isOwn) {
    if (!isOwn) return false;
    if (!job->GotDrop()) return !job->GotJob();
    // The drop is kept in this case, so the player can tap again once the reason is gone.
    if (const std::string_view reason = WaitsFor(); !reason.empty()) {
        SoaringText::ShowTag(reason);
        return true;
    }
    if (ViewObject()) ViewObject()->StartRoutine(spawnRoutine, SpawnRoutine());
    // Without this a second tap would release tourists again, and StartTimer at the end of the
    // routine would refuse the next job.
    job->ClearDrop();
    OnReleased();
    return true;
}

Routine EntityTouristController::SpawnRoutine() {
    constexpr float shortestGap = 1, longestGap = 4;
    std::vector<size_t> eligible;
    for (size_t i = 0; i < mobs.size(); ++i) {
        // A kind comes only when the player has its level and owns at least one entity of each
        // category in PlayerGot. The search takes a frame per category, so a long list doesn't
        // hold up a single one.
        bool fits = GetPlayer()->Level() >= mobs[i].Level;
        for (size_t category = 0; fits && category < mobs[i].PlayerGot.size(); ++category) {
            fits = !Controller()->GetEntities(mobs[i].PlayerGot[category]).empty();
            co_await NextFrame();
        }
        if (fits) eligible.push_back(i);
        co_await NextFrame();
    }

    // With a SpawnCount of 3, a capacity of 5 and 4 tourists in town, one gets off. The free
    // places are counted once, before the first one comes.
    int count = TruncateTo(std::min(SpawnCount.Value(), Capacity - double(existing.size())));
    for (int i = 0; i < count && !eligible.empty(); ++i) {
        SpawnOne(eligible);
        co_await Seconds(Random::Range(shortestGap, longestGap));
    }
    if (vehicle) vehicle->Send();
    // The next wait begins only when the last tourist is out, so the gaps between them add to it.
    StartTimer(ArriveCooldown);
}

void EntityTouristController::SpawnOne(std::vector<size_t>& eligible) {
    auto isFull = [this](size_t kind) { return std::ssize(mobs[kind].Existing) >= mobs[kind].MaxCount; };
    std::vector<size_t> absent;
    for (size_t kind : eligible)
        if (mobs[kind].Existing.empty()) absent.push_back(kind);
    const std::vector<size_t>& choice = absent.empty() ? eligible : absent;
    size_t chosen = choice[size_t(Random::Range(0, int(choice.size())))];

    // A kind can be full before the first draw; then this turn brings nobody and only strikes it
    // off.
    if (!isFull(chosen)) {
        EntityData* kind = EntityDatabase::Instance()[mobs[chosen].Entity];
        if (EntityBase* tourist = Create(kind, PreEntrancePoint(), 0, Controller()))
            Effects::Play(tourist->ViewObjectWorldPosition());
    }
    // Asked again, because creating a tourist makes UseTourist add him to Existing. With a
    // MaxCount of 1 the kind is out after one.
    if (isFull(chosen)) std::erase(eligible, chosen);
}

// The spots

void EntityTouristController::BuildSpots() {
    // The kinds are listed before any entity is entered, because OnSpotCreated looks them up, and
    // GetInfo hands out pointers into this list.
    for (EntityData* kind : EntityDatabase::Instance())
        if (kind->BehavesAs<ITouristSpot>())
            spots.push_back({&kind->GetBehaviour(), kind, kind->BehavesAs<ITouristTarget>(), {}});
    OnEntityCreate.Add<&EntityTouristController::OnSpotCreated>(this);
    OnEntityDestroy.Add<&EntityTouristController::OnSpotDestroyed>(this);
    for (EntityBase* entity : Controller()->GetEntities()) OnSpotCreated(*entity);
}

EntityTouristController::SpotInfo* EntityTouristController::GetInfo(const EntityData* kind) {
    auto found = std::find_if(spots.rbegin(), spots.rend(), [&](const SpotInfo& info) { return info.Data == kind; });
    return found == spots.rend() ? nullptr : &*found;
}

void EntityTouristController::OnSpotCreated(EntityBase& entity) {
    auto* spot = dynamic_cast<ITouristSpot*>(&entity);
    // try_emplace refuses a spot that is already known, so it isn't entered twice.
    if (!spot || entity.GetPlayer() != GetPlayer() || !spotCon.try_emplace(KeyOf(*spot)).second) return;
    if (SpotInfo* info = GetInfo(&entity.OwnEntityData())) info->Existing.push_back(spot);
}

void EntityTouristController::OnSpotDestroyed(EntityBase& entity, bool isClearing) {
    auto* spot = dynamic_cast<ITouristSpot*>(&entity);
    // The entity's id has to be the same number that KeyOf gave for the spot when it was entered.
    auto entry = spot ? spotCon.find(entity.Id()) : spotCon.end();
    if (entry == spotCon.end()) return;
    if (SpotInfo* info = GetInfo(&entity.OwnEntityData()))
        std::erase_if(info->Existing, [&](const Ref<ITouristSpot>& other) { return other.Id() == entity.Id(); });

    // The bookings are taken out of both books before any tourist hears of it, so a call to
    // TouristFree from LoseTarget finds nothing left to erase.
    std::vector<SpotConnection> bookings = std::move(entry->second);
    spotCon.erase(entry);
    for (const SpotConnection& booking : bookings | std::views::reverse) mobCon.erase(booking.Tourist.Id());
    // When everything is being cleared, the tourists needn't look for something else to do.
    if (isClearing) return;
    for (const SpotConnection& booking : bookings)
        if (booking.Tourist) booking.Tourist->LoseTarget();
}

void EntityTouristController::TouristBook(EntityTourist& tourist, ITouristSpot& spot) {
    // A tourist has one booking at most, so the old one goes first, even at the same spot.
    TouristFree(tourist);
    auto* entity = dynamic_cast<EntityBase*>(&spot);
    SpotConnection booking{entity ? GetInfo(&entity->OwnEntityData()) : nullptr, &tourist, &spot};
    // One that was never registered is the caller's mistake, and throws.
    spotCon.at(KeyOf(spot)).push_back(booking);
    mobCon.insert_or_assign(tourist.Id(), booking);
    // Fired when both books are up to date, since listeners such as the attraction's bubble read
    // them at once.
    OnSpotBooked(tourist, spot);
}

void EntityTouristController::TouristFree(EntityTourist& tourist) {
    auto held = mobCon.find(tourist.Id());
    // Without a booking nothing happens and no event fires, so it can be called at any time.
    if (held == mobCon.end()) return;
    // Copied, because erasing the entry destroys the original.
    Ref<ITouristSpot> spot = held->second.Spot;
    mobCon.erase(held);
    if (auto entry = spotCon.find(spot.Id()); entry != spotCon.end())
        std::erase_if(entry->second, [&](const SpotConnection& other) { return other.Tourist.Id() == tourist.Id(); });
    if (spot) OnSpotFreed(tourist, *spot);
}

const std::vector<EntityTouristController::SpotConnection>&
EntityTouristController::GetAttached(const ITouristSpot& spot) const {
    // An unknown spot gets this shared empty list, so the reference is always valid. It shows the
    // live bookings and changes with them.
    static const std::vector<SpotConnection> none;
    auto entry = spotCon.find(KeyOf(spot));
    return entry == spotCon.end() ? none : entry->second;
}

bool EntityTouristController::IsSpotFull(const ITouristTarget& target) const {
    auto* spot = dynamic_cast<const ITouristSpot*>(&target);
    // Bookings count from the moment they are made, also for guests still on their way: 3 of them
    // fill a capacity of 3.
    return spot && std::ssize(GetAttached(*spot)) >= target.GetCapacity();
}

int EntityTouristController::TotalPlacesBooked() const {
    // Spots that only attract strollers, and those that no longer exist, are left out.
    return int(std::ranges::count_if(
        mobCon, [](const auto& entry) { return dynamic_cast<ITouristTarget*>(entry.second.Spot.Get()) != nullptr; }));
}

// Found by counting, since strollers ask again and again.
ITouristSpot* EntityTouristController::GetRandomSpot(const EntityTourist&, const ITouristSpot* currentSpot) const {
    uint64_t without = currentSpot ? KeyOf(*currentSpot) : 0;
    // With 4 spots and one excluded, 3 are left and drawn is 0 to 2; a 1 picks the second that
    // isn't excluded. An excluded spot that isn't in the book takes nothing off.
    int left = int(spotCon.size() - spotCon.count(without));
    if (left == 0) return nullptr;
    int drawn = Random::Range(0, left);
    for (const auto& [key, bookings] : spotCon)
        if (key != without && drawn-- == 0) return Ref<ITouristSpot>::FromId(key);
    return nullptr;
}

// Only the level at which the shop offers a kind counts, so he may also ask for one that the
// player hasn't built yet.
std::vector<EntityData*> EntityTouristController::GetPossibleTargets() const {
    std::vector<EntityData*> targets;
    for (const SpotInfo& info : spots) {
        // Negative for what isn't sold.
        int level = info.GiveTasks ? ExShop::GetMinLevel(info.Data) : -1;
        if (level >= 0 && level <= GetPlayer()->Level()) targets.push_back(info.Data);
    }
    return targets;
}

// Saving

JsonObject EntityTouristController::Serialize() {
    // Bookings aren't saved here; the tourists make them again when they are loaded.
    JsonObject json = Base::Serialize();
    json.Set("c", Capacity.Serialize());
    json.Set("s", SpawnCount.Serialize());
    return json;
}

void EntityTouristController::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    Capacity.Deserialize(json.GetObject("c"));
    SpawnCount.Deserialize(json.GetObject("s"));
    // With a train already waiting no job may run beside it, as the next one begins only after the
    // tourists are out.
    if (job->GotDrop()) job->ClearJobs();
}
