#pragma once

namespace NewFarm {

// The next new profile of the local player begins there, as StartingLevel.h tells; a saved one stays as it is. Throws
// at a level that the game lacks.
void BeginAt(int level);

}
