#pragma once

#include "state/items/Item.h"

class Area;
class EntityData;
class QuestData;
class QuestInfo;
class QuestLogic;

// Plays the farm that is loaded, without fingers: through the game's own classes, where each thing he does takes the
// seconds that it would take by touch. He buys no gems, knows what his orders and quests ask for, and uses every
// feature as soon as he can pay for it.
class SimulatedPlayer {
public:
    // How he plays: so many seconds at a time, and then not for so long.
    struct Habit {
        double Session = 0, Pause = 0;  // without a session he plays on
    };
    struct Gains {
        int Times = 0;
        double Seconds = 0, Experience = 0, Coins = 0, Gems = 0;
    };
    // What a level was like, up to its end.
    struct LevelReport {
        int Level = 1;
        double Played = 0, Passed = 0;  // seconds since the beginning, with and without the pauses
        double Coins = 0, Gems = 0;
        double Idle = 0, LongestIdle = 0;
        double Aimless = 0;                  // seconds without a quest
        std::vector<std::string> Firsts;     // what he did for the first time
        std::map<std::string, Gains> Deeds;  // all that he has done since the beginning
    };
    struct QuestReport {
        std::string Name;
        int Level = 1, DoneAt = 1;
        double Seconds = 0;
    };
    explicit SimulatedPlayer(Habit habit) : habit(habit) {}

    // Until he has that level, or has found nothing to do for hours.
    void PlayTo(int level);
    // Likewise, until the condition holds.
    bool PlayUntil(const std::function<bool()>& condition);

    const std::vector<LevelReport>& Levels() const { return levels; }
    // In the order in which they ended.
    const std::vector<QuestReport>& Quests() const { return quests; }
    // By what he did.
    const std::map<std::string, Gains>& Deeds() const { return deeds; }
    // The names of the items that he has had, and of those that he has used, sold or handed in.
    const std::set<std::string>& ItemsGained() const { return gained; }
    const std::set<std::string>& ItemsUsed() const { return used; }
    std::string Table() const;

private:
    struct Site {
        Ref<EntityData> kind;
        double due = 0;
    };

    void PlayRound();
    // False when there was nothing to do.
    bool Do(std::string_view what, double seconds, const std::function<bool()>& deed);
    void Pass(double seconds);
    void Rest();
    void NoteItems();
    void NoteQuests();
    void NoteLevels();

    void CollectProducts();
    void FeedAnimals();
    bool MayFill(const QuestInfo& order) const;
    void FillOrders();
    void FeedCreature();
    void SendTourists();
    void TakeRewards();
    void UseTownsServices();
    void Dig();
    void Clear();
    void StartJobs();
    void Hurry();
    void Sow();
    void Spend();
    void Build();
    bool Buy(EntityData& kind);
    void Get(EntityData& kind);
    bool Affords(const ItemList& price, bool isForQuest = false);
    void Decorate();
    void LayRoads();
    void MakeRoom();

    // What he wants to have, of which he lacks the rest.
    void PlanNeeds();
    void Want(const Item& item);
    void WantFor(const QuestLogic& task);
    double Lacking(int itemId) const;
    bool CanSpare(const ItemList& goods) const;

    Habit habit;
    double played = 0, passed = 0, unspent = 0, sessionBegan = 0;
    double idleSince = -1, idleInLevel = 0, longestIdle = 0, aimlessInLevel = 0;
    int deedsDone = 0;
    std::string lastDeed;
    std::vector<LevelReport> levels;
    std::map<std::string, Gains> deeds;
    std::vector<std::string> firsts;
    std::map<const QuestData*, double> questsBegun;
    std::vector<QuestReport> quests;

    std::map<int, double> held;
    std::set<std::string> gained, used;
    std::map<int, double> wanted, ordered, coming;
    std::set<int> urgent;                    // for his quests
    std::vector<EntityData*> missingMakers;  // likewise
    bool isForQuest = false;
    std::vector<Site> sites;
    std::set<const Area*> paved;
    ItemList savingFor;
};
