#pragma once

#include "quests/steps/TutorialStage.h"

// Makes the bubble anchors of the entity targets interface targets. What may be touched doesn't follow yet.
class TutorialActionSelectBubbleNode : public TutorialAction {
    OBJECT(TutorialActionSelectBubbleNode, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/SelectBubbleNode";

    bool AutoClearTargets = true;  // nothing else is left in either list
    std::string TargetBubble;      // the key of a group, which stands in for an anchor that holds it

protected:
    void Begin() override;
};
