/*
 * A bubble that shows a text; a bonus is first formatted as a percentage and then set the same
 * way.
 */
#pragma once

#include "camera/bubbles/Bubble.h"

namespace Engine {
class Text;
}

class BubbleText : public Bubble {
    OBJECT(BubbleText, Bubble)
public:
    void Set(std::string_view text);
    void Set(float bonus) { Set(BonusText(bonus)); }
    // 0.25 gives "+25%".
    static std::string BonusText(float bonus);

protected:
    Ref<Text> textMesh;
};
