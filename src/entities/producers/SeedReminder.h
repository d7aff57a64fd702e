#pragma once

// Tells the player when an order has left him with hardly any seeds for his fields.
namespace SeedReminder {

void Install();

}
