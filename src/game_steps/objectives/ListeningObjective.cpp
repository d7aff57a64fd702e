/*
 * Starts the subclass's listeners with the quest and stops them when the objective ends.
 */
#include "game_steps/objectives/ListeningObjective.h"

#include "engine/object/Fields.h"

FIELDS(ListeningObjective)

void ListeningObjective::OnQuestBegin() {
    Base::OnQuestBegin();
    StartListening();
}

void ListeningObjective::OnEnd() {
    Base::OnEnd();
    heard.Stop();
}
