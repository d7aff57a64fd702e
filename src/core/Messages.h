#pragma once

#include "core/ILabeledIcon.h"
#include "engine/object/Callback.h"
#include "engine/object/Event.h"

struct DialogButton {
    enum Look : uint8_t { Default, Blue, Red };
    std::string text;  // an empty one asks for the confirm button
    Look look;

    template <std::convertible_to<std::string> Text>
    DialogButton(Text&& text, Look look = Default) : text(std::forward<Text>(text)), look(look) {}
};

struct DialogRequest {
    std::string title;
    Callback<int> result;  // the index of the pressed button; -1 when the dialog was closed without one
    std::string message;
    LabeledIcons icons;
    bool queued = false;
    std::vector<DialogButton> buttons;
};

// Requests to the interface, with texts that are already localised. One that nobody answers is dropped.
namespace Messages {

inline Event<const std::string&, float> OnMessageShowRequested;
inline Event<> OnMessageHideRequested;
inline Event<const DialogRequest&> OnDialogRequested;

// The floating message.
constexpr float UsualSeconds = 2.5f;
void Show(const std::string& text, float seconds = UsualSeconds);
// The text of that key.
void ShowKey(std::string_view key, float seconds = UsualSeconds);
void Hide();

void ShowDialog(std::string title, Callback<int> result, std::string message, std::vector<DialogButton> buttons = {});
void ShowDialog(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                std::vector<DialogButton> buttons);
// These wait until the interface is free.
void ShowDialogQueued(std::string title, Callback<int> result, std::string message,
                      std::vector<DialogButton> buttons = {});
void ShowDialogQueued(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                      std::vector<DialogButton> buttons);

}
