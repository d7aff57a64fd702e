#pragma once

#include "engine/object/Routine.h"

class EntityProducer;

// The other way to mark producers, in place of FactoryBubbleCreator: bubbles that leave the tap to their building, and
// a sleepy one over a building with nothing to do. Today's game doesn't call its Init.
class HouseBubbleCreator {
public:
    static void Init();

    static void ShowBubble(EntityProducer& producer);
    static void OnIdle(EntityProducer& producer);
    static void OnStart(EntityProducer& producer);
    static void OnBonusEnd(EntityProducer& producer);
    // To the sleepy one, or to what a moving producer asks for.
    static void ChangeBubble(EntityProducer& producer);

private:
    static Routine Timeout(void (*action)(EntityProducer&), Ref<EntityProducer> producer);
};
