#include "state/entities/ComponentUpdater.h"

#include "state/entities/EntityBase.h"

void ComponentUpdater::Add(ComponentDataBase& component) {
    perFrame.push_back(&component);
    perSecond.push_back(&component);
}

// A step answers whether its member stays. The list may grow meanwhile.
template <class Step> void ComponentUpdater::Walk(Members& members, size_t count, Step step) {
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
        ComponentDataBase* component = members[i];
        if (!component || component->Entity()->IsDestroyed()) continue;
        bool stays = true;
        Guarded(component, [&] { stays = step(*component); });
        if (stays) members[kept++] = members[i];
    }
    members.erase(members.begin() + ptrdiff_t(kept), members.begin() + ptrdiff_t(count));
}

void ComponentUpdater::Update(float frameTime) {
    size_t dueForSecond = perSecond.size();
    Walk(perFrame, perFrame.size(), [](ComponentDataBase& component) {
        component.UpdateFrame();
        return component.needsFrames;
    });

    // Frame times that add up to a second must make one, whatever their rounding.
    constexpr double slack = 1e-6;
    sinceSecond += frameTime;
    int seconds = FloorTo(sinceSecond + slack);
    if (seconds < 1) return;
    sinceSecond -= seconds;
    Walk(perSecond, dueForSecond, [seconds](ComponentDataBase& component) {
        component.UpdateSecond(seconds);
        return true;
    });
}
