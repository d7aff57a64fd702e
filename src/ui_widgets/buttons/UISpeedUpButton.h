#pragma once

#include "engine/scene/Component.h"

class ComponentDataBase;
class EntityBase;
class WindowBase;

// Marks a speed-up button, so that a guided step finds the one on the screen and knows what it speeds up.
class UISpeedUpButton : public Component {
    OBJECT(UISpeedUpButton, Component)
public:
    // A button has been shown for a moment, and a button went.
    static inline Callback<> OnShow, OnHide;

    // The newest that is shown; a secondary one comes first, unless a main one is asked for.
    static UISpeedUpButton* Current(bool isMain);
    // Whether that button speeds up any of them.
    static bool GotTarget(bool isMain, std::span<const Ref<EntityBase>> entities);
    static bool GotTarget(bool isMain, std::span<const Ref<ComponentDataBase>> componentData);

    // Of the last of its windows that is open and has any.
    std::vector<Ref<EntityBase>> GetTargets() const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using List = std::vector<Ref<UISpeedUpButton>>;
    List& OwnList() const { return IsSecondary ? SecondaryVisible : MainVisible; }

    static inline List MainVisible, SecondaryVisible;

    bool IsSecondary = false;
    std::vector<Ref<WindowBase>> TargetWindows;  // those around it, unless data names them
};
