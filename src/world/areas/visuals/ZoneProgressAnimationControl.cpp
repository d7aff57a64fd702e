/*
 * Creates an animation when an area's timer runs and ends it when the timer has stopped. The
 * events all lead to UpdateAreaAnimation, which compares the timer with animatedAreas, so repeated
 * calls for one area add nothing.
 */
#include "world/areas/visuals/ZoneProgressAnimationControl.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"
#include "world/areas/visuals/ZoneProgressAnimation.h"

FIELDS(ZoneProgressAnimationControl, animationPrefab)

void ZoneProgressAnimationControl::OnEnable() {
    heard.To<&Self::UpdateAreaAnimation>(Area::OnTimerBegin);
    heard.To<&Self::UpdateAreaAnimation>(Area::OnTimerEnd);
    heard.To<&Self::OnUnlocked>(Area::OnGlobalUnlocked);
    // Timers that began while this was disabled went unheard, so they are caught up here.
    for (Area* area : AreaManager::AreasInProgress()) UpdateAreaAnimation(*area);
}

void ZoneProgressAnimationControl::OnDisable() {
    heard.Stop();
    for (const auto& [index, animation] : std::exchange(animatedAreas, {}))
        if (animation) Destroy(&animation->GetObject());
}

void ZoneProgressAnimationControl::UpdateAreaAnimation(Area& area) {
    if (!area.IsTimerRunning()) {
        // The entry is taken out even if its animation is already gone; left in, it would keep the
        // area's next timer from getting one.
        if (auto ended = animatedAreas.extract(area.Index()); ended && ended.mapped())
            ended.mapped()->DestroyAnimated();
    } else if (animationPrefab && !animatedAreas.contains(area.Index())) {
        ZoneProgressAnimation& animation = Instantiate(*animationPrefab, &GetObject());
        animation.Init(area);
        animatedAreas[area.Index()] = &animation;
    }
}
