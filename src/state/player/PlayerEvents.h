#pragma once

namespace PlayerEvents {

// Tells the statistics of the local player's logins and levels.
void Init();

}
