#pragma once

#include "core/language/LanguageCode.h"
#include "engine/scene/Component.h"

// A component that is told of a new language while it is active. Who overrides its hooks calls them too.
class LanguageReciever : public Component {
    OBJECT(LanguageReciever, Component)
public:
    // After all receivers were told.
    static inline Event<LanguageCode> OnLanguageChanged;
    // For Language.
    static void TellAll(LanguageCode code);

    virtual void ChangedLanguage(LanguageCode) {}

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::vector<Ref<LanguageReciever>> active;
};
