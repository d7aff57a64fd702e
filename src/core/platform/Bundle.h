#pragma once

#include "core/platform/PlatformType.h"
#include "engine/object/Type.h"

class Bundle;

// The base of what a service needs to know about one store's build.
class BundleData : public Object {
    OBJECT(BundleData, Object)
public:
    Bundle* Owner() const { return owner; }

private:
    friend class Bundle;
    Bundle* owner = nullptr;
};

// One store's build of the game; see BundleManager.
class Bundle : public Object {
    OBJECT(Bundle, Object)
public:
    std::string BundleName;  // the application's identifier
    PlatformType Platform = PlatformType::ANDROID;

    // The first part of that class, or null.
    template <class T> T* GetData() const {
        for (const Owned<BundleData>& part : Data)
            if (T* found = dynamic_cast<T*>(part.Get())) return found;
        return nullptr;
    }

    void OnLoaded() override;

private:
    std::vector<Owned<BundleData>> Data;
};
