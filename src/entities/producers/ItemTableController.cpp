/*
 * Hands the products of a job queue, and with growth pictures its running job, to a row of icons.
 * OnWake finds the icons and the queue, OnEnable subscribes and catches up, and OnDisable ends
 * both listening and movement. Queue events lead to UpdateIcons, which first lets icons keep what
 * they hold and then fills the free ones. UpdateTable also starts a routine that moves one filled
 * icon after another until no product waits.
 */
#include "entities/producers/ItemTableController.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "entities/producers/JobStages.h"
#include "state/entities/EntityBase.h"

FIELDS(ItemTableController, icons, isClickable, disableAutoScale, SplitDrop, UseGrowthAnimation, GrowthFrames,
       CustomProductionSprite, Animation)

namespace {

constexpr float ShortestRest = 1.5f, LongestRest = 3;

struct TableElement {
    EntityProduction* Item;
    double Count;  // that is on no icon yet
};

}

ComponentJobQueueData* ItemTableController::Data() const { return data; }

void ItemTableController::OnWake() {
    FindIcons();
    if (icons.empty()) {
        Log::Error("No icons listed. You probably do not have any ItemTable objects inside or forgot to apply the "
                   "prefab. (" +
                       GetObject().Name() + ")",
                   this);
        return Destroy();
    }
    auto* view = GetObject().GetComponentAbove<EntityView>();
    if (!view || !view->Entity()) return Destroy();
    data = view->Entity()->GetData<ComponentJobQueueData>();
    if (data) return;
    Log::Error("Item Table Error! Entity does not have ComponentJobQueueData", this);
    Destroy();
}

void ItemTableController::FindIcons() {
    std::erase(icons, nullptr);
    // Icons are searched for only if the authored list is empty once its null entries are gone.
    if (icons.empty())
        for (TableItem* icon : GetObject().GetComponentsBelow<TableItem>(true)) icons.push_back(icon);
    for (TableItem* icon : icons) icon->SetOwner(this);
    // The two setters pass the authored flags on to the icons, which don't read them from here.
    SetDisableAutoScale(disableAutoScale);
    SetClickable(isClickable);
}

void ItemTableController::SetClickable(bool value) {
    isClickable = value;
    for (TableItem* icon : icons) icon->SetClickable(value);
}

void ItemTableController::SetDisableAutoScale(bool value) {
    disableAutoScale = value;
    for (TableItem* icon : icons) icon->SetAutoScale(!value);
}

void ItemTableController::Destroy() {
    for (TableItem* icon : icons) icon->Reset();
    Engine::Destroy(this);
}

// The queue may have changed in any way while nobody listened.
void ItemTableController::OnEnable() {
    if (!data) return;
    heard.To<&Self::UpdateTable>(data->OnDropUpdate);
    if (UseGrowthAnimation) {
        heard.To<&Self::BeginGrowth>(data->OnProduceBegin);
        heard.To<&Self::UpdateGrowth>(data->OnProduceUpdate);
        heard.To<&Self::EndGrowth>(data->OnProduceFinish);
        // A job already under way gets its icon here, as its begin event may have gone by unheard.
        if (data->GotJob()) BeginGrowth();
    }
    UpdateTable();
}

void ItemTableController::OnDisable() {
    heard.Stop();
    AnimStop();
}

// What the icons show

void ItemTableController::UpdateTable() {
    EntityDrops products = data->GetDrop();
    UpdateIcons({products.begin(), products.end()}, CustomProductionSprite);
    AnimStart();
}

void ItemTableController::BeginGrowth() {
    // Only the job is passed, yet icons with products keep them: UpdateIcons leaves an unlisted
    // production in place while its count is above 0.
    if (EntityJob* job = data->GetCurrentJob()) UpdateIcons({job}, nullptr);
    UpdateGrowth();
}

void ItemTableController::UpdateGrowth() {
    EntityJob* job = data->GetCurrentJob();
    if (!job || GrowthFrames.empty()) return;
    Sprite* frame = GrowthFrames[size_t(JobStages::Frame(*job, int(GrowthFrames.size())))];
    for (TableItem* icon : icons)
        if (icon->Drop() == job) icon->Set(frame);
}

void ItemTableController::EndGrowth(ComponentJobQueueData&, EntityJob& job) {
    // Compares by identity, so only icons of this very job are freed, and those of waiting
    // products stay.
    for (TableItem* icon : icons)
        if (icon->Drop() == &job) icon->Reset();
}

void ItemTableController::UpdateIcons(const std::vector<EntityProduction*>& productions, Sprite* customSprite) {
    std::vector<TableElement> elements;
    for (EntityProduction* production : productions) elements.push_back({production, production->Count});
    // A share is what one icon stands for. Split, a count of 3 goes 3, 2, 1, 0 and fills three
    // icons; unsplit, the first icon takes all of it.
    auto takeShare = [&](TableElement& element) { element.Count -= SplitDrop ? 1 : element.Item->Count; };

    for (TableItem* icon : icons) {
        // An icon may hold something outside the list, such as the running job during a product
        // update. It is judged by its own count, in a copy made afresh for each icon.
        TableElement unlisted{icon->Drop(), icon->Drop() ? icon->Drop()->Count : 0};
        auto listed = std::ranges::find(elements, icon->Drop(), &TableElement::Item);
        TableElement& element = listed != elements.end() ? *listed : unlisted;
        // If a split product falls from 3 pieces to 2, its first two icons use up the count, and
        // the third finds 0 and is emptied.
        if (element.Count > 0) takeShare(element);
        else icon->Reset();
    }

    // This pass must come second: only now is it known which icons are free and how much of each
    // product is still unshown.
    for (TableItem* icon : icons) {
        if (icon->Drop()) continue;
        // It would else get back the scale of its former picture.
        if (motion.Moves(icon->GetObject())) motion.End();
        auto next = std::ranges::find_if(elements, [](const TableElement& element) { return element.Count > 0; });
        if (next == elements.end()) continue;
        icon->Set(next->Item, customSprite ? customSprite : Item(*next->Item).Icon());
        takeShare(*next);
    }
}

// The icons take turns to move while products wait

void ItemTableController::AnimStart() {
    // Runs on each table update, so a routine already under way is left to go on with its turns.
    if (Animation == AnimationType::None || animRoutine || !data->GotDrop()) return;
    dropIndex = 0;
    StartRoutine(animRoutine, Animate());
}

void ItemTableController::AnimStop() {
    // The routine stops first, then the icon it was moving gets its resting place and scale back.
    animRoutine.Stop();
    motion.End();
}

Routine ItemTableController::Animate() {
    while (data && data->GotDrop()) {
        co_await Seconds(Random::Range(ShortestRest, LongestRest));
        // Products may have been collected during the rest, so the queue is asked again before an
        // icon is chosen. If none is filled the routine ends, and a later table update can start
        // it anew.
        TableItem* icon = data && data->GotDrop() ? NextFilledIcon() : nullptr;
        if (!icon) break;
        motion.Begin(Animation, icon->GetObject());
        while (motion.Step(Clock::Delta())) co_await NextFrame();
    }
}

TableItem* ItemTableController::NextFilledIcon() {
    // The search starts behind the icon that moved last and reaches that one at the very end, so a
    // lone filled icon moves again. With three icons and dropIndex 2, the order is 0, 1, 2.
    for (size_t tried = 0; tried < icons.size(); ++tried) {
        dropIndex = (dropIndex + 1) % icons.size();
        if (icons[dropIndex]->Drop()) return icons[dropIndex];
    }
    return nullptr;
}
