#pragma once

class ItemData;

enum class ProducerType : int32_t { Everything = 119 };

// "Where do I get this?"
namespace ExItems {

// Opens the shop at the first producer of the item that can be bought; else points at one that the player has, or at a
// tap collectable that drops it; else tells him that there is none.
void ShowProducerDefault(const ItemData* kind, ProducerType types = ProducerType::Everything);
// For a button in a window: all windows close now, and the producer is shown in the next frame.
void LeaveWindowsForProducer(const ItemData* kind);

}
