/*
 * Compares whether targets have a view with what is required, once at the start and then at
 * visibility events of the targets. An event of the wrong direction is passed over without a
 * count.
 */
#include "game_steps/watching/TutorialConditionIsVisible.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityView.h"

FIELDS(TutorialConditionIsVisible, RequiredVisible, AnyIsFine)
CONSTANTS(TutorialConditionIsVisible, Name)

// A view that is leaving still stands while it is told of.
bool TutorialConditionIsVisible::Holds(const EntityView* leaving) {
    auto fits = [&](const EntityBase* target) {
        const EntityView* view = target ? target->ViewObject() : nullptr;
        // A null target counts as unseen, so it fits when RequiredVisible is false.
        return (view && view != leaving) == RequiredVisible;
    };
    const auto fitting = std::ranges::count_if(Targets(), fits);
    // An empty list holds in neither mode, because at least one target must fit.
    return fitting > 0 && (AnyIsFine || fitting == std::ssize(Targets()));
}

void TutorialConditionIsVisible::Begin() {
    if (Holds()) return Complete();
    for (EntityBase* target : Targets())
        if (target) Listen<&Self::OnVisibility>(target->OnThisEntityVisibility);
}

void TutorialConditionIsVisible::OnVisibility(EntityView& view, bool shown) {
    if (shown == RequiredVisible && Holds(shown ? nullptr : &view)) Complete();
}
