#pragma once

#include "core/data/DataManager.h"

// The base of a settings asset that is reached as a singleton:
//     class ServerConfig : public DataAssetInstance<ServerConfig> { OBJECT(ServerConfig, Object) … };
template <class T> class DataAssetInstance : public Object {
public:
    // Null when the data has none.
    static T* Instance() {
        static Ref<T> instance;
        if (!instance) instance = DataManager::Get<T>();
        return instance;
    }
};
