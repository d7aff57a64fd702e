#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
struct Save;

// What a save tells of its farm.
class UIStatsInfo : public Component {
    OBJECT(UIStatsInfo, Component)
public:
    void Init(const Save& save);
    void Init(std::string_view levelStr, std::string_view gemStr, std::string_view coinStr);

private:
    Ref<Text> levelText, gemText, coinText;
};
