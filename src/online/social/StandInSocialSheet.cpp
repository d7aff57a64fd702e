#include "online/social/StandInSocialSheet.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"
#include "engine/ui/Text.h"

FIELDS(StandInSocialSheet, body, accounts, post, sendButton, questionText, headingText, postText, accountIds)
METHODS(StandInSocialSheet, ChooseFirst, ChooseSecond, Send, Cancel)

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
    Cancel();
    chosen = std::move(onChosen);
    for (SceneObject* part : {accounts.Get(), post.Get(), sendButton.Get()}) part->SetActive(false);
    body->SetActive(true);
    questionText->SetText(question);
    FrameLoop::OnInput.AddOnce<&StandInSocialSheet::CancelAtBackKey>(this);
}

void StandInSocialSheet::Choose(std::string choice) {
    body->SetActive(false);
    FrameLoop::OnInput.Remove<&StandInSocialSheet::CancelAtBackKey>(this);
    std::exchange(chosen, nullptr)(choice);
}

void StandInSocialSheet::CancelAtBackKey() {
    if (Input::TakeBack()) Cancel();
}
