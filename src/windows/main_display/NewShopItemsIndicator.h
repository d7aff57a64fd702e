#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}

// A badge with the number of shop entries that the player hasn't seen. Author it shown: it hides itself.
class NewShopItemsIndicator : public Component {
    OBJECT(NewShopItemsIndicator, Component)
public:
    void OnWake() override;

private:
    void Refresh();

    Ref<Text> count;
    std::string pattern = "{0}";
};
