#include "online/social/StandInSocialSheet.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(StandInSocialSheet, body, accounts, post, sendButton, questionText, headingText, postText, accountIds)
METHODS(StandInSocialSheet, ChooseFirst, ChooseSecond, Send, Close)

void StandInSocialSheet::AskAccount(Choice onChosen) {
    Open(Language::Get("test_network_login"), std::move(onChosen));
    accounts->SetActive(true);
}

void StandInSocialSheet::AskToSend(std::string_view question, std::string_view heading, std::string_view text,
                                   Choice onChosen) {
    Open(question, std::move(onChosen));
    post->SetActive(true);
    sendButton->SetActive(true);
    headingText->GetObject().SetActive(!heading.empty());
    headingText->SetText(heading);
    postText->SetText(text);
}

void StandInSocialSheet::Tell(std::string_view text) { Open(text, nullptr); }

void StandInSocialSheet::Open(std::string_view question, Choice onChosen) {
    Close();
    chosen = std::move(onChosen);
    for (SceneObject* part : {accounts.Get(), post.Get(), sendButton.Get()}) part->SetActive(false);
    Cover(*body);
    questionText->SetText(question);
}

void StandInSocialSheet::Choose(std::string choice) {
    Uncover();
    std::exchange(chosen, nullptr)(choice);
}
