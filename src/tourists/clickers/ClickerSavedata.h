#pragma once

#include "state/player/PlayerStored.h"

class ClickerGroup;

// The collects that a player has outstanding, by group. They come back one by one, in play and while he is away, and
// all at once with a level or a new game day. Times are those of Clock::Now.
class ClickerSavedata : public PlayerStored<ClickerSavedata> {
    OBJECT(ClickerSavedata, PlayerStoredBase)
public:
    // Lets loads and levels fill the map.
    static void Install();

    void AddClick(ClickerGroup* group);
    int GetClicks(const ClickerGroup* group) const;
    // The whole minute at which the next comes back; -1 when none is outstanding.
    double GetNextTimeAppear(const ClickerGroup* group) const;

    std::string_view GetNameShort() const override { return "cms"; }
    std::string_view GetNameFull() const override { return "Clickers"; }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject&) override { clicksList.clear(); }
    void Deserialize(const JsonObject& json) override;

    void OnFrame() override;

private:
    struct ClickInfo {
        Ref<ClickerGroup> Group;
        int Clicks = 0;
        double NextDecrease = 0;

        // Whether any came back.
        bool GiveBack(double now);
    };

    static void ActivateAfterAreas();
    static void Activate();
    static void OnLevelUp(Player& player);
    const ClickInfo* Find(const ClickerGroup* group) const;
    void GiveAllBack();

    std::vector<ClickInfo> clicksList;  // in the order in which they were made
    double lastCheck = 0;
};
