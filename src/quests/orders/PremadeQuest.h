#pragma once

#include "quests/orders/QuestInfo.h"

class QuestData;

// An order that is written out in its kind's file, and given once. Saves keep its ID, so that must never change;
// its items always come from the file.
class PremadeQuest : public QuestInfo {
public:
    RECORD(PremadeQuest, QuestInfo)

    // From which it is given. A farm begun with --level has done those of the levels below, from 2 on, unless they
    // wait for quests.
    uint8_t Level = 1;
    // The IDs of those of its kind that must be done first.
    std::vector<int> PreviousQuests;
    // Each must be playing or complete.
    std::vector<Ref<QuestData>> RequiredQuests;

    bool IsPremade() const override { return true; }
    SharedOrder Clone() const override { return std::make_shared<PremadeQuest>(*this); }
    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;
};
