#pragma once

#include "core/data/DataAssetInstance.h"
#include "core/language/LanguageCode.h"

class LocalizationSettings : public DataAssetInstance<LocalizationSettings> {
    OBJECT(LocalizationSettings, Object)
public:
    // For a device whose own language the game doesn't speak.
    LanguageCode DefaultLanguage = LanguageCode::EN;
};
