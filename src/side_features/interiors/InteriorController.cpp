#include "side_features/interiors/InteriorController.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/QuestLogicCollect.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(InteriorController, level, rooms, keepsakes)

const InteriorController::SingleRoomProgress* InteriorController::Find(std::string_view room) const {
    auto found = roomProgress.find(room);
    return found == roomProgress.end() ? nullptr : &found->second;
}

InteriorController::SingleRoomProgress* InteriorController::Find(std::string_view room) {
    return const_cast<SingleRoomProgress*>(std::as_const(*this).Find(room));
}

bool InteriorController::TryStartRoom(std::string_view name) {
    const RoomData* room = InteriorData::GetRoom(name);
    if (!room) return false;
    SingleRoomProgress fresh;
    for (const RoomItem& item : room->items)
        fresh.itemState[item.name] = item.GotVariant(room->defaultVariant) ? room->defaultVariant : "";
    fresh.nextRewardingStep = GetNextRewardingStep(*room, 0);
    roomProgress.insert_or_assign(room->name, std::move(fresh));
    return true;
}

const InteriorController::ItemState& InteriorController::GetRoomState(std::string_view room) const {
    static const ItemState none;
    const SingleRoomProgress* progress = Find(room);
    return progress ? progress->itemState : none;
}

std::string InteriorController::GetItemState(std::string_view room, std::string_view item) const {
    const ItemState& state = GetRoomState(room);
    auto found = state.find(item);
    return found == state.end() ? std::string() : found->second;
}

bool InteriorController::ActionIncomplete(const ItemState& state, std::string_view defaultVariant,
                                          std::string_view item, bool buildMode) {
    auto found = state.find(item);
    if (found == state.end()) return false;
    return found->second == defaultVariant || (buildMode && found->second.empty());
}

bool InteriorController::StepIncomplete(const RoomData& room, const BuildStep& step) const {
    const SingleRoomProgress* progress = Find(room.name);
    if (!progress) return false;
    auto isIncomplete = [&](const BuildAction& action) {
        return ActionIncomplete(progress->itemState, room.defaultVariant, action.item, action.buildMode);
    };
    return std::ranges::any_of(step.minorActions, isIncomplete) || isIncomplete(step.majorAction);
}

int InteriorController::GetFinishedCount(const RoomData& room) const {
    if (!Find(room.name)) return 0;
    return int(
        std::ranges::count_if(room.buildOrder, [&](const BuildStep& step) { return !StepIncomplete(room, step); }));
}

std::vector<const BuildStep*> InteriorController::GetNextSteps(const RoomData& room) {
    std::vector<const BuildStep*> steps;
    if (!Find(room.name) && !TryStartRoom(room.name)) return steps;
    const ItemState& state = GetRoomState(room.name);
    for (const BuildStep& step : room.buildOrder) {
        if (std::ssize(steps) >= room.stepChoice) break;
        const bool builds = step.majorAction.buildMode;
        if (!steps.empty() && steps[0]->majorAction.buildMode != builds) continue;
        if (!StepIncomplete(room, step)) continue;
        // By the step's own mode: for a clearing step, an item that was cleared away is done.
        const bool isBarred = std::ranges::any_of(step.prerequisites, [&](const std::string& item) {
            return ActionIncomplete(state, room.defaultVariant, item, builds);
        });
        if (!isBarred) steps.push_back(&step);
    }
    return steps;
}

std::vector<const BuildStep*> InteriorController::GetRepeatableSteps(const RoomData& room) const {
    std::vector<const BuildStep*> steps;
    if (!Find(room.name)) return steps;
    for (const BuildStep& step : room.buildOrder) {
        const RoomItem* item = room.GetItem(step.majorAction.item);
        if (!item || !step.majorAction.buildMode || StepIncomplete(room, step)) continue;
        const std::string current = GetItemState(room.name, item->name);
        if (std::ranges::any_of(item->variants, [&](const ItemVariant& variant) {
                return variant.name != current && variant.name != room.defaultVariant;
            }))
            steps.push_back(&step);
    }
    return steps;
}

bool InteriorController::CanPayNextStep(const RoomData& room) {
    const PlayerItems* items = PlayerItems::Current();
    return std::ranges::any_of(GetNextSteps(room),
                               [&](const BuildStep* step) { return items->CanRemoveItems(step->price); });
}

bool InteriorController::CanAffordStep() {
    if (!Player::IsAtHome()) return false;
    InteriorController* interiors = Current();
    const RoomData* room = interiors && interiors->Availiable() ? interiors->GetUncompletedRoom() : nullptr;
    return room && interiors->CanPayNextStep(*room);
}

const LockedStepVariant* InteriorController::ItemVariantUnlock(std::string_view room, const BuildStep& step,
                                                               std::string_view variant) const {
    const LockedStepVariant* lock = step.ItemVariantUnlock(variant);
    const SingleRoomProgress* progress = Find(room);
    if (!lock || !progress) return lock;
    return ExList::Contains(progress->unlocks, VariantUnlock{step.majorAction.item, std::string(variant)}) ? nullptr
                                                                                                           : lock;
}

void InteriorController::UnlockVariant(const RoomData& room, const std::string& item, const std::string& variant,
                                       LockType lockType) {
    if (SingleRoomProgress* progress = Find(room.name)) ExList::AddOnce(progress->unlocks, {item, variant});
    OnVariantUnlocked(room.name, item, variant, ToText(lockType));
}

void InteriorController::PickVariant(const RoomData& room, const std::string& item, const std::string& variant) {
    if (SingleRoomProgress* progress = Find(room.name)) progress->itemState[item] = variant;
    OnVariantPicked(room.name, item, variant);
}

bool InteriorController::RewardCollected(std::string_view room, int finished) const {
    if (finished == 0) return true;
    const SingleRoomProgress* progress = Find(room);
    return progress && (progress->nextRewardingStep == -1 || finished < progress->nextRewardingStep);
}

bool InteriorController::RewardAvailable(std::string_view room) const {
    const SingleRoomProgress* progress = Find(room);
    return progress && progress->nextRewardingStep > 0;
}

int InteriorController::GetNextRewardingStep(const RoomData& room, int last) {
    int next = -1;
    for (const RoomReward& reward : room.rewards)
        if (reward.stepCount > last && (next == -1 || reward.stepCount < next)) next = reward.stepCount;
    return next;
}

int InteriorController::GetCurrentReward(const RoomData& room) const {
    const SingleRoomProgress* progress = Find(room.name);
    if (!progress) return 0;
    return int(std::ranges::count_if(
        room.rewards, [&](const RoomReward& reward) { return reward.stepCount <= progress->nextRewardingStep; }));
}

bool InteriorController::GiveReward(const std::string& name, Callback<> onCollected) {
    const RoomData* room = InteriorData::GetRoom(name);
    SingleRoomProgress* progress = Find(name);
    if (!room || !progress || progress->nextRewardingStep == -1) return false;
    if (GetFinishedCount(*room) < progress->nextRewardingStep) return false;

    const ItemList reward = Item::Clones(*room->GetReward(progress->nextRewardingStep));
    const int ordinal = GetCurrentReward(*room);
    // Before anybody is told, so that nobody can bring it to be paid again.
    progress->lastRewardingStep = progress->nextRewardingStep;
    progress->nextRewardingStep = GetNextRewardingStep(*room, progress->lastRewardingStep);

    const bool isShownElsewhere = !OnCollectReward.IsEmpty();
    PlayerItems::Current()->AddItems(reward, &GetObject(), ProcessMethod::NoCheck,
                                     isShownElsewhere ? DisplayType::Hidden : DisplayType::Normal);
    if (isShownElsewhere) OnCollectReward(reward, std::move(onCollected));
    OnRoomCollectReward(room->name, ordinal);
    return isShownElsewhere;
}

void InteriorController::GiveMissedRewards() {
    for (const auto& [name, progress] : roomProgress) {
        if (RewardCollected(name, GetFinishedCount(*InteriorData::GetRoom(name)))) continue;
        auto give = [this, name = name] {
            if (!Player::IsAtHome()) return;  // the load at home asks again
            GiveReward(name, {});
            GiveMissedRewards();
        };
        return ExQueueConditions::CallInTurn(this, {this, give});
    }
}

const RoomData* InteriorController::GetRoomWithCompletableAction() {
    for (const std::string& name : InteriorData::roomList())
        if (const RoomData* room = InteriorData::GetRoom(name); CanPayNextStep(*room)) return room;
    return nullptr;
}

const RoomData* InteriorController::GetRoomWithPresent() const {
    for (const std::string& name : InteriorData::roomList()) {
        const RoomData* room = InteriorData::GetRoom(name);
        const int finished = GetFinishedCount(*room);
        if (room->GetReward(finished) && !RewardCollected(name, finished)) return room;
    }
    return nullptr;
}

const RoomData* InteriorController::GetUncompletedRoom() const {
    for (const std::string& name : InteriorData::roomList())
        if (const RoomData* room = InteriorData::GetRoom(name); !IsFinished(*room)) return room;
    return nullptr;
}

JsonObject InteriorController::Serialize() {
    JsonObject json;
    for (const auto& [name, progress] : roomProgress) {
        const RoomData* room = InteriorData::GetRoom(name);
        JsonObject state;
        for (const auto& [item, variant] : progress.itemState)
            if (!room || variant != room->defaultVariant) state.Set(item, variant);
        JsonArray unlocks;
        for (const VariantUnlock& unlock : progress.unlocks)
            unlocks.Add(JsonObject{{"item", unlock.item}, {"var", unlock.variant}});
        json.Set(name,
                 JsonObject{{"state", state}, {"unlock", unlocks}, {"lastRewardingStep", progress.lastRewardingStep}});
    }
    return json;
}

void InteriorController::Deserialize(const JsonObject& json) {
    roomProgress.clear();  // another profile's
    for (const auto& [name, saved] : json) {
        if (!saved.IsNull() && !saved.IsObject()) continue;
        const RoomData* room = InteriorData::GetRoom(name);
        if (room && TryStartRoom(name)) Restore(*room, saved.AsObject());
    }
    GetPlayer()->WhenLoaded(this, [this] {
        if (!Player::IsCurrent(GetPlayer())) return;
        ReturnKeepsakes();
        GiveMissedRewards();
    });
}

double InteriorController::CountPaid(int itemId) const {
    double count = 0;
    for (const auto& [name, progress] : roomProgress)
        for (const RoomReward& reward : InteriorData::GetRoom(name)->rewards)
            if (reward.stepCount <= progress.lastRewardingStep)
                for (const Item& item : reward.items)
                    if (item.Id() == itemId) count += item.Count();
    return count;
}

// By all quests that have had them.
static double CountBrought(int itemId) {
    double count = 0;
    for (QuestList* line : QuestManager::Current()->AllQuests())
        for (const QuestData* quest : line ? line->Quests() : QuestList::QuestRefs()) {
            if (!quest || !line->HasPaid(quest)) continue;
            for (const QuestActions* stage : quest->Stages())
                for (const QuestLogic* task : stage->logic)
                    if (auto* collect = dynamic_cast<const QuestLogicCollect*>(task);
                        collect && collect->QuestKind == QuestLogicCollect::Kind::Bring && collect->Item.Id() == itemId)
                        count += collect->Item.Count();
        }
    return count;
}

void InteriorController::ReturnKeepsakes() const {
    if (!QuestManager::Current()) return;
    PlayerItems& items = *PlayerItems::Current();
    for (const ItemData* kind : keepsakes) {
        const double missing = CountPaid(kind->id) - CountBrought(kind->id) - items.ItemCount(kind->id);
        if (missing > 0) items.AddItem(kind->id, missing, nullptr, ProcessMethod::NoCheck, DisplayType::DoNotShow);
    }
}

void InteriorController::Restore(const RoomData& room, const JsonObject& saved) {
    SingleRoomProgress& progress = *Find(room.name);
    for (const auto& [item, variant] : saved.GetObject("state"))
        if (auto name = variant.As<std::string>()) progress.itemState[item] = *name;
    for (const JsonValue& unlock : saved.GetArray("unlock")) {
        const JsonObject entry = unlock.AsObject();
        VariantUnlock read{entry.Get("item", ""), entry.Get("var", "")};
        if (!read.item.empty() && !read.variant.empty()) progress.unlocks.push_back(std::move(read));
    }
    // The older form had one reward a room, which was paid.
    if (std::ranges::count(saved, "reward", &JsonMember::key) > 0) {
        progress.lastRewardingStep = int(room.buildOrder.size());
        progress.nextRewardingStep = -1;
    } else {
        progress.lastRewardingStep = saved.GetWithin("lastRewardingStep", 0, 0, INT_MAX);
        progress.nextRewardingStep = GetNextRewardingStep(room, progress.lastRewardingStep);
    }
}
