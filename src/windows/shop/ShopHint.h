#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Button;
class Frame;
class Text;
}
class EntityData;
class GUIList;

// The panel beside a shop row: what the kind makes, or the way from an animal to its yard and back.
class ShopHint : public Component {
    OBJECT(ShopHint, Component)
public:
    // The kind that is shown already, or none, hides it.
    void Init(EntityData* kind);
    void Hide();
    // Then the shop goes to that kind.
    void HideAndShow(EntityData& kind);
    EntityData* CurrentShown() const;

    void OnWake() override;
    void OnFrame() override;
    void OnDisable() override { currentShown = nullptr; }

private:
    void ShowContent(const EntityData& kind);
    std::string YardLinkText(const EntityData& animal, const EntityData& yard) const;
    void ShowRelated(EntityData* related, std::string_view text);
    void ShowProducts(const EntityData& kind);
    // What it sells for the player. Of a workshop the recipes tell that.
    void ShowGoods(const EntityData& kind);
    void SetPosition();
    void OnScreenResized();
    void Leave(float seconds, EntityData* next);
    Routine FadeOut(float seconds, Ref<EntityData> next);

    Ref<GUIList> descriptionItems, goodsItems;
    Ref<Text> hintName, hintDescription;
    Ref<SceneObject> produceText, goodsText;
    Ref<Button> showRelated;
    Ref<Animator> animator;   // "Show" and "Hide"
    StringLocale animalLink;  // {0}: how many the yard holds
    StringLocale yardLink;
    // The container slides towards the window's middle, as far as keeps the row between these two margins of it.
    bool useAutoShifting = false;
    Ref<Frame> dinamicContainer;
    Vector2 offset;

    Ref<EntityData> currentShown;
    double openTime = 0;
};
