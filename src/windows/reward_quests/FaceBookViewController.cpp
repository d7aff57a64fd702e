/*
 * Fills a quest box from the state of the social quest, and passes the box's taps on to the
 * controller together with the reward. Quest news and a change of language lead to the same full
 * redraw, which keeps no state of its own.
 */
#include "windows/reward_quests/FaceBookViewController.h"

#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "engine/object/Fields.h"
#include "online/social/SocialManager.h"
#include "windows/reward_quests/FaceBookQuestController.h"

FIELDS(FaceBookViewController, questBox, needFriends, reward, titleText, descriptionText)

void FaceBookViewController::OnWake() {
    FaceBookQuestController::onUpdateData.AddOnce<&FaceBookViewController::OnUpdateData>(this);
    questBox->QuestButtonTap.AddOnce<&FaceBookViewController::OnTap>(this);
    questBox->SetReward(reward);
    LanguageReciever::OnLanguageChanged.AddOnce<&FaceBookViewController::OnUpdateData>(this);
}

void FaceBookViewController::OnUpdateData() {
    questBox->GetObject().SetActive(SocialManager::IsServiceOn());
    const int stage = FaceBookQuestController::QuestStage(), steps = int(descriptionText.size());
    questBox->SetMode(FaceBookQuestController::Status());
    questBox->SetTitle(Format("{0} {1}/{2}", Language::Get(titleText), stage, steps));
    // The finished quest has stage 3, one past the last of three texts, so min(3, 2) keeps the
    // third. With no texts the description is left alone.
    if (steps > 0)
        questBox->SetDescription(Language::Get(descriptionText[size_t(std::min(stage, steps - 1))], needFriends));
}

void FaceBookViewController::OnTap() { FaceBookQuestController::FBButtonPressed(reward); }
