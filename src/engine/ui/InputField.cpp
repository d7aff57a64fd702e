#include "engine/ui/InputField.h"

#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"

namespace Engine {

FIELDS(InputField, text, limit, label, placeholder, caret)

static constexpr double blinkSeconds = 1;
static Ref<InputField> focused;

static void ShowKeyboard(bool shown) {
    if (AppWindow* window = AppWindow::Current()) window->SetTextInput(shown);
}

static std::string_view WithoutLastCharacter(std::string_view text) {
    size_t last = 0;
    for (size_t position = 0; position < text.size(); NextCharacter(text, position)) last = position;
    return text.substr(0, last);
}

void InputField::SetText(std::string_view value) {
    Font& font = label ? label->GetFont() : Font::Default();
    std::string kept;
    int count = 0;
    for (size_t position = 0; position < value.size() && count < limit;) {
        char32_t character = NextCharacter(value, position);
        if (!font.HasCharacter(character)) continue;
        AppendCharacter(kept, character);
        ++count;
    }
    if (kept == text) return;
    text = kept;
    blinkStart = Clock::RealNow();
    Show();
    OnChanged(kept);
}

bool InputField::IsFocused() const { return focused == this; }

void InputField::Focus() {
    if (IsFocused() || !IsActiveAndEnabled()) return;
    if (focused) focused->Unfocus();
    focused = this;
    blinkStart = Clock::RealNow();
    EventSystem::OnPress.AddOnce<&InputField::OnAnyPress>(this);
    ShowKeyboard(true);
    Show();
}

void InputField::Unfocus() {
    if (!IsFocused()) return;
    focused = nullptr;
    EventSystem::OnPress.Remove<&InputField::OnAnyPress>(this);
    ShowKeyboard(false);
    if (caret) caret->SetActive(false);
}

void InputField::OnAnyPress(const PointerEvent& event) {
    if (!event.hit || !event.hit->IsChildOf(GetObject())) Unfocus();
}

void InputField::Type(std::string_view typed) {
    while (!typed.empty() && IsFocused()) {
        const size_t length = std::min(typed.find_first_of("\b\n"), typed.size());
        if (length > 0) SetText(text + std::string(typed.substr(0, length)));
        else if (typed[0] == '\b') SetText(WithoutLastCharacter(text));
        else Unfocus();
        typed.remove_prefix(std::max(length, size_t(1)));
    }
}

void InputField::Show() {
    if (placeholder) placeholder->SetActive(text.empty());
    if (!label) return;
    label->SetText(text);
    // Of a line that is too long the end stays in view.
    label->SetAlign({label->PreferredWidth() > label->GetFrame().Size().x ? 1 : 0, 0.5f});
}

void InputField::OnEnable() {
    Widget::OnEnable();
    if (label) {
        label->SetRichText(false);
        label->SetWrap(false);
        label->SetBestFit(false);
    }
    if (caret) caret->SetActive(false);
    Show();
}

void InputField::OnFrame() {
    Type(Input::TypedText());
    if (!IsFocused() || !caret || !label) return;
    caret->SetActive(std::fmod(Clock::RealNow() - blinkStart, blinkSeconds) < blinkSeconds / 2);
    caret->SetPosition(label->GetObject().ToWorld({label->EndPoint(), 0}));
}

void InputField::OnDisable() {
    Widget::OnDisable();
    Unfocus();
}

}
