#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
class ModeSwitcher;
class Player;

// The main display's way into the shop, with a badge that counts what the last level made new there. On a visited farm
// it leads home.
class ShopButton : public Component {
    OBJECT(ShopButton, Component)
public:
    enum class Looks : uint8_t { Home, Visit };

    // The newest.
    static ShopButton* Instance() { return instance; }
    void ShowButtonTap();
    void SetMode(Player& player);

    void OnWake() override;

private:
    void RefreshCount();

    static inline Ref<ShopButton> instance;

    Ref<ModeSwitcher> modeSwitcher;
    Ref<Text> newInShopCountText;  // its parent is the badge, which also follows the display's refreshes by itself
};
