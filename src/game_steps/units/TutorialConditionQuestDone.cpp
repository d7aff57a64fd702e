/*
 * Completes as soon as one customer is waiting with an order that is ready. Check runs again
 * whenever the player's items change or a customer arrives, as either can make an order ready.
 */
#include "game_steps/units/TutorialConditionQuestDone.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionQuestDone, DropOthers)
CONSTANTS(TutorialConditionQuestDone, Name)

void TutorialConditionQuestDone::Begin() {
    if (!FindCustomers()) return;
    Listen<&Self::Check>(PlayerItems::Current()->ItemsUpdatedEvent);
    for (EntityNPC* npc : customers) Listen<&Self::Check>(npc->OnArrived);
    // An order may be ready already, and then no event need follow.
    Check();
}

void TutorialConditionQuestDone::Check() {
    auto isReady = [](const EntityBase* target) {
        auto* npc = dynamic_cast<const EntityNPC*>(target);
        return npc && npc->IsWaitingForQuest() && npc->Quest() && npc->Quest()->Ready();
    };
    if (std::ranges::none_of(customers, isReady)) return;
    if (DropOthers) {
        // Goes through the targets, not customers, so empty entries and entities that aren't
        // characters are dropped too.
        std::erase_if(Targets(), [&](const EntityBase* target) { return !isReady(target); });
        InputRestrictions::UpdateRestrictions(TargetsKey());
    }
    Complete();
}
