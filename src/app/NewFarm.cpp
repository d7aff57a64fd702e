/*
 * Makes the next new profile begin at a chosen level: BeginAt keeps the number and hooks the
 * new-profile event, whose handler writes it into the profile; means and lessons follow once that
 * has loaded.
 */
#include "app/NewFarm.h"

#include "economy/experience/PlayerExperience.h"
#include "quests/steps/Tutorials.h"
#include "state/player/StartingLevel.h"

static int startingLevel = 0;

// The level is read like a saved one, so nothing takes it for a level-up.
static void WriteStartingLevel(Player& player, ProfileDictionary& profile) {
    // Taking the level sets it back to 0, so a further new profile begins as usual.
    const int level = std::exchange(startingLevel, 0);
    if (!level) return;
    profile[ProfileKey::Level] = ToText(level);
    player.WhenLoaded(&player, [level] {
        StartingLevel::GiveMeans(level);
        Tutorials::PassLessonsBelow(level);
        StartingLevel::OnReached(level);
    });
}

void NewFarm::BeginAt(int level) {
    if (level < 1 || level > PlayerExperience::Maxlevel())
        throw std::invalid_argument(Format("The levels go from 1 to {0}", PlayerExperience::Maxlevel()));
    startingLevel = level;
    Player::OnNewProfile.AddOnce<&WriteStartingLevel>();
}
