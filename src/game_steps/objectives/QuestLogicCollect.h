#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "quests/lines/QuestLogic.h"
#include "state/items/Item.h"

// Gain, hold, hand in or spend so many of an item. What is gained or spent counts from the quest's beginning on, and
// what is held counts whenever it came.
class QuestLogicCollect : public QuestLogic {
    OBJECT(QuestLogicCollect, QuestLogic)
public:
    static constexpr std::string_view Name = "Quests/Collect";

    enum class Kind {
        Collect,
        Store,
        Bring,  // what was held is taken when the quest's reward is claimed
        Spend
    };

    Kind QuestKind = Kind::Collect;
    ::Item Item;
    StringLocale Task;  // what to do with it, where the kind's own word doesn't tell

    std::string Autoname() const override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // Where to get the item.
    void Show() override;
    bool TakesGoods() const override { return QuestKind == Kind::Bring; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { heard.Stop(); }
    void OnObjectiveStart() override;

private:
    bool IsCounted() const { return QuestKind == Kind::Collect || QuestKind == Kind::Spend; }
    double Progress();
    void OnItemsUpdated(int id, double change);
    void OnClaimed(QuestData& quest, const ItemList&);

    double progress = 0;

    Listening heard{this};
};
ENUM(QuestLogicCollect::Kind, Collect, Store, Bring, Spend)
