/*
 * Keeps the simulated player's books and moves the game's time along with them. Do and Rest both
 * end in Pass, which runs the frames, closes windows and then notes items, quests and levels;
 * Leave skips the clock instead and notes levels alone. Time at play and time in all are counted
 * apart, and the figures of a level are put away when the next one is reached.
 */
#include "play/simulated/Diary.h"

#include "economy/experience/PlayerExperience.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"
#include "play/simulated/Knowledge.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/items/ItemDatabase.h"
#include "ui/windows/GUIManager.h"

namespace Simulated {

static double Gems() { return Items().ItemCount(Item::GemID()); }

// Also what he has gathered in the levels that are behind him.
static double AllExperience() {
    return PlayerExperience::ExpBetweenLevels(1, Level()) + Items().ItemCount(Item::ExperienceID());
}

void Diary::Pass(double seconds) {
    played += seconds;
    passed += seconds;
    unspent += seconds;
    // Runs steps of up to 2 seconds and carries a rest below 1 over to the next call: 4.6 seconds
    // give two steps of 2 and leave 0.6. The time spent closing windows below is not counted.
    for (; unspent >= 1; unspent -= std::min(unspent, 2.0)) FrameLoop::Run(std::min(unspent, 2.0));
    while (GUIManager::AnyWindowsOpened(false)) {
        GUIManager::CloseAllWindows(true);
        FrameLoop::Run(0.3);
    }
    if (QuestManager::Current()->ActiveQuests().empty() && !QuestManager::Current()->QuestPending())
        aimlessInLevel += seconds;
    NoteItems();
    NoteQuests();
    NoteLevels();
}

bool Diary::Do(std::string_view what, double seconds, const std::function<bool()>& deed) {
    // Added unless the deed repeats the last one and takes less than a second: a first deed of 0.5
    // seconds costs 1.1, the same again 0.5.
    constexpr double glance = 0.6;
    const double experience = AllExperience(), coins = Coins(), gems = Gems();
    // A deed that fails costs no time and leaves no entry.
    if (!deed()) return false;
    Gains& gains = deeds[std::string(what)];
    if (gains.Times++ == 0) firsts.emplace_back(what);
    gains.Seconds += seconds;
    gains.Experience += AllExperience() - experience;
    gains.Coins += Coins() - coins;
    gains.Gems += Gems() - gems;
    idleSince = -1;
    ++deedsDone;
    // He looks for what comes next, but not within a sweep.
    Pass(seconds + (std::exchange(lastDeed, what) == what && seconds < 1 ? 0 : glance));
    return true;
}

void Diary::Rest() {
    // The shortest running job sets the pause, within 4 and 15 seconds: timers of 9 and 30 give 9,
    // one of 2 gives 4, and none gives 15.
    double glance = 15;
    for (const ComponentJobQueueData* queue : Queues())
        if (queue->GotJob()) glance = std::min<double>(glance, queue->Timer());
    glance = std::max(glance, 4.0);
    // Set only at the first of several rests, so the stretch grows until a deed or an absence ends
    // it.
    if (idleSince < 0) idleSince = played;
    Pass(glance);
    idleInLevel += glance;
    if (idleSince >= 0) longestIdle = std::max(longestIdle, played - idleSince);
}

void Diary::Leave(double seconds) {
    idleSince = -1;
    passed += seconds;
    Clock::Skip(seconds);
    for (int frame = 0; frame < 10; ++frame) FrameLoop::Run(0.5);
    NoteLevels();  // what ended meanwhile may bring one
}

void Diary::NoteItems() {
    for (const ItemData* kind : ItemDatabase::Instance()) {
        // Stores the new count and yields the old one, which is 0 for an item not seen before.
        const double now = Items().ItemCount(kind->id), before = std::exchange(held[kind->id], now);
        if (now > before) gained.insert(kind->Name());
        if (now < before) used.insert(kind->Name());
    }
}

void Diary::NoteQuests() {
    const auto& running = QuestManager::Current()->ActiveQuests();
    // A quest already listed keeps its first time, as emplace does not overwrite.
    for (const QuestActionsOrder* quest : running) questsBegun.emplace(quest->OwnerQuest, played);
    std::erase_if(questsBegun, [&](const auto& entry) {
        const auto& [quest, begun] = entry;
        if (std::ranges::any_of(running, [&](const QuestActionsOrder* each) { return each->OwnerQuest == quest; }))
            return false;
        quests.push_back({quest->Name(), quest->Level, Level(), played - begun, played});
        return true;
    });
}

void Diary::NoteLevels() {
    // Writes one report for each level reached: from 1 straight to 3 gives reports 2 and 3, the
    // second with no idle time and no firsts.
    while (std::ssize(levels) + 1 < Level()) {
        levels.emplace_back(int(levels.size()) + 2, played, passed, Coins(), Gems(), idleInLevel, longestIdle,
                            std::exchange(aimlessInLevel, 0), std::exchange(firsts, {}), deeds);
        idleInLevel = longestIdle = 0;
    }
}

}
