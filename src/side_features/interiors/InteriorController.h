#pragma once

#include "side_features/interiors/InteriorData.h"
#include "state/player/PlayerStored.h"

// How far a player has decorated the rooms, and which rewards he has had for it.
class InteriorController : public PlayerStored<InteriorController> {
    OBJECT(InteriorController, PlayerStoredBase)
public:
    struct VariantUnlock {
        std::string item, variant;
        bool operator==(const VariantUnlock&) const = default;
    };
    // The variant that each item shows; an empty one for an item that shows nothing.
    using ItemState = NameMap<std::string>;
    struct SingleRoomProgress {
        ItemState itemState;
        std::vector<VariantUnlock> unlocks;
        int lastRewardingStep = 0;   // the mark of the last reward paid
        int nextRewardingStep = -1;  // that of the next one; -1 for none
    };

    static inline Event<const std::string& /*room*/, const std::string& /*item*/, const std::string& /*variant*/,
                        std::string_view /*lock type*/>
        OnVariantUnlocked;
    static inline Event<const std::string& /*room*/, const std::string& /*item*/, const std::string& /*variant*/>
        OnVariantPicked;
    // With the reward's place in the room's list, from 1.
    static inline Event<const std::string& /*room*/, int> OnRoomCollectReward;
    // Whoever subscribes shows the rewards, which the player has by then, and runs the action afterwards.
    static inline Event<const ItemList&, Callback<>> OnCollectReward;

    // From that level on.
    int RequiredLevel() const { return level; }
    bool Availiable() const { return GetPlayer()->Level() >= level; }
    // Those of the room list, in its order.
    const std::vector<std::string>& Rooms() const { return rooms; }

    // Begins it anew. False for an unknown room.
    bool TryStartRoom(std::string_view room);
    bool RoomGotProgress(std::string_view room) const { return Find(room); }
    const ItemState& GetRoomState(std::string_view room) const;
    std::string GetItemState(std::string_view room, std::string_view item) const;

    // Of its build order.
    int GetFinishedCount(const RoomData& room) const;
    bool IsFinished(const RoomData& room) const { return GetFinishedCount(room) >= std::ssize(room.buildOrder); }
    // Those to offer now; never building and clearing together. They start a room that has no progress.
    std::vector<const BuildStep*> GetNextSteps(const RoomData& room);
    // The finished ones whose item has another variant to choose.
    std::vector<const BuildStep*> GetRepeatableSteps(const RoomData& room) const;
    bool StepIncomplete(const RoomData& room, const BuildStep& step) const;
    static bool ActionIncomplete(const ItemState& state, std::string_view defaultVariant, std::string_view item,
                                 bool buildMode);
    // Whether the local player can pay one of the next steps of the first unfinished room; not while he visits a
    // friend.
    static bool CanAffordStep();

    // The lock that still bars the variant.
    const LockedStepVariant* ItemVariantUnlock(std::string_view room, const BuildStep& step,
                                               std::string_view variant) const;
    void UnlockVariant(const RoomData& room, const std::string& item, const std::string& variant, LockType lockType);
    void PickVariant(const RoomData& room, const std::string& item, const std::string& variant);

    // False while a reward is due at that count of finished steps.
    bool RewardCollected(std::string_view room, int finished) const;
    bool RewardAvailable(std::string_view room) const;
    // Pays the reward that is due. True when somebody else shows it, and runs the action afterwards.
    bool GiveReward(const std::string& room, Callback<> onCollected);
    // For whoever didn't stay until he had them: pays what is due, one after the other, whenever no window is open.
    void GiveMissedRewards();
    int GetCurrentReward(const RoomData& room) const;
    static int GetNextRewardingStep(const RoomData& room, int last);

    // The first room with a step that the player can pay, with a reward due, and with steps left. The first of these
    // starts every room that it passes.
    const RoomData* GetRoomWithCompletableAction();
    const RoomData* GetRoomWithPresent() const;
    const RoomData* GetUncompletedRoom() const;

    std::string_view GetNameShort() const override { return "room"; }
    std::string_view GetNameFull() const override { return "Interiors"; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    const SingleRoomProgress* Find(std::string_view room) const;
    SingleRoomProgress* Find(std::string_view room);
    bool CanPayNextStep(const RoomData& room);
    void Restore(const RoomData& room, const JsonObject& saved);
    void ReturnKeepsakes() const;
    double CountPaid(int itemId) const;

    int level = 7;
    std::vector<std::string> rooms;
    // What quests ask for and only the rooms hold. Whoever had a reward before they were in it gets them all the same.
    std::vector<Ref<ItemData>> keepsakes;

    NameMap<SingleRoomProgress> roomProgress;  // of those that have been started
};
