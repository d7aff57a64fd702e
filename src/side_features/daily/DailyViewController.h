#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
class Text;
}
class BoxViewController;
class EntityDailyDefault;

// In the view of the daily chest: shows whether a reward waits, what it is, and how long it is until the next.
class DailyViewController : public Component, public IEntityView {
    OBJECT(DailyViewController, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

private:
    void CheckState();
    void ShowTimer();
    void OnLanguageChanged();
    void OnRepaired(EntityBase& entity);
    void OnChestEvent(const std::string& name);

    Ref<Animator> _animator;
    std::string tagHasReward = "HasReward";
    std::string tagOpeningEnd = "OpeningEnd";  // the chest's event when it has been emptied
    Ref<BoxViewController> chest;
    Ref<SceneObject> itemDropPoint;
    Ref<Text> timer;

    Ref<EntityDailyDefault> owner;
    int shownSeconds = -1;
};
