/*
 * Gathers the children's groups, then gives each an order from its position every half second;
 * Collect can also replace the list between two passes when the children change.
 */
#include "presentation/sorting/SortingGroupSorter.h"

#include "engine/draw/SortingGroup.h"
#include "engine/object/Fields.h"

FIELDS(SortingGroupSorter)

static constexpr float Interval = 0.5f;

Routine SortingGroupSorter::Sort() {
    co_await NextFrame();
    co_await WaitForCamera();
    Collect();
    // Taken once per enabling, so orders are measured in the space the object had then, even if it
    // moves later.
    for (const Matrix toLocal = GetObject().WorldToLocal();;) {
        co_await Seconds(Interval);
        // A group destroyed since the last pass leaves a null reference, which the loop below
        // would follow.
        std::erase(childGroups, nullptr);
        for (SortingGroup* group : childGroups)
            group->SetSortingOrder(OrderOf(toLocal * Vector4(group->GetObject().Position(), 1)));
    }
}

void SortingGroupSorter::Collect() {
    childGroups.clear();
    for (SceneObject* child : GetObject().Children())
        if (auto* group = child->GetComponentBelow<SortingGroup>()) childGroups.push_back(group);
    if (childGroups.empty()) DestroyNow(GetComponent<SortingGroup>());
    else GetObject().GetOrAddComponent<SortingGroup>();
}
