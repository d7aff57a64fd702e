#pragma once

class ItemData;

enum class ProducerType : int32_t { Everything = 119 };

// "Where do I get this?"
namespace ExItems {

// Opens the shop at the first producer of the item that can be bought, else points at one that he has. Without either
// the same for the home that an animal lacks; else points at a tap collectable that drops it, or says that he has none.
void ShowProducerDefault(const ItemData* kind, ProducerType types = ProducerType::Everything);
// For a button in a window: all windows close now, and the producer is shown in the next frame. A visitor, who sees
// nothing of his own, is told to look at home.
void LeaveWindowsForProducer(const ItemData* kind);

}
