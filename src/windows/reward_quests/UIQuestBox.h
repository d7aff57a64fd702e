#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

namespace Engine {
class Button;
class Text;
}
class ItemPrefab;
class ModeSwitcher;

// A small standing quest: what is to be done, and what it earns.
class UIQuestBox : public Component {
    OBJECT(UIQuestBox, Component)
public:
    enum class Modes : uint8_t { NotReady, Ready, Finish, Collect };

    Event<> QuestButtonTap;

    // Without an item it shows some gems.
    void SetReward(const Item& item);
    Modes Mode() const;
    void SetMode(Modes value);
    const std::string& Title() const;
    void SetTitle(std::string_view value);
    const std::string& Description() const;
    void SetDescription(std::string_view value);
    // Its button calls it by name.
    void TapButton() { QuestButtonTap(); }

private:
    Ref<Button> questButton;  // nothing reads it
    Ref<Text> title, description;
    Ref<ItemPrefab> reward;
    Ref<ModeSwitcher> mode;
};
