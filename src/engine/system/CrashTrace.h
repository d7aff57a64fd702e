#pragma once

namespace Engine::CrashTrace {

// From now on a crash tells the functions that led to it, such as the one that used a member which data left unset.
void Begin();

}
