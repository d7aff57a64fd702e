#pragma once

class ItemData;

enum class ProducerType : int32_t { Everything = 119 };

// "Where do I get this?"
namespace ExItems {

// Points at where the player can take it now, else at where it is being made, else at where he can begin it. Else opens
// the shop at the first producer of the item that can be bought; else points at one that is full or not yet built, else
// at a tap collectable that drops it, or tells him that there is none.
void ShowProducerDefault(const ItemData* kind, ProducerType types = ProducerType::Everything);
// For a button in a window: all windows close now, and the producer is shown in the next frame. A visitor, who sees
// nothing of his own, is told to look at home.
void LeaveWindowsForProducer(const ItemData* kind);

}
