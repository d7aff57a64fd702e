#pragma once

#include "engine/object/Event.h"

// After much was destroyed: lets go of what was only kept in case it is needed again. Memory itself stays with the
// game, since giving it back to the system costs more than a frame, and so does asking for it again.
namespace GCF {

// Comes first, for caches that can let go of something.
inline Event<> OnCollect;

// A call in the second of the last collection is dropped; one in the second after it is put off.
void Collect();
// A second from now.
void CollectLate();

}
