#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Button;
}
class ModeSwitcher;
class UIProfilesMenuPage;

// The tab of one page of the profiles window.
class UIProfilePageButton : public Component {
    OBJECT(UIProfilePageButton, Component)
public:
    enum class Looks : uint8_t { Closed, Open };

    void OnEnable() override;
    void OnDisable() override;

private:
    void OpenPage();

    Ref<Button> button;
    Ref<ModeSwitcher> mode;
    Ref<UIProfilesMenuPage> page;
};
