#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}

// Where the stand-in network asks the player. Like a real network's it covers the game and is none of its windows.
// A question that is still open when the next comes counts as cancelled.
class StandInSocialSheet : public Component {
    OBJECT(StandInSocialSheet, Component)
public:
    // Gets the empty text when he cancels.
    using Choice = Callback<const std::string&>;

    // The scene's; null without one.
    static StandInSocialSheet* Instance() { return instance; }
    void AskAccount(Choice onChosen);
    void AskToSend(std::string_view question, std::string_view heading, std::string_view text, Choice onChosen);
    void Tell(std::string_view text);

    void OnWake() override { instance = this; }

private:
    void Open(std::string_view question, Choice onChosen);
    void Choose(std::string choice);
    void ChooseFirst() { Choose(accountIds.at(0)); }
    void ChooseSecond() { Choose(accountIds.at(1)); }
    void Send() { Choose("send"); }
    void Cancel() { Choose(""); }
    void CancelAtBackKey();

    static inline Ref<StandInSocialSheet> instance;

    Ref<SceneObject> body, accounts, post, sendButton;
    Ref<Text> questionText, headingText, postText;
    std::vector<std::string> accountIds;

    Choice chosen;
};
