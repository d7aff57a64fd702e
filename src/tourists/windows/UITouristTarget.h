#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "quests/orders/QuestInfo.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/ITargetedWindow.h"

namespace Engine {
class Button;
class Frame;
class Image;
class Sprite;
class Text;
}
class ComponentUpgradesData;
class EntityTourist;
class GroupLayoutPool;
class GUIList;
class ITouristTarget;
class ModeSwitcher;

// The places of an attraction. Over one whose tourist waits stands the feed block: from its first page the player drags
// the wanted goods to him, from its second the train that takes him home. It doesn't matter which tile is dragged.
class UITouristTarget : public EntityWindowBase, public ITargetedWindow {
    OBJECT(UITouristTarget, EntityWindowBase)
public:
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;
    // Those who have booked a place.
    std::vector<Ref<EntityBase>> GetTargets() const override;

    void Refresh();
    void InitFeedBlock(EntityTourist& tourist);
    void ChangePage();
    void Upgrade();

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    enum class Mode { Places, Feed };

    EntityBase* Attraction() const;
    void ShowPlaces();
    void TrackTourists();
    void StopTracking();
    void ShowVideoOffer();
    void SpeedUpByVideo();
    void NextPage();
    void PlaceFeedPanel();
    void OnSizeChanged();
    Routine PlaceFeedPanelAnew();
    void OnTileDragEnd(int itemId, bool isCanceled);
    void PayOrder(EntityTourist& tourist);
    void OnPaid(EntityTourist& tourist);
    void OnUpgraded(ComponentUpgradesData& upgrades, int index);

    Ref<Text> title;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<GUIList> touristList;  // of UITouristTargetItems; the upgrade button stands behind them
    Ref<Button> upgradeButton, nextPageButton, backButton, adsSpeedUpButton;
    Ref<GUIList> rewardList;  // of ItemPrefabs
    Ref<Image> avatar;
    Ref<GroupLayoutPool> feedLayoutPool;  // of DragItemPrefabs
    Ref<Frame> feedPanel, feedTip;        // the tip stays over the place when the panel meets the screen's edge
    Ref<Text> feedPrompt;
    StringLocale orderPrompt, sendHomePrompt;
    Ref<Sprite> trainImage;
    Ref<Image> nextArrowImage;
    Ref<GroupLayoutPool> pagesIndicators;  // of SpriteToggles
    Ref<SceneObject> adsSpeedButtonPanel;
    std::string adsTag;

    bool sendHomeMode = false;
    Ref<EntityTourist> currentFeedTourist;
    std::vector<Ref<EntityTourist>> tracked;  // in the order of booking
    Ref<ITouristTarget> target;
    Listening heard{this}, tracking{this};
};
