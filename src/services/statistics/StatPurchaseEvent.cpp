/*
 * Defines the purchase event names, each with its own name as text.
 */
#include "services/statistics/StatPurchaseEvent.h"

const StatPurchaseEvent StatPurchaseEvent::inapp_valid = Define("inapp_valid", "inapp_valid");
const StatPurchaseEvent StatPurchaseEvent::ad_reward = Define("ad_reward", "ad_reward");
