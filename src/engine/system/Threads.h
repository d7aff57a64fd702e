#pragma once

namespace Engine {

// Objects, events and the whole game belong to the thread that began the program. What others may call asks here.
bool IsMainThread();

}
