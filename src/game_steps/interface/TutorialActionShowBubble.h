#pragma once

#include "quests/steps/TutorialStage.h"

class Bubble;
namespace Engine {
class Sprite;
}

// Puts a bubble over the targets, first the entities. With neither a picture nor a template it takes that one away.
class TutorialActionShowBubble : public TutorialAction {
    OBJECT(TutorialActionShowBubble, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/Bubble";
    static constexpr std::string_view GroupKey = "_icon";

    bool FirstTargetOnly = true;
    float Time = 5;  // 0 for as long as nobody takes it away
    Ref<Sprite> Icon;
    Ref<Bubble> CustomBubble;

protected:
    void Begin() override;

private:
    void ApplyTo(SceneObject& object) const;
};
