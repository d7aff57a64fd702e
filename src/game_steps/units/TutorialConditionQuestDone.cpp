#include "game_steps/units/TutorialConditionQuestDone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionQuestDone)
CONSTANTS(TutorialConditionQuestDone, Name)

void TutorialConditionQuestDone::Begin() {
    if (!FindCustomers()) return;
    Listen<&Self::Check>(PlayerItems::Current()->ItemsUpdatedEvent);
    for (EntityNPC* npc : customers) Listen<&Self::Check>(npc->OnArrived);
    Check();
}

void TutorialConditionQuestDone::Check() {
    auto isReady = [](const EntityNPC* npc) {
        return npc && npc->IsWaitingForQuest() && npc->Quest() && npc->Quest()->Ready();
    };
    if (std::ranges::any_of(customers, isReady)) Complete();
}
