#pragma once

#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}

// A window that shows one text: what is known of the device and the build.
class UISystemInfo : public WindowBase {
    OBJECT(UISystemInfo, WindowBase)
public:
    static void Show(const std::string& text);

    void OnWake() override;

private:
    Ref<Button> closeButton;
    Ref<Text> infoText;
};
