#pragma once

namespace CoreServices {

// Chooses the language, and starts the game clock and Delay on an object that outlives every scene.
void Start();

}
