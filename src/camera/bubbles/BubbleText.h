#pragma once

#include "camera/bubbles/Bubble.h"

namespace Engine {
class Text;
}

class BubbleText : public Bubble {
    OBJECT(BubbleText, Bubble)
public:
    void Set(std::string_view text);
    // 0.25 shows as "+25%".
    void Set(float bonus);

protected:
    Ref<Text> textMesh;
};
