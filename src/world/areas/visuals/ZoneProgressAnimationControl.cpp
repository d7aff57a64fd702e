#include "world/areas/visuals/ZoneProgressAnimationControl.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"
#include "world/areas/visuals/ZoneProgressAnimation.h"

FIELDS(ZoneProgressAnimationControl, animationPrefab)

void ZoneProgressAnimationControl::OnEnable() {
    Area::OnTimerBegin.Add<&Self::UpdateAreaAnimation>(this);
    Area::OnTimerEnd.Add<&Self::UpdateAreaAnimation>(this);
    Area::OnGlobalUnlocked.Add<&Self::OnUnlocked>(this);
    for (Area* area : AreaManager::AreasInProgress()) UpdateAreaAnimation(*area);
}

void ZoneProgressAnimationControl::OnDisable() {
    Area::OnTimerBegin.Remove<&Self::UpdateAreaAnimation>(this);
    Area::OnTimerEnd.Remove<&Self::UpdateAreaAnimation>(this);
    Area::OnGlobalUnlocked.Remove<&Self::OnUnlocked>(this);
    for (const auto& [index, animation] : std::exchange(animatedAreas, {}))
        if (animation) Destroy(&animation->GetObject());
}

void ZoneProgressAnimationControl::UpdateAreaAnimation(Area& area) {
    if (!area.IsTimerRunning()) {
        if (auto ended = animatedAreas.extract(area.Index()); ended && ended.mapped())
            ended.mapped()->DestroyAnimated();
    } else if (animationPrefab && !animatedAreas.contains(area.Index())) {
        ZoneProgressAnimation& animation = Instantiate(*animationPrefab, &GetObject());
        animation.Init(area);
        animatedAreas[area.Index()] = &animation;
    }
}
