#pragma once

#include "core/data/DataAssetInstance.h"

// What a release says about itself. The game asks CurrentBundle.
class BuildSettings : public DataAssetInstance<BuildSettings> {
    OBJECT(BuildSettings, Object)
public:
    std::string Identifier, Name, Version = "0.0";
    int Revision = 0;
};
