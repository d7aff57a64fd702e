#pragma once

#include "presentation/switching/SwitchData.h"

// In a mode it shows its objects; in the default state it hides them.
class SwitchObjects : public SwitchData {
    OBJECT(SwitchObjects, SwitchData)
public:
    std::vector<Ref<SceneObject>> Objects;

    void Apply(const Component& switcher, bool isDefault) override;
    List GetDefaults(std::span<const SwitchData* const> allData) const override;
};
