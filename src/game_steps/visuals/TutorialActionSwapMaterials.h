#pragma once

#include "quests/steps/TutorialStage.h"

namespace Engine {
class Material;
}

// Gives every picture of the targets that material, for good.
class TutorialActionSwapMaterials : public TutorialAction {
    OBJECT(TutorialActionSwapMaterials, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/Swap Material";

    Ref<Engine::Material> Material;

protected:
    void Begin() override;
};
