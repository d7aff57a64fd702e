#pragma once

#include "engine/object/Ref.h"

class ComponentDataBase;

// Gives the components of one player's entities their frames and seconds. One that is added during a step is first
// called in the next; one whose entity is destroyed, no more.
class ComponentUpdater {
public:
    void Add(ComponentDataBase& component);
    void Update(float frameTime);

private:
    using Members = std::vector<Ref<ComponentDataBase>>;
    template <class Step> static void Walk(Members& members, size_t count, Step step);

    Members perFrame, perSecond;
    double sinceSecond = 0;
};
