/*
 * Shows the tree's window: tiles made from its decorations, a panel for its queue, and a video
 * offered for the current job. A tile that is let go hands its decoration to the tree, and then
 * the panel and tiles are refreshed from the tree's state. Listening and the close zoom last from
 * OnOpen to OnClose.
 */
#include "seasonal/tree/UIChristmasTree.h"

#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "presentation/switching/ModeSwitcher.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "services/ads/AdsVostek.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/recipes/TaskPanel.h"

FIELDS(UIChristmasTree, TaskPanel, videoButton, presendAdTag, modeSwitcher, fullPrompt)

EntityChristmasTree* UIChristmasTree::Tree() const { return dynamic_cast<EntityChristmasTree*>(Target()); }

void UIChristmasTree::SetTargets(EntityBase& entity) {
    if (dynamic_cast<EntityChristmasTree*>(&entity)) SetTarget(entity);
}

void UIChristmasTree::OnOpen() {
    heard.To<&Self::ShowVideo>(videoButton->OnClick);
    heard.To<&Self::ShowVideoOffer>(AdsVostek::OnVideoReady);
    heard.To<&Self::OnLevelTaken>(ComponentUpgradesData::OnUpgradeRecieved);
    if (GameCamera* camera = GameCamera::Instance()) {
        lastZoom = camera->ZoomTarget();
        camera->Zoom(ZoomingCamera::ZoomLevel::Close);
    }
    TaskPanel->Open();
    UIFeedBase::OnOpen();
}

void UIChristmasTree::OnClose() {
    heard.Stop();
    if (GameCamera* camera = GameCamera::Instance(); camera && lastZoom >= 0)
        camera->Zoom(std::exchange(lastZoom, -1.f));
    TaskPanel->Close();
    UIFeedBase::OnClose();
}

// The refresh

void UIChristmasTree::SetUIInfo(FeedUIResult& info) {
    recipes.clear();
    info.Receipes.emplace();
    for (const EntityChristmasTree::PresentJob& job : Tree()->Presents) {
        auto recipe = Make<ItemCraftData>(Item(job.PresentType, 1));
        recipe->Time = job.JobLength;
        // The decoration is product and ingredient alike, because hanging it uses one up.
        recipe->Components = {Item(job.PresentType, 1)};
        info.Receipes->push_back(recipe.Get());
        // `info` gets bare pointers, so the references are kept here beyond the loop.
        recipes.push_back(std::move(recipe));
        info.ItemSetActive(job.PresentType, PlayerItems::Active()->ItemCount(job.PresentType) > 0);
    }
    ShowPanel();
    ShowVideoOffer();
}

UIFeedBase::Intake UIChristmasTree::GetIntake() const {
    return Tree() && !Tree()->GotAvailiableSlot() ? Intake::Full : Intake::Open;
}

std::string UIChristmasTree::PromptFor(const DragItemPrefab& tile) const {
    return GetIntake() == Intake::Full ? fullPrompt.Text() : UIFeedBase::PromptFor(tile);
}

void UIChristmasTree::AfterInit() {
    UIFeedBase::AfterInit();
    OnQueueUpdate();
}

void UIChristmasTree::OnQueueUpdate() {
    if (!IsOpened() || !Tree()) return;
    // The callbacks may outlive this call, so they hold the tree by Ref, and no upgrade is offered
    // once it is gone.
    const Ref<EntityChristmasTree> tree = Tree();
    TaskPanel->Init(*TargetJob(), [tree] { return tree && tree->IsUpgradePossible(); },
                    {tree, [tree] { tree->Upgrade(); }});
    ShowVideoOffer();
}

void UIChristmasTree::OnLevelTaken(ComponentUpgradesData& upgrades, int) {
    // The event is shared by all upgrade components, so those of other entities are passed over.
    if (upgrades.Entity() == Target()) OnQueueUpdate();
}

// Wherever it is let go.
void UIChristmasTree::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    UIFeedBase::OnRecipeDragEnd(recipeId, isCanceled);
    if (!Tree()) return;
    // The tree itself turns down a full queue or an item that isn't one of its decorations.
    Tree()->UseDecoration(draggedItem);
    TaskPanel->Refresh();
    UpdateUI();
}

// The video

bool UIChristmasTree::IsVideoOffered() const {
    const ComponentJobQueueData* queue = TargetJob();
    // A job that costs nothing to speed up gets no video.
    return queue && queue->GotJob() && queue->SpeedUpPrice() > 0 && AdsVostek::RewardVideoReady(presendAdTag);
}

void UIChristmasTree::ShowVideoOffer() { modeSwitcher->SetMode(IsVideoOffered() ? "ad" : "default"); }

void UIChristmasTree::ShowVideo() {
    if (!TargetJob()) return;
    // The finisher is fetched before the video starts, because another job may be current when it
    // ends.
    auto onEnd = [this, finish = TargetJob()->FinishingOfCurrentJob()](bool watched) {
        if (watched) finish();
        else SoaringText::ShowTag("ads_skipped");
        TaskPanel->Refresh();
        if (IsOpened()) Close();
    };
    AdsVostek::ShowRewardVideo({this, onEnd}, presendAdTag);
}
