/*
 * Keeps the list of playing tutorials and, in the current player's section, how often each was
 * begun. Begin and Stop maintain the list and raise the events, and Begin also counts. Handlers
 * added in OnWake use these data: tutorials that aren't weak block saving, a load stops what is
 * playing, and old farms get their early lessons marked as played.
 */
#include "quests/steps/Tutorials.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "quests/steps/Tutorial.h"

FIELDS(Tutorials)

static std::vector<Ref<Tutorial>> NewestFirst() {
    // A copy, as a tutorial that stops erases itself from the list while the caller walks it.
    return {Tutorials::ActiveTutorials().rbegin(), Tutorials::ActiveTutorials().rend()};
}

void Tutorials::OnWake() {
    Player::OnBeforeLoad.AddOnce<&CancelingPlaying>();
    Player::CanSave.AddOnce<&PlayerOnCanSave>();
    Player::OnLoaded.AddOnce<&PassLessonsOfOldFarm>();
}

// Around a visit there are two players, each with such a section.
void Tutorials::OnFrame() {
    // The first section to come notes the frame; the second finds the same number and raises
    // nothing, so steps aren't updated twice.
    if (std::exchange(updatedFrame, Clock::Frame()) != Clock::Frame()) OnUpdate();
}

const std::vector<Ref<Tutorial>>& Tutorials::ActiveTutorials() {
    std::erase(activeTutorials, nullptr);
    return activeTutorials;
}

bool Tutorials::IsPlaying(const Tutorial* tutorial) {
    return tutorial && std::count(activeTutorials.begin(), activeTutorials.end(), tutorial) > 0;
}

int Tutorials::PlayCount(const Tutorial* tutorial) {
    if (!tutorial || !Current()) return 0;
    auto found = Current()->playCount.find(tutorial->SavegameKey);
    return found == Current()->playCount.end() ? 0 : found->second;
}

void Tutorials::PlayeCountSet(const Tutorial& tutorial, int count) {
    if (Current()) Current()->playCount[tutorial.SavegameKey] = count;
}

void Tutorials::PassLessonsBelow(int level) {
    // For level 3, unplayed lessons of levels 1 and 2 get a count of 1. Tutorials of level 0 are
    // no lessons and stay as they are.
    for (const Tutorial* lesson : Tutorial::Existing())
        if (lesson && lesson->level > 0 && lesson->level < level && PlayCount(lesson) == 0) PlayeCountSet(*lesson, 1);
}

// Whoever has left the first level without a lesson did so before there were any.
void Tutorials::PassLessonsOfOldFarm(Player& player, bool) {
    // PlayCount reads the current section, which would be the wrong one for another player.
    if (!Player::IsCurrent(&player)) return;
    const bool hasLearned = std::ranges::any_of(Tutorial::Existing(), [](const Tutorial* lesson) {
        return lesson && lesson->level > 0 && PlayCount(lesson) > 0;
    });
    if (!hasLearned) PassLessonsBelow(player.Level());
}

void Tutorials::Begin(Tutorial& tutorial) {
    activeTutorials.push_back(&tutorial);
    // Counted at the beginning, so a tutorial that is broken off counts as played too. The first
    // run gives 1.
    int count = PlayCount(&tutorial) + 1;
    PlayeCountSet(tutorial, count);
    OnBegin(tutorial, count);
}

void Tutorials::Stop(Tutorial& tutorial) {
    std::erase(activeTutorials, &tutorial);
    // Off while a load cancels the tutorials: they leave the list, but OnEnd isn't raised.
    if (executeEvents) OnEnd(tutorial, PlayCount(&tutorial));
}

std::string Tutorials::PlayerOnCanSave(bool& allowed) {
    std::string blockers;
    for (Tutorial* tutorial : NewestFirst())
        if (!tutorial->IsWeak())
            blockers += (blockers.empty() ? "TutorialsBlocked: " : ", ") + tutorial->GetObject().Name();
    // Never set to true, so a refusal by another subscriber stands.
    if (!blockers.empty()) allowed = false;
    return blockers;
}

void Tutorials::CancelingPlaying(Player& player, bool isFirstLoad) {
    if (isFirstLoad && Player::IsCurrent(&player)) return;
    executeEvents = false;
    for (Tutorial* tutorial : NewestFirst()) {
        // Stopping one tutorial may have destroyed another that is still in the copy.
        if (!tutorial) continue;
        // A step that fails as it ends must not leave its tutorial blocking every save; it isn't ended twice.
        auto stop = [&] { tutorial->Stop(); };
        if (!Guarded(tutorial, stop)) Guarded(tutorial, stop);
    }
    executeEvents = true;
}

JsonObject Tutorials::Serialize() {
    JsonObject json;
    // A count of zero needn't be written, since PlayCount gives 0 for a missing key.
    for (const auto& [key, count] : playCount)
        if (!key.empty() && count >= 1) json.Set(key, count);
    return json;
}

void Tutorials::Deserialize(const JsonObject& json) {
    // Cleared even when there is no data, or the counts from before the load would stay.
    playCount.clear();
    if (!json) return;
    // The bound of INT_MAX / 2 leaves room for the + 1 in Begin.
    for (const auto& [key, count] : json) playCount[std::string(key)] = count.Within(0, 0, INT_MAX / 2);
}
