#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/Widget.h"

namespace Engine {

class Text;

// One line that the player types. A tap calls up the device's keyboard; confirming, a press elsewhere or hiding the
// field sends it away.
class InputField : public Widget, public IClickHandler {
    OBJECT(InputField, Widget)
public:
    const std::string& GetText() const { return text; }
    // Characters that the label's font can't show, and those beyond the limit, are left out.
    void SetText(std::string_view value);
    // Also when code sets it.
    Event<const std::string&> OnChanged;

    bool IsFocused() const;
    void Focus();
    void Unfocus();

    void OnPointerClick(PointerEvent&) override { Focus(); }
    bool TakesTouches() const override { return true; }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Type(std::string_view typed);
    void OnAnyPress(const PointerEvent& event);
    void Show();

    std::string text;
    int limit = 200;  // characters
    Ref<Text> label;
    Ref<SceneObject> placeholder, caret;

    double blinkStart = 0;
};

}
