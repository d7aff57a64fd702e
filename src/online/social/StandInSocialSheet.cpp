/*
 * Shows one question at a time and hands the choice to the callback that came with it. Whatever is
 * asked or told goes through Open, which hides the optional parts; the asking methods then show
 * those they need. The buttons and Close all end in Choose.
 */
#include "online/social/StandInSocialSheet.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui/text/LocalizedText.h"

FIELDS(StandInSocialSheet, body, accounts, post, sendButton, sendLabel, questionText, headingText, postText, accountIds)
METHODS(StandInSocialSheet, ChooseFirst, ChooseSecond, Send, Close)

void StandInSocialSheet::AskAccount(Choice onChosen) {
    Open(Language::Get("test_network_login"), std::move(onChosen));
    accounts->SetActive(true);
}

void StandInSocialSheet::AskToSend(std::string_view kind, std::string_view heading, std::string_view text,
                                   Choice onChosen) {
    // For "feed" the question is "test_network_feed" and the button's key
    // "test_network_feed_send".
    Open(Language::Get(Format("test_network_{0}", kind)), std::move(onChosen));
    post->SetActive(true);
    sendButton->SetActive(true);
    sendLabel->SetKey(Format("test_network_{0}_send", kind));
    headingText->GetObject().SetActive(!heading.empty());
    headingText->SetText(heading);
    postText->SetText(text);
}

void StandInSocialSheet::Tell(std::string_view text) { Open(text, nullptr); }

void StandInSocialSheet::Open(std::string_view question, Choice onChosen) {
    // This has to come before the new callback is stored, or that one would get the cancellation
    // meant for the old question.
    Close();
    chosen = std::move(onChosen);
    for (SceneObject* part : {accounts.Get(), post.Get(), sendButton.Get()}) part->SetActive(false);
    Cover(*body);
    questionText->SetText(question);
}

void StandInSocialSheet::Choose(std::string choice) {
    Uncover();
    // The callback is taken out before it runs, so it can open the next question itself without
    // losing that one's callback.
    std::exchange(chosen, nullptr)(choice);
}
