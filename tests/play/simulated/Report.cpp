/*
 * Turns the diary into one text of five tables. Each table has its own function, which builds its
 * rows from Cells, and Report joins them. Four of them read only the diary, while Offers asks the
 * shop and the farm as they are when the report is made.
 */
#include "play/simulated/Report.h"

#include "economy/shop/ExShop.h"
#include "play/simulated/Diary.h"
#include "play/simulated/Knowledge.h"
#include "state/entities/EntityDatabase.h"

#include <cstdarg>

namespace Simulated {

namespace {

// A call gives at most 199 characters, since vsnprintf cuts off what doesn't fit. The attribute
// has the compiler check the values against the format.
[[gnu::format(printf, 1, 2)]] std::string Cells(const char* format, ...) {
    char text[200];
    va_list values;
    va_start(values, format);
    std::vsnprintf(text, sizeof text, format, values);
    va_end(values);
    return text;
}

std::string Levels(const Diary& diary) {
    std::string text = "level | played min | passed h | coins | gems | idle min | longest | aimless | new\n";
    for (const Diary::LevelReport& level : diary.Levels()) {
        text += Cells("%5d | %10.1f | %8.1f | %5.0f | %4.0f | %8.1f | %7.1f | %7.1f | ", level.Level,
                      level.Played / Minute, level.Passed / Hour, level.Coins, level.Gems, level.Idle / Minute,
                      level.LongestIdle / Minute, level.Aimless / Minute);
        // Joined as strings and not through Cells, whose limit a long list could exceed.
        for (const std::string& first : level.Firsts) text += first + ", ";
        text += "\n";
    }
    return text;
}

std::string Deeds(const Diary& diary) {
    std::string text = "\ndeed | times | min | experience | coins | gems\n";
    for (const auto& [name, gains] : diary.Deeds())
        text += Cells("%-26s | %5d | %6.1f | %6.0f | %7.0f | %4.0f\n", name.c_str(), gains.Times,
                      gains.Seconds / Minute, gains.Experience, gains.Coins, gains.Gems);
    return text;
}

std::string ExperienceByLevel(const Diary& diary) {
    std::string text = "\nexperience within each level\n";
    for (const auto& [name, gains] : diary.Deeds()) {
        double before = 0;
        text += Cells("%-26s", name.c_str());
        for (const Diary::LevelReport& level : diary.Levels()) {
            const auto then = level.Deeds.find(name);
            const double now = then == level.Deeds.end() ? 0 : then->second.Experience;
            // The totals run on from level to level, so the gain is the difference from the level
            // before: 100, 250 and 250 print as 100, 150 and 0. The exchange hands back the old
            // total and keeps the new one for the next column.
            text += Cells(" %5.0f", now - std::exchange(before, now));
        }
        text += "\n";
    }
    return text;
}

std::string Offers() {
    std::string text = "\nstill to be bought\n";
    for (const EntityData* kind : EntityDatabase::Instance())
        if (ExShop::CanBuy(kind).IsSuccess() && !HasEnough(*kind))
            text += Cells("%-26s | %6.0f\n", kind->Name().c_str(), ExShop::Price(kind).Count());
    return text;
}

std::string Quests(const Diary& diary) {
    std::string text = "\nquest | of level | done at | after min | min\n";
    for (const Diary::QuestReport& quest : diary.Quests())
        text += Cells("%-26s | %2d | %2d | %6.1f | %6.1f\n", quest.Name.c_str(), quest.Level, quest.DoneAt,
                      quest.Ended / Minute, quest.Seconds / Minute);
    return text;
}

}

std::string Report(const Diary& diary) {
    return Levels(diary) + Deeds(diary) + ExperienceByLevel(diary) + Offers() + Quests(diary);
}

}
