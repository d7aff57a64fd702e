#include "game_steps/units/TutorialConditionQuestDone.h"

#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionQuestDone)
CONSTANTS(TutorialConditionQuestDone, Name)

void TutorialConditionQuestDone::Begin() {
    if (!FindCustomers()) return;
    PlayerItems::Current()->ItemsUpdatedEvent.AddOnce<&Self::Check>(this);
    for (EntityNPC* npc : customers) npc->OnArrived.AddOnce<&Self::Check>(this);
    Check();
}

void TutorialConditionQuestDone::End() {
    if (PlayerItems* items = PlayerItems::Current()) items->ItemsUpdatedEvent.Remove<&Self::Check>(this);
    for (EntityNPC* npc : std::exchange(customers, {}))
        if (npc) npc->OnArrived.Remove<&Self::Check>(this);
}

void TutorialConditionQuestDone::Check() {
    auto isReady = [](const EntityNPC* npc) {
        return npc && npc->IsWaitingForQuest() && npc->Quest() && npc->Quest()->Ready();
    };
    if (std::ranges::any_of(customers, isReady)) Complete();
}
