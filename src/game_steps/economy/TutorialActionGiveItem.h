#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/DisplayType.h"
#include "state/items/Item.h"

// Gives the player items, takes them, or sees to it that he has just so many.
class TutorialActionGiveItem : public TutorialAction {
    OBJECT(TutorialActionGiveItem, TutorialAction)
public:
    static constexpr std::string_view Name = "Player/Items";

    enum class ItemMode { Add, Set, Remove };

    ItemMode mode = ItemMode::Add;
    ItemList Items = ItemList(1);
    DisplayType Display = DisplayType::Normal;
    bool FromBubble = false;  // they come from the target's bubble, not from itself

protected:
    void Begin() override;

private:
    SceneObject* Source();
    void Set(SceneObject* source) const;
    void Remove(SceneObject* source) const;
};
ENUM(TutorialActionGiveItem::ItemMode, Add, Set, Remove)
