#pragma once

class QuestData;

namespace Simulated {

// How the simulated player spends his time, and what came of it.
class Diary {
public:
    struct Gains {
        int Times = 0;
        double Seconds = 0, Experience = 0, Coins = 0, Gems = 0;
    };
    // What a level was like, up to its end.
    struct LevelReport {
        int Level = 1;
        double Played = 0, Passed = 0;
        double Coins = 0, Gems = 0;
        double Idle = 0, LongestIdle = 0;
        double Aimless = 0;                  // seconds without a quest
        std::vector<std::string> Firsts;     // what he did for the first time
        std::map<std::string, Gains> Deeds;  // all that he has done since the beginning
    };
    struct QuestReport {
        std::string Name;
        int Level = 1, DoneAt = 1;
        double Seconds = 0, Ended = 0;
    };

    // What he does takes him these seconds. False when there was nothing to do.
    bool Do(std::string_view what, double seconds, const std::function<bool()>& deed);
    // Until the next thing is ready, but he looks around now and then.
    void Rest();
    void Leave(double seconds);

    // Seconds since the beginning, without and with the time for which he had left.
    double Played() const { return played; }
    double Passed() const { return passed; }
    // For how long he has found nothing to do.
    double IdleFor() const { return idleSince < 0 ? 0 : played - idleSince; }
    int DeedsDone() const { return deedsDone; }

    const std::vector<LevelReport>& Levels() const { return levels; }
    // In the order in which they ended.
    const std::vector<QuestReport>& Quests() const { return quests; }
    // By what he did.
    const std::map<std::string, Gains>& Deeds() const { return deeds; }
    // The names of the items that he has had, and of those that he has used, sold or handed in.
    const std::set<std::string>& ItemsGained() const { return gained; }
    const std::set<std::string>& ItemsUsed() const { return used; }

private:
    void Pass(double seconds);
    void NoteItems();
    void NoteQuests();
    void NoteLevels();

    double played = 0, passed = 0, unspent = 0;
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
};

}
