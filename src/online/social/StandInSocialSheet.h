#pragma once

#include "ui/windows/StandInSheet.h"

namespace Engine {
class Text;
}
class LocalizedText;

// Where the stand-in network asks the player. A question that is still open when the next comes counts as cancelled.
class StandInSocialSheet : public StandInSheet {
    OBJECT(StandInSocialSheet, StandInSheet)
public:
    // Gets the empty text when he cancels.
    using Choice = Callback<const std::string&>;

    // The scene's; null without one.
    static StandInSocialSheet* Instance() { return instance; }
    void AskAccount(Choice onChosen);
    // What he sends, "share", "feed" or "invite", decides on the question and on the button that agrees.
    void AskToSend(std::string_view kind, std::string_view heading, std::string_view text, Choice onChosen);
    void Tell(std::string_view text);

    // As cancelled.
    void Close() override { Choose(""); }

    void OnWake() override { instance = this; }

private:
    void Open(std::string_view question, Choice onChosen);
    void Choose(std::string choice);
    void ChooseFirst() { Choose(accountIds.at(0)); }
    void ChooseSecond() { Choose(accountIds.at(1)); }
    void Send() { Choose("send"); }

    static inline Ref<StandInSocialSheet> instance;

    Ref<SceneObject> body, accounts, post, sendButton;
    Ref<Text> questionText, headingText, postText;
    Ref<LocalizedText> sendLabel;
    std::vector<std::string> accountIds;

    Choice chosen;
};
