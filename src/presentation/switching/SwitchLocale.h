/*
 * Fetches its text anew even when the same mode is set again, so a text that has changed shows.
 */
#pragma once

#include "core/language/StringLocale.h"
#include "presentation/switching/SwitchData.h"

namespace Engine {
class Text;
}

class SwitchLocale : public SwitchData {
    OBJECT(SwitchLocale, SwitchData)
public:
    Ref<Engine::Text> Text;
    StringLocale Tag;

    void Apply(const Component& switcher, bool isDefault) override;
    bool AlwaysUpdate() const override { return true; }
};
