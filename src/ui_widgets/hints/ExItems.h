#pragma once

class ItemData;

enum class ProducerType : int32_t { Everything = 119 };

// "Where do I get this?"
namespace ExItems {

// Points at where the player can take it now, else at where it is being made, else at where he can begin it. Only then
// it opens the shop at the first producer that can be bought. Else it points at a producer that is busy, or at a tap
// collectable that drops the item, or tells him that there is none.
void ShowProducerDefault(const ItemData* kind, ProducerType types = ProducerType::Everything);
// For a button in a window: all windows close now, and the producer is shown in the next frame.
void LeaveWindowsForProducer(const ItemData* kind);

}
