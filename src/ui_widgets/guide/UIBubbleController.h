#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Frame;
}

// On a window: where the guide's panel goes while that is shown. A slot is authored as a place on the screen,
// wherever its window stands or slides.
class UIBubbleController : public Component {
    OBJECT(UIBubbleController, Component)
public:
    struct RectTarget {
        RECORD(RectTarget)
        std::string id;
        Ref<Frame> target;
    };

    static inline Event<UIBubbleController&> ShowUIWithBubble;
    static inline Event<> CloseUIWithBubble, ChangeBubblePosition;

    // For all windows, from now on.
    static void SetPositionKey(std::string_view key);
    // The slot of that key, or else the first.
    Frame* GetBubbleTarget() const;

    void OnWake() override;
    void OnEnable() override { ShowUIWithBubble(*this); }
    void OnDisable() override { CloseUIWithBubble(); }

private:
    static inline std::string positionKey;

    std::vector<RectTarget> rects;
};
