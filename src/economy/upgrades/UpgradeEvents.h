#pragma once

// Reports each upgrade that is taken to the statistics.
namespace UpgradeEvents {

void Init();

}
