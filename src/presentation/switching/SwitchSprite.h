#pragma once

#include "presentation/switching/SwitchData.h"

namespace Engine {
class Sprite;
}

class SwitchSprite : public SwitchData {
    OBJECT(SwitchSprite, SwitchData)
public:
    Ref<Object> Image;  // a sprite renderer or an interface image, or the object that has one
    Ref<Engine::Sprite> Sprite;

    void Apply(const Component& switcher, bool isDefault) override;
    List GetDefaults(std::span<const SwitchData* const> allData) const override;
};
