#pragma once

// Reports accepted purchases, and what a player has come to spend, to the statistics.
class BillingEvents {
public:
    static void SubscribeEvents();
};
