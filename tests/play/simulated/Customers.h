/*
 * Declares the rounds that bring goods to customers. Callers see just three, since the helpers and
 * the base class are private.
 */
#pragma once

#include "play/simulated/Occupation.h"

class EntityBoard;
class EntityMultiDelivery;

namespace Simulated {

// All who want his goods.
class Customers : Occupation {
public:
    using Occupation::Occupation;

    void FillOrders();
    void FeedCreature();
    void SendTourists();

private:
    void ServePeople();
    void FillOrdersOf(EntityBoard& board);
    void FillBoxesOf(EntityMultiDelivery& yard);
};

}
