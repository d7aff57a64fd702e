#pragma once

#include "core/platform/PlatformType.h"
#include "engine/object/Event.h"

// Facts of the running build.
namespace CurrentBundle {

const std::string& Identifier();
const std::string& Name();
// As "1.0"; GameVersion::Parse reads it.
const std::string& Version();
int Revision();

// Found once: that of the current bundle, else ANDROID, and then as the hook leaves it.
PlatformType Platform();
inline Event<PlatformType&> ModifyPlatform;
// The store's name as players know it.
std::string PlatformName();

// The device and the build for a problem report, a "Name: value" line each. Subscribers append theirs.
std::string FullInfo();
inline Event<std::string&> InfoCollector;

}
