/*
 * Runs the window in which a player cares for a pet. Open sends the tap to the reward, to the
 * progress window or to the needs, depending on the pet's timer. The chosen need, kept as an
 * index, decides what SetUIInfo offers: foods, which are fed when their drag ends, or a tool,
 * whose drag starts the Caress routine. Changes come back from the pet through OnPetChanged and go
 * on to the indicators as OnMetricStateChanged. When the timer starts, the window closes itself.
 */
#include "side_features/pet/UITamagochi.h"

#include "camera/GroundGeometry.h"
#include "core/collections/ExList.h"
#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/ui/Text.h"
#include "side_features/pet/EntityTamagochi.h"
#include "side_features/pet/MetricIndikatorViewController.h"
#include "side_features/pet/TamagochiViewController.h"
#include "state/entities/EntityData.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/map/Map.h"

FIELDS(UITamagochi, metricsPanel, metricsList, icons, swipeTool, TamagochiName, useCustomProgressTag,
       PresentGenerationTitle)

// Opening and closing

bool UITamagochi::Open(EntityBase* entity) {
    auto* pet = dynamic_cast<EntityTamagochi*>(entity);
    if (!pet) return false;
    // A ready reward comes first, since RewardIsGenerating is true for it as well. In both cases
    // the tap is used up and false says that the window did not open.
    if (pet->RewardIsReady()) return pet->RewardTake(), false;
    if (pet->RewardIsGenerating()) return ShowProgress(*pet), false;
    if (activeMetric < 0) activeMetric = 0;
    if (!UIFeedBase::Open(pet)) return false;
    if (IsOpened()) ShowMetrics();
    return IsOpened();
}

void UITamagochi::SetTargets(EntityBase& entity) {
    targetTamagochi = dynamic_cast<EntityTamagochi*>(&entity);
    SetTarget(entity);
}

void UITamagochi::ShowProgress(EntityTamagochi& pet) const {
    const std::string title =
        useCustomProgressTag ? PresentGenerationTitle.Text() : Language::Get(pet.GetEntityData().Name());
    GUIController::ShowProgress(&pet, pet.RewardReadyTime(), pet.RewardsTimeout(), title,
                                {&pet, [&pet] { pet.SpeedUp(); }});
}

void UITamagochi::ShowMetrics() {
    metricsPanel->SetActive(true);
    metricsList->Clear();
    // The list is filled in a later call, by which time the window may be closed or without a pet;
    // ListMetrics therefore checks both again.
    Delay::Call({this, [this] { ListMetrics(); }});
    heard.To<&Self::OnTimerStarted>(EntityTamagochi::OnRewardGenerationStart);
    heard.To<&Self::OnPetChanged>(EntityTamagochi::OnMetricsStateChanged);
}

void UITamagochi::ListMetrics() {
    if (!IsOpened() || !targetTamagochi) return;
    const auto& metrics = targetTamagochi->Metrics();
    for (int i = 0; i < std::ssize(metrics); ++i)
        metricsList->GetItem<MetricIndikatorViewController>(i)->Init(*metrics[size_t(i)], ExList::Get(icons, i));
    // Raised only after the loop, because an indicator hears OnActivate from its Init on. Earlier,
    // none of the new ones would be marked as chosen.
    if (MetricSettings* metric = SelectedMetric()) MetricIndikatorViewController::OnActivate(*metric);
}

void UITamagochi::OnClose() {
    heard.Stop();
    metricsPanel->SetActive(false);
    UIFeedBase::OnClose();
}

void UITamagochi::OnTimerStarted(EntityTamagochi& pet) {
    if (&pet == targetTamagochi) Close();
}

void UITamagochi::OnPetChanged(EntityTamagochi& pet, MetricSettings& metric) {
    if (&pet != targetTamagochi) return;
    OnMetricStateChanged(metric);
    // A full need makes all its foods inactive in SetUIInfo, so the sheet has to be built again.
    // The check waits for the delayed call, as the window may close before it, and a drag in
    // progress is left alone: its end updates the sheet.
    if (const MetricSettings* selected = SelectedMetric(); selected && selected->IsFull())
        Delay::Call({this, [this] {
                         if (IsOpened() && !IsDragging()) UpdateUI();
                     }});
}

// What it shows

MetricSettings* UITamagochi::SelectedMetric() const {
    if (!targetTamagochi || targetTamagochi->Metrics().empty()) return nullptr;
    const auto& metrics = targetTamagochi->Metrics();
    // The index outlives the pet it was chosen for. If 2 is left from a pet with three needs, a
    // pet with two gets 1, its last.
    return metrics[size_t(std::clamp(activeMetric, 0, int(metrics.size()) - 1))];
}

void UITamagochi::SelectMetric(const MetricSettings& metric) {
    if (!IsOpened() || !targetTamagochi) return;
    // A second finger must not exchange what the first one holds.
    if (IsDragging()) return MetricIndikatorViewController::OnActivate(*SelectedMetric());
    const auto& metrics = targetTamagochi->Metrics();
    const auto found = std::ranges::find(metrics, &metric, &Owned<MetricSettings>::Get);
    // Needs are compared by address, so one that belongs to another pet isn't found and the choice
    // stays as it was.
    if (found != metrics.end()) activeMetric = int(found - metrics.begin());
    UpdateUI();
}

void UITamagochi::UpdateUI() {
    if (targetTamagochi) TamagochiName->SetText(Language::Get(targetTamagochi->GetEntityData().Name()));
    UIFeedBase::UpdateUI();
}

void UITamagochi::SetUIInfo(FeedUIResult& info) {
    const MetricSettings* metric = SelectedMetric();
    if (!metric) return;
    if (metric->isSwipeType) {
        info.HarvestSprite = swipeTool;
        return;
    }
    info.HideHighLevelItems = false;
    for (const auto& food : metric->items) {
        info.AddPlainEntry(Item(food.ItemId(), 1));
        // Both limits count. Bread at 75 of 100 could take more, but with 25 of cheese the need
        // has its 100 and neither food can be dragged.
        info.ItemSetActive(food.ItemId(), !food.IsFull() && !metric->IsFull());
    }
}

// Care

void UITamagochi::OnRecipeDragStart(int) {
    const MetricSettings* metric = SelectedMetric();
    if (metric && metric->isSwipeType && IsActiveAndEnabled()) StartRoutine(Caress());
}

// Lives for one drag, a step per frame. It ends when the pointer is let go, when the window
// closes, or at once if the pet has no such view; the panel that it hid comes back in each of
// these cases.
Routine UITamagochi::Caress() {
    HidePanelAndItems();
    const Ref<TamagochiViewController> view = targetTamagochi->GetViewComponentInChildren<TamagochiViewController>();
    while (view && IsOpened()) {
        // Each place on the finger's way is tested in turn, so a single frame can bring several
        // strokes. The pointer is checked only afterwards, so the way of the last frame still
        // counts.
        for (Vector2 place : FingerWay())
            view->Swipe(Map::GetScreenPointObject(GroundGeometry::GetCamera()->ScreenToRay(place), 0));
        if (MetricSettings* metric = SelectedMetric()) OnMetricStateChanged(*metric);
        if (!Input::PointerHeld()) break;
        co_await NextFrame();
    }
    ShowPanelAndItems();
}

// Wherever it ends.
void UITamagochi::OnRecipeDragEnd(int recipeId, bool) {
    MetricSettings* metric = SelectedMetric();
    // SelectedMetric gives nothing without a pet, so a need that isn't null also means that
    // targetTamagochi is set.
    if (metric && !metric->isSwipeType && UITamagochiController::AddItem(*targetTamagochi, recipeId)) {
        OnMetricStateChanged(*metric);
        TellIfEnough(*metric, recipeId);
    }
    // Feeding may have started the timer, and OnTimerStarted then closes the window.
    if (IsOpened()) UpdateUI();
}

// The sheet speaks of the next food by then, and this one turns pale.
void UITamagochi::TellIfEnough(const MetricSettings& metric, int food) const {
    // Speaks up when one food has reached its own limit and the need has not, as with cheese at 25
    // of 25 while hunger stands at 25 of 100. Once the whole need is full, nothing is said.
    const ItemData* kind = targetTamagochi->ItemPresent(food) ? Item(food, 1).Data() : nullptr;
    if (kind && !metric.IsFull()) SoaringText::Show(SoaringText::Named(kind->Name(), Language::Get("pet_enough")));
}

namespace UITamagochiController {

void SelectActiveMetric(const MetricSettings& metric) {
    if (auto* window = GUIManager::GetWindow<UITamagochi>()) window->SelectMetric(metric);
}

bool AddItem(EntityTamagochi& pet, int itemId) {
    // True only if the pet ate at once from what the player has. After a purchase the answer is
    // still false, because the feeding belongs to the payment's callback; the window learns of it
    // through the pet's own event.
    if (pet.AddItem(itemId)) return true;
    // Nothing is sold that can't be fed.
    if (pet.ItemPresent(itemId)) return false;
    const auto feed = [&pet, itemId] {
        // The pet eats from the player's items, so the bought one has to be put there first.
        PlayerItems::Get(pet.GetPlayer())->AddItem(itemId, 1, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        pet.AddItem(itemId);
    };
    Payment::Pay(ItemList{Item(itemId, 1)}, {&pet, feed}, {}, pet.ViewGameObject());
    return false;
}

}
