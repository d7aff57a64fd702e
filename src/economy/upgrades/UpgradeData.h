#pragma once

#include "engine/object/Type.h"
#include "state/items/Item.h"

class ComponentJobQueueData;
class EntityBase;

// The base of what an upgrade does to one entity while it is switched on.
class UpgradeData : public Object {
    OBJECT(UpgradeData, Object)
public:
    struct IconWithText {
        Ref<Sprite> Icon;
        std::string Text;
    };

    struct Description : IconWithText {
        Sprite* HintIcon() const;

        std::vector<IconWithText> Subicons;
        std::string Help;
        bool hintSubIcon = false;  // a hint shows the first of them
    };

    void Init(EntityBase& entity);
    EntityBase* Owner() const;

    bool IsActive() const { return isActive; }
    // Nothing happens without an owner.
    void Activate();
    void Deactivate();

    // The owner's icon, and the text whose key is the class's name.
    virtual Description GetDescription() const;

    // "+25%" for 1.25, "-20%" for 0.8.
    static std::string MultiplierToText(float multiplier);
    // "+3", "-2".
    static std::string AddToText(double added);

protected:
    virtual void OnActivated() = 0;
    virtual void OnDeactivated() = 0;

    // None when the owner has no production queue.
    ComponentJobQueueData* Jobs() const;
    static Sprite* IconOf(const ItemData* kind);
    static std::vector<IconWithText> IconsOfChanges(const ItemList& changes);

private:
    void OnRelease() override { Deactivate(); }

    Ref<EntityBase> owner;
    bool isActive = false;
};
