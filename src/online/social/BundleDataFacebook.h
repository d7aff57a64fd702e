#pragma once

#include "core/platform/Bundle.h"

// How one store's build is known to the social network.
class BundleDataFacebook : public BundleData {
    OBJECT(BundleDataFacebook, BundleData)
public:
    // Its name is the first permission that a login asks for.
    enum class ProfileDataType { public_profile, gaming_profile, gaming_user_picture };

    std::string DeepLink, FacebookAppID;  // nothing reads the first
    ProfileDataType connectionType = ProfileDataType::public_profile;
};
ENUM(BundleDataFacebook::ProfileDataType, public_profile, gaming_profile, gaming_user_picture)
