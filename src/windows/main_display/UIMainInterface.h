#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Canvas;
}
class Player;

// The display that lies over the map. Its animator learns which interface parts are visible, each by a parameter of
// the part's name, and by "IsVertical" how the screen is held.
class UIMainInterface : public Component {
    OBJECT(UIMainInterface, Component)
public:
    // The display's small widgets redraw themselves on it.
    static inline Event<> callRefresh;
    static void Refresh() { callRefresh(); }

    // The one that woke last.
    static UIMainInterface* MainInterface() { return mainInterface; }
    Canvas* myCanvas() const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void NeedShowMainUi(const std::string& part, bool visible);
    void UpdateMainUI();
    void OnPlayerLoaded(Player& player, bool first);

    static inline Ref<UIMainInterface> mainInterface;

    Ref<Animator> hideAnimation;

    std::map<std::string, int32_t> usedVisibilityFlags;
};
