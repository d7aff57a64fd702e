/*
 * Joins the recipe window to a producer with a job queue. The recipes come from the target's
 * queue, a drop starts a job on the producer, and TaskPanel shows the result. GetIntake tells
 * whether a job can be taken at present, and PromptFor chooses its words by that.
 */
#include "windows/recipes/UIFactory.h"

#include "core/text/ShortNumbers.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityMovingProducer.h"
#include "entities/producers/EntityProducer.h"
#include "presentation/effects/AudioController.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeTile.h"
#include "windows/recipes/TaskPanel.h"

FIELDS(UIFactory, TaskPanel, attentionText, fullPrompt, sellPrompt, feedPrompt, roamPrompt)

void UIFactory::OnWake() {
    UIProduceInterface::OnWake();
    TaskPanel->GetObject().SetActive(false);
    ShowAttention(false);
}

// A producer with something ready is collected from instead, and false tells the caller that no
// window was opened.
bool UIFactory::Open(EntityBase* entity) {
    auto* producer = dynamic_cast<EntityProducer*>(entity);
    if (!producer || !producer->IsReady()) return UIProduceInterface::Open(entity);
    producer->TryCollect();
    return false;
}

void UIFactory::OnOpen() {
    TaskPanel->GetObject().SetActive(true);
    TaskPanel->Open();
    UIProduceInterface::OnOpen();
}

void UIFactory::OnClose() {
    TaskPanel->Close();
    ShowAttention(false);
    UIProduceInterface::OnClose();
}

void UIFactory::ShowPanelAndItems() {
    UIProduceInterface::ShowPanelAndItems();
    TaskPanel->GetObject().SetActive(true);
}

void UIFactory::HidePanelAndItems() {
    UIProduceInterface::HidePanelAndItems();
    // Switched off but not closed, so the panel goes on following its queue while it is hidden.
    TaskPanel->GetObject().SetActive(false);
}

void UIFactory::SetTargets(EntityBase& entity) {
    // An entity without a queue never becomes the target here, and SetUIInfo relies on that when
    // it dereferences TargetJob().
    if (entity.GetData<ComponentJobQueueData>()) SetTarget(entity);
}

void UIFactory::SetUIInfo(FeedUIResult& info) {
    info.SetRecipes(*TargetJob());
    // The wallet's count on a business's tile would read as what the job pays.
    info.ItemShowItemCount(Item::CoinID(), false);
}

UIFeedBase::Intake UIFactory::GetIntake() const {
    const EntityProducer* producer = Producer();
    if (!producer || !producer->IsWorking() || producer->IsIdle()) return Intake::Open;
    // A moving producer at work is Busy, any other Full; the prompts differ for the two.
    return dynamic_cast<const EntityMovingProducer*>(producer) ? Intake::Busy : Intake::Full;
}

std::string UIFactory::PromptFor(const DragItemPrefab& tile) const {
    const Intake intake = GetIntake();
    // Comes before the other cases, so a moving producer is never described by a full queue or by
    // what the recipe lacks.
    if (const auto* moving = dynamic_cast<const EntityMovingProducer*>(Target()))
        return intake == Intake::Busy ? roamPrompt.Get(moving->Charges()) : feedPrompt.Get(moving->ChargesMax());
    if (intake == Intake::Full) return fullPrompt.Text();
    if (tile.Recipe())
        if (std::string lack = LackFor(*tile.Recipe()); !lack.empty()) return lack;
    // IsSale() is true only with a recipe, which makes the dereference below valid.
    if (const auto* captions = tile.GetComponent<RecipeTile>(); captions && captions->IsSale())
        return sellPrompt.Get(ToStringShortened(tile.Recipe()->Item.Count()));
    return UIProduceInterface::PromptFor(tile);
}

void UIFactory::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    if (isCanceled) return;
    EntityProducer* producer = Producer();
    // Asked at the drop, as the producer's state may have changed during the drag.
    const bool takesJob = producer && producer->IsIdle() && !producer->DropIsFull();
    const ItemCraftData* recipe = takesJob ? TargetJob()->GetRecipe(recipeId) : nullptr;
    if (recipe && producer->StartJob(recipe)) AudioController::Play("pop");
    // Also when no job was started; a cancelled drag has returned before this.
    TaskPanel->Refresh();
    if (IsOpened()) ComeBack();
}

void UIFactory::OnQueueUpdate() {
    if (!TargetJob()) return;
    // Passes no functions, so places are sold at the queue's own prices.
    TaskPanel->Init(*TargetJob());
    ShowAttention(Producer() && Producer()->DropIsFull());
}

EntityProducer* UIFactory::Producer() const { return dynamic_cast<EntityProducer*>(Target()); }

void UIFactory::ShowAttention(bool visible) {
    if (attentionText) attentionText->SetEnabled(visible);
}
