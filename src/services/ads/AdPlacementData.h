#pragma once

#include "core/data/TypeSerialized.h"

// One source of ads, as the build's configuration orders it.
struct AdPlacementData {
    RECORD(AdPlacementData)

    std::string providerName;                    // for the designer
    TypeSerialized wrapperType;                  // the source's class
    std::string placementID;                     // the ad unit that it asks the service for
    std::vector<std::string> requestParameters;  // for the designer
    float expectedCPM = 1;                       // revenue of a thousand shows

    // The account with the service: a secret, empty when it isn't set.
    std::string companyID() const;
};
struct InterAdPlacementData : AdPlacementData {
    RECORD(InterAdPlacementData, AdPlacementData)
};
struct BannerAdPlacementData : AdPlacementData {
    RECORD(BannerAdPlacementData, AdPlacementData)
};
