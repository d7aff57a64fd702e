#pragma once

#include "engine/scene/Component.h"

class Area;

// Shows or hides its object by the state of some areas. It must begin active, and first decides when a profile loads.
class AreaDecorElement : public Component {
    OBJECT(AreaDecorElement, Component)
public:
    // A negative one is the opposite of the positive one.
    enum class ShowMode {
        ShowWhenClosed = 0,    // all of them
        ShowWhenOpenable = 1,  // any of them
        ShowAlways = 2,
        ShowWhenAllClosed = 3,
        ShowWhenAnyClosed = 4,
        ShowWhenAnyOpenable = 5,
        ShowWhenAllOpenable = 6,
        ShowWhenAllSameUnlockedState = 7,
        HideAlways = -2,
        HideWhenAllClosed = -3,
        HideWhenAnyClosed = -4,
        HideWhenAnyOpenable = -5,
        HideWhenAllOpenable = -6,
        HideWhenAllSameUnlockedState = -7,
    };

    // Empty entries are passed over.
    std::vector<Ref<Area>> Dependencies;
    ShowMode Mode = ShowMode::ShowWhenAnyClosed;

    void Check();
    // Whether any of them meets the condition, or else all.
    bool CheckVisible(const std::function<bool(const Area&)>& condition, bool any) const;

private:
    void OnWake() override;
    bool IsConditionMet() const;
};
ENUM(AreaDecorElement::ShowMode, ShowWhenClosed, ShowWhenOpenable, ShowAlways, ShowWhenAllClosed, ShowWhenAnyClosed,
     ShowWhenAnyOpenable, ShowWhenAllOpenable, ShowWhenAllSameUnlockedState, HideAlways, HideWhenAllClosed,
     HideWhenAnyClosed, HideWhenAnyOpenable, HideWhenAllOpenable, HideWhenAllSameUnlockedState)
