#include "core/Messages.h"

namespace Messages {

using std::move;

void Show(const std::string& text, float seconds) { OnMessageShowRequested(text, seconds); }
void Hide() { OnMessageHideRequested(); }

void ShowDialog(std::string title, Callback<int> result, std::string message, std::vector<std::string> buttons) {
    ShowDialog(move(title), move(result), move(message), {}, move(buttons));
}

void ShowDialog(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                std::vector<std::string> buttons) {
    OnDialogRequested({move(title), move(result), move(message), move(icons), false, move(buttons)});
}

void ShowDialogQueued(std::string title, Callback<int> result, std::string message, std::vector<std::string> buttons) {
    ShowDialogQueued(move(title), move(result), move(message), {}, move(buttons));
}

void ShowDialogQueued(std::string title, Callback<int> result, std::string message, LabeledIcons icons,
                      std::vector<std::string> buttons) {
    OnDialogRequested({move(title), move(result), move(message), move(icons), true, move(buttons)});
}

}
