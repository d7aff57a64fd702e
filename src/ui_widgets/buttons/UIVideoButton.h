#pragma once

#include "engine/scene/Component.h"
#include "state/items/DisplayType.h"
#include "state/items/Item.h"

namespace Engine {
class Button;
}
class GUIList;
class ModeSwitcher;

// Offers a rewarded video, lists what it brings, and grants that once it was watched.
class UIVideoButton : public Component {
    OBJECT(UIVideoButton, Component)
public:
    enum class Modes : uint8_t { Ready, Loading, HasNotVideo };

    Modes Mode() const { return mode; }
    void SetMode(Modes value);

    // What isn't given stays as it was, but for the callback. The owner is where the rewards are shown to come from.
    void Init(Callback<> onWatch, std::optional<std::string> actionID = {}, SceneObject* newOwner = nullptr);
    void Init(const Item& reward, Callback<> onWatch, std::optional<std::string> actionID = {},
              SceneObject* newOwner = nullptr);
    void Init(ItemList newRewards, Callback<> onWatch, std::optional<std::string> actionID = {},
              SceneObject* newOwner = nullptr);

    void Refresh();
    void RunVideo();

    void OnWake() override;

private:
    void ListRewards();
    void RefreshMode();
    void OnVideoEnd(bool watched);

    std::string actionId;
    ItemList rewards;
    Ref<Button> button;
    Ref<GUIList> rewardList;
    std::string pattern = "+{0}";
    DisplayType displayType = DisplayType::Normal;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<SceneObject> owner;

    Modes mode = Modes::HasNotVideo;
    Callback<> onWatchVideo;
};
ENUM(UIVideoButton::Modes, Ready, Loading, HasNotVideo)
