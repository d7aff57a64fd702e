#pragma once

#include "presentation/switching/SwitchData.h"

class SwitchColor : public SwitchData {
    OBJECT(SwitchColor, SwitchData)
public:
    Ref<Object> Graphic;  // a sprite renderer or an interface graphic, or the object that has one
    Engine::Color Color;

    void Apply(const Component& switcher, bool isDefault) override;
    List GetDefaults(std::span<const SwitchData* const> allData) const override;
};
