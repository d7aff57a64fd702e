#pragma once

#include "engine/object/Event.h"

// After much was destroyed: gives the memory that is no longer used back to the system.
namespace GCF {

// Comes first, for caches that can let go of something.
inline Event<> OnCollect;

// A call in the second of the last collection is dropped; one in the second after it is put off.
void Collect();
// A second from now.
void CollectLate();

}
