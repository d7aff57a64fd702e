#pragma once

// Lessons take the touches away from whatever a test is about, so none plays unless this is set before the engine
// starts.
namespace TestLessons {
inline bool arePlayed = false;
}
