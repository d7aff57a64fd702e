/*
 * Chooses a tent template for a footprint, puts a copy of it into the container and plays its
 * opening once. OnEnable reads the behaviour and the ITent from the entity, and Resize uses the
 * former to look for a special tent. Both ways of opening go through BeginOpening, whose flag is
 * never reset here; AnimateOpen then has the whole view destroyed after a delay, while
 * AnimateOpenReward only calls back.
 */
#include "entities/construction/TentViewController.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/TentPrefabController.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"

FIELDS(TentViewController::SpecialTent, key, tentPrefab)
FIELDS(TentViewController, tentPrefabs, specTentPrefabs, container, bubbleNode, heightPerCell)

static constexpr float RewardSeconds = 1.7f;

TentPrefabController* TentViewController::SpecialTent::TentPrefab() const { return tentPrefab; }

void TentViewController::OnEnable() {
    auto* view = GetComponent<EntityView>();
    EntityBase* entity = view ? view->Entity() : nullptr;
    if (!entity) return;
    tentType = entity->GetEntityData().GetBehaviour();
    owner = dynamic_cast<ITent*>(entity);
    if (owner) owner->OnFinalClick.AddOnce<&TentViewController::AnimateOpen>(this);
}

void TentViewController::OnDisable() {
    if (owner) owner->OnFinalClick.Remove<&TentViewController::AnimateOpen>(this);
}

void TentViewController::SetIsComplete(bool value) {
    if (currentPrefabClone) currentPrefabClone->IsComplete(value);
    isComplete = value;
}

void TentViewController::SetSize(Vector3 value) {
    size = TentShape::Normalized(value);
    Resize();
}

void TentViewController::Resize() {
    if (!container) return;
    TentPrefabController* prefab = ChoosePrefab();
    if (!prefab) return Log::Error("There is no tent template to choose from", this);
    // Taken down only once a template is found, so that a failed choice leaves the standing tent
    // in place.
    TentShape::TakeDownAllIn(*container);
    currentPrefabClone = &Instantiate(*prefab, container.Get());
    currentPrefabClone->Init(*this, size);
    // A footprint of 3 by 2 has the mean side 2.5, which at 0.7 per cell puts the node 1.75 high.
    if (bubbleNode) bubbleNode->SetLocalPosition(AxisUp * (heightPerCell * TentShape::MeanSide(size)));
}

TentPrefabController* TentViewController::ChoosePrefab() const {
    for (const SpecialTent& special : specTentPrefabs)
        if (special.Key() == tentType && special.TentPrefab()) return special.TentPrefab();

    TentPrefabController* choice = nullptr;
    for (TentPrefabController* prefab : tentPrefabs) {
        if (!prefab) continue;
        // The last template that the footprint covers on both sides wins. With templates of 1, 2
        // and 4 cells square, 3 by 3 stops at the third and returns the second; 5 by 5 runs
        // through the loop and gets the third.
        if (size.x < prefab->Size().x || size.z < prefab->Size().z) return choice ? choice : prefab;
        choice = prefab;
    }
    return choice;
}

void TentViewController::AnimateOpen() {
    if (BeginOpening()) Build();
}

void TentViewController::AnimateOpenReward(Callback<> onOpen) {
    if (BeginOpening() && onOpen) Delay::CallIn(std::move(onOpen), RewardSeconds);
}

bool TentViewController::BeginOpening() {
    // The flag is set even when no tent stands, so a later call is refused all the same.
    if (std::exchange(buildComplete, true)) return false;
    if (currentPrefabClone) currentPrefabClone->IsFinished();
    return true;
}

void TentViewController::Build() {
    Delay::CallIn({this, [this] { Destroy(&GetObject()); }}, TentShape::OpeningSeconds);
}

void TentViewController::OnTentOpened() {
    if (owner) owner->Build();
}
