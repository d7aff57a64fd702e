#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"

namespace Engine {
class Button;
class Image;
class ParticleSystem;
class Sprite;
class Text;
}
class EntityMultiDelivery;
class GUIList;
class ModeSwitcher;
class UIVideoButton;

// The chosen order of a post desk: where it goes, what it asks for and what it pays. It can be sent, sent for twice the
// pay after a video, or deleted.
class UIOrderDetailPanel : public Component {
    OBJECT(UIOrderDetailPanel, Component)
public:
    enum class Modes : uint8_t { CanBeSent, CanNotBeSent };

    const SharedOrder& CurrentQuest() const { return _currentQuest; }

    void Init(const SharedOrder& quest);
    // Whether it can be sent, as the player's goods are now.
    void RefreshReady();
    void Send();
    void SendWithAds();
    void Delete();
    void SetActive(bool value) { GetObject().SetActive(value); }

    void OnWake() override;

private:
    void ShowDestination();
    void ListRewards();
    void ListNeeds();

    Ref<Text> title;
    Ref<Image> icon;
    Ref<Sprite> baseIcon;  // for an order without a destination: as authored
    Ref<GUIList> rewardList, needList;
    Ref<Button> sendButton, deleteButton;
    Ref<ParticleSystem> sendReadyEffect;
    Ref<UIVideoButton> adsButton;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<SceneObject> x2Indicator;
    StringLocale shipBusyTextTag = "flyingship_busy", questCantSkipTextTag = "questCantSkip";

    SharedOrder _currentQuest;
};
