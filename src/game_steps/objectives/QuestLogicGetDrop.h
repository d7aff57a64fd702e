#pragma once

#include "engine/object/Listening.h"
#include "quests/lines/QuestLogicOf.h"

struct QuestLogicGetDrop_Objective : Objective {
    RECORD(QuestLogicGetDrop_Objective, Objective)
    float Koef = 30;  // the collects that the target is worth

    // What was drawn; none when nothing could be.
    Item Target() const { return target; }
    void SetTarget(const Item& value) { target = value; }

    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;

private:
    Item target;
};

// Hold a number of an item that is drawn from a list. It is handed in when the stage ends. Without one that the
// player's level allows, its quest is dropped.
class QuestLogicGetDrop : public QuestLogicOf<QuestLogicGetDrop_Objective> {
    OBJECT(QuestLogicGetDrop, QuestLogicOf<QuestLogicGetDrop_Objective>)
public:
    static constexpr std::string_view Name = "Quests/GetDrop";
    static constexpr std::string_view Description = "Bring a number of a rare item";

    struct ItemLevelInfo {
        RECORD(ItemLevelInfo)
        Ref<ItemData> Item;
        int MinLevel = 1;
    };

    std::vector<ItemLevelInfo> PossibleItems;
    float DropRate = 0.1f;  // of the items, at a collect
    ItemList RewardPerItem;

    bool ShouldAbandon() override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override {}
    bool TakesGoods() const override { return true; }
    ItemList GetBonusReward() override;

protected:
    void OnGenerate() override;
    void OnObjectiveStart() override;
    void OnOwnerEnd() override;

private:
    Item Target() const { return Obj() ? Obj()->Target() : Item(); }
    bool IsHeld() const;
    void OnItemChanged(int itemId, double);

    Listening heard{this};
};
