/*
 * Completes the condition when a collected entity has the id of one of the targets. Begin and End
 * hook and unhook an event shared by all collectables, hence the match by id.
 */
#include "entities/collectables/TutorialConditionEntityCollected.h"

#include "engine/object/Fields.h"
#include "entities/collectables/EntityCollectable.h"

FIELDS(TutorialConditionEntityCollected)
CONSTANTS(TutorialConditionEntityCollected, Name)

void TutorialConditionEntityCollected::Begin() {
    EntityCollectable::OnCollected.AddOnce<&TutorialConditionEntityCollected::Collected>(this);
}

void TutorialConditionEntityCollected::End() {
    EntityCollectable::OnCollected.Remove<&TutorialConditionEntityCollected::Collected>(this);
}

void TutorialConditionEntityCollected::Collected(EntityCollectable& collectable) {
    auto isIt = [&](const auto& target) { return target.Id() == collectable.Id(); };
    // A collect heard while the condition isn't playing is passed over, not remembered.
    if (IsPlaying() && std::ranges::any_of(Targets(), isIt)) Complete();
}
