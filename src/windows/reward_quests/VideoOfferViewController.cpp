/*
 * Shows how many of a tag's videos are used and gives two ways on. A tap on the box goes to the
 * quest controller, while OnPressed promises the reward in a dialog whose confirmation opens
 * another window. Quest news, a change of language and a video becoming ready all lead to
 * OnUpdateData, which reads the counts and the status afresh.
 */
#include "windows/reward_quests/VideoOfferViewController.h"

#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "engine/object/Fields.h"
#include "services/ads/AdsVostek.h"
#include "services/promotion/UISuperFriendly.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "windows/reward_quests/VideoOfferQuestController.h"

FIELDS(VideoOfferViewController, questBox, reward, ActionID, titleText, descriptionText, dialogTitleTag, dialogTextTag)
METHODS(VideoOfferViewController, OnPressed)

void VideoOfferViewController::OnWake() {
    VideoOfferQuestController::OnUpdateData.AddOnce<&VideoOfferViewController::OnUpdateData>(this);
    questBox->SetReward(reward);
    questBox->QuestButtonTap.AddOnce<&VideoOfferViewController::OnTap>(this);
    LanguageReciever::OnLanguageChanged.AddOnce<&VideoOfferViewController::OnUpdateData>(this);
    // Asking for a video may only have begun to load it.
    AdsVostek::OnVideoReady.AddOnce<&VideoOfferViewController::OnUpdateData>(this);
}

void VideoOfferViewController::OnUpdateData() {
    const int size = AdsVostek::GetPoolSize(ActionID), left = AdsVostek::GetLeftCount(ActionID);
    questBox->SetMode(VideoOfferQuestController::Status(ActionID));
    // With a pool of 5 and 2 left the title gets "3/5", the used ones of all. The description is
    // given the whole pool, 5.
    questBox->SetTitle(Language::Get(titleText, Format("{0}/{1}", size - left, size)));
    questBox->SetDescription(Language::Get(descriptionText, size));
}

void VideoOfferViewController::OnTap() {
    // The windows are closed before the controller is asked for the video.
    GUIManager::CloseAllWindows(true);
    VideoOfferQuestController::QuestButtonPressed(ActionID, reward);
}

void VideoOfferViewController::OnPressed() {
    GUIController::ShowDialog(dialogTitleTag.Text(),
                              {GUIController::AddItemsList(dialogTextTag.Text(), {reward}),
                               GUIController::AddButtonConfirm({this, [this] { Run(); }}, true)});
    OnUpdateData();
}

void VideoOfferViewController::Run() {
    // Where there is no such window, the confirmation leads nowhere further.
    if (auto* window = GUIManager::GetWindow<UISuperFriendly>()) window->OpenFromButton();
}
