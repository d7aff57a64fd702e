#pragma once

namespace WindowServices {

// Lets the queue wait for windows, and the camera close them and darken the screen when it shows something.
void Start();

}
