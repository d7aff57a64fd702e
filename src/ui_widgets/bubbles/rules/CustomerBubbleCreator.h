#pragma once

#include "camera/bubbles/BubbleKey.h"
#include "quests/orders/QuestInfo.h"

class BubbleGroup;
class BubbleNode;
class EntityNPC;

// Shows over a character what it asks for whenever it reminds of that, and a smile when it has got it.
class CustomerBubbleCreator {
public:
    static constexpr const char* GroupKey = "mob_bubble";

    static void Init();
    // For a few seconds; in the state ATTACK, in which a script holds the character, for good.
    static void ShowBubble(EntityNPC& customer, const SharedOrder& order);
    static void OnSell(EntityNPC& customer, const SharedOrder& order, bool fulfilled);
    // With the first thing that is asked for; none when there is nothing to show.
    static BubbleGroup* MakeBubble(const SharedOrder& order, BubbleNode* anchor, const BubbleKey& key);
};
