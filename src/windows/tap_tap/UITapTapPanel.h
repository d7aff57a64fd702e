#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "state/items/DisplayType.h"
#include "state/items/Item.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Image;
class ParticleSystem;
class Text;
}
class ComponentJobQueueData;
class Player;
class PriceButton;
class ResourceIndicator;
class TweenColor;

// A character who takes seconds off a job with every tap, for a unit of the tap item each. That stock has a cap, up to
// which a video or a price refills it. Whenever the player receives some, the panel shows itself for a moment.
class UITapTapPanel : public WindowBase, public ITargetedWindow {
    OBJECT(UITapTapPanel, WindowBase)
public:
    // An interface need not have it.
    static UITapTapPanel* Find();

    // What a tap does in the open panel: it shortens that queue's job, or runs the action.
    void Init(ComponentJobQueueData* jobs);
    void Init(Callback<> action);
    void Init();
    bool ServesProducer() const { return !targets.empty(); }
    std::vector<Ref<EntityBase>> GetTargets() const override { return targets; }

    bool TryOpen() override;
    void ForceClose(Vector2 /*screenPoint*/) { Close(/*forced*/ true); }

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    double Stock() const;
    void OfferIndicator(int itemId, ResourceIndicator*& chosen) const;
    void Serve(ComponentJobQueueData* jobs);
    bool HasUseForTap() const;
    void MakeRoom();

    // Whether there is any stock.
    bool RefreshButton();
    void OnQueueChanged();
    void HideControls();
    void ShowStock();
    void ResetTriggers();
    void SetTrigger(std::string_view trigger);
    void FlashBar();
    void OnBarEffectFinished();
    void EndFlash();

    void OnTapClick();
    void TapProducer();
    Routine RefreshLater();

    void OnVideoClick();
    void OnBuyClick();
    void Refill();

    void OnItemsShown(Player& player, int id, double difference, SceneObject* source, DisplayType display,
                      bool isFirst);
    void ShowGift(double count);
    Routine CloseLater();
    void ExtendCloseTimer();
    void EndGift();
    void FillForLevel(int level);

    int MinLevel = 0;
    Ref<ItemData> TapMagicItem;
    int TapMagicMaxValue = 0;
    Item HardPrice;
    Ref<SceneObject> DialogBubble;
    Ref<Text> DialogText;
    std::vector<StringLocale> MessageTap, MessageNoMagic, MessageVideo;  // one of each is picked at random
    Ref<Button> TapTapButton, VideoButton, BuyButton;
    Ref<PriceButton> priceLabel;
    Ref<Animator> CharAnimator;
    Ref<ResourceIndicator> Indicator;  // a gift flies to it
    Ref<SceneObject> MaxTapIndicator;
    Ref<ParticleSystem> TapEffect;
    Ref<Image> BarImage;
    Ref<TweenColor> BarEffect;

    float RiseAlone = 0, RiseBesideSheet = 0;  // on an upright screen

    Callback<> OnTap;
    std::vector<Ref<EntityBase>> targets;
    Ref<ComponentJobQueueData> served;
    Listening production{this};  // of that queue
    Vector3 footprint{0};
    bool besideSheet = false;
    RoutineHandle closeTimer, pendingRefresh;
};
