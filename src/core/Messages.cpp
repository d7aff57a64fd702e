/*
 * Turns calls for floating messages and dialogs into events and keeps nothing itself. The dialog
 * functions without icons forward to those with them, which pack their arguments into a
 * DialogRequest; the immediate and the queued kind differ only in its queued flag.
 */
#include "core/Messages.h"

#include "core/language/Language.h"

namespace Messages {

void Show(const std::string& text, float seconds) { OnMessageShowRequested(text, seconds); }
void ShowKey(std::string_view key, float seconds) { Show(Language::Get(key), seconds); }
void Hide() { OnMessageHideRequested(); }

void ShowDialog(std::string title, Callback<int> result, std::string message, std::vector<DialogButton> buttons) {
    // Five arguments fit only the overload with icons, so {} becomes an empty LabeledIcons and the
    // call can't come back here.
    ShowDialog(std::move(title), std::move(result), std::move(message), {}, std::move(buttons));
}

void ShowDialog(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                std::vector<DialogButton> buttons) {
    OnDialogRequested(
        {std::move(title), std::move(result), std::move(message), std::move(icons), false, std::move(buttons)});
}

void ShowDialogQueued(std::string title, Callback<int> result, std::string message, std::vector<DialogButton> buttons) {
    ShowDialogQueued(std::move(title), std::move(result), std::move(message), {}, std::move(buttons));
}

void ShowDialogQueued(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                      std::vector<DialogButton> buttons) {
    OnDialogRequested(
        {std::move(title), std::move(result), std::move(message), std::move(icons), true, std::move(buttons)});
}

}
