#pragma once

#include "economy/boosters/BoosterType.h"
#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Image;
class Text;
}
class EntityData;

// A label for the percentage that one booster gives; its box is seen only while that is held. Switching the component
// hides and shows its object.
class CollectionBonusController : public Component {
    OBJECT(CollectionBonusController, Component)
public:
    EntityData* GetEntityData() const;
    BoosterType Bonus() const { return bonus; }

    // It appears with the next pass of Delay.
    void SetEnable(bool value);
    // Folds the description out, or in.
    void Trigger();
    void CheckState(BoosterType type, bool active);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Fill();

    Ref<EntityData> entityData;  // the collection, for its name and icon; without one they are the bonus's
    BoosterType bonus = BoosterType::None;
    Ref<SceneObject> box;
    Ref<Animator> animator;
    Ref<Text> Header, Description, BonusValue;
    Ref<Image> icon;
    std::string pattern = "+{0}%";
};
