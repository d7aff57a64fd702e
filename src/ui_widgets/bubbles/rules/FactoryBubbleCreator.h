#pragma once

class EntityProducer;

// Keeps one bubble over a producer for each kind of product that waits there. A tap on it collects that kind.
class FactoryBubbleCreator {
public:
    static void Init();
    // Changes only what differs, so that the other bubbles don't pop up anew.
    static void ValidateBubbles(EntityProducer& producer);
};
