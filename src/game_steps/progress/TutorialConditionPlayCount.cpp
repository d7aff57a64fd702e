/*
 * Finds a tutorial by reference or by its save key and tests its play count against the chosen
 * rule, at the start and then whenever that tutorial ends.
 */
#include "game_steps/progress/TutorialConditionPlayCount.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/steps/Tutorials.h"

FIELDS(TutorialConditionPlayCount, Target, SavegameKey, Type, Count)
CONSTANTS(TutorialConditionPlayCount, Name)

Tutorial* TutorialConditionPlayCount::FindTarget() const {
    // A set Target wins over the key.
    if (Target || SavegameKey.empty()) return Target;
    for (Tutorial* tutorial : Tutorial::Existing())
        if (tutorial && tutorial->SavegameKey == SavegameKey) return tutorial;
    return nullptr;
}

void TutorialConditionPlayCount::Begin() {
    const Tutorial* target = FindTarget();
    if (!target && !SavegameKey.empty()) Log::Error(Format("There is no tutorial \"{0}\"", SavegameKey), this);
    // A tutorial that is still playing is left to its end event, even if its count fits already.
    if (!Tutorials::IsPlaying(target) && Holds(Tutorials::PlayCount(target))) Complete();
    else Listen<&Self::OnTutorialEnd>(Tutorials::OnEnd);
}

void TutorialConditionPlayCount::OnTutorialEnd(Tutorial& tutorial, int playCount) {
    // Looked up anew each time, so a target that appears after Begin is found too.
    if (&tutorial == FindTarget() && Holds(playCount)) Complete();
}

bool TutorialConditionPlayCount::Holds(int playCount) const {
    // Count matters to the last three: with Count 2, a play count of 2 fits ExactValue, but
    // neither MoreThan nor LessThan.
    switch (Type) {
    case ConditionType::NotPlayed: return playCount == 0;
    case ConditionType::Played: return playCount > 0;
    case ConditionType::ExactValue: return playCount == Count;
    case ConditionType::MoreThan: return playCount > Count;
    case ConditionType::LessThan: return playCount < Count;
    }
    return false;
}
