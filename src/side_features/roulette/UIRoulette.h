#pragma once

#include "core/data/SoundId.h"
#include "engine/object/Listening.h"
#include "state/items/Item.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class ClickableItemPrefab;
class EntityCasino;
class IBarbViewController;
class ModeSwitcher;
class Player;
class RouletteBarbViewController;
class UIVideoButton;

// The wheel of fortune: a spin for a chip or a video, and the prize, which waits until the player takes it, has a video
// double it, or closes the window.
class UIRoulette : public WindowBase {
    OBJECT(UIRoulette, WindowBase)
public:
    enum class RouletteState { Idle, GetPrize, Rolling };
    enum class ButtonState { Roll, Watch, Loading };
    // Every prize is multiplied by it.
    static constexpr int VIPBonus = 2;

    static inline Event<> OnRoll;
    // It shows a prize that was won; and with what the player got.
    static inline Event<const Item&> OnRolled, OnTakeReward;

    RouletteState State() const;
    ButtonState ButtonMode() const;
    void SetButtonMode(ButtonState value);

    void DoRoll();
    bool TakeReward(int multiplier);

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    bool TryClose() override { return !isRoll; }
    void OnClose() override;

private:
    EntityCasino* Owner() const;
    IBarbViewController& Barb() const;
    bool CanPay() const;
    bool AdsEnabled() const;

    void RefreshPrizes();
    void ShowPrizes();
    void RefreshPrice();
    void RefreshReward(const Item& item);
    void ShowDoubled(const Item& item);
    void CheckState();
    void RefreshRollButton();
    void SetBarbSector(int sector);

    void SpinForVideo();
    void BuyChip();
    void OnBarbRoll();
    void StopRolling(const Item& item);
    void TakeOnce() { TakeReward(1); }
    void OnLevelUp(Player&) { TakeOnce(); }
    void OnGenerateRewards(EntityCasino& ent);
    void OnVideoReady();

    Ref<RouletteBarbViewController> barbViewController;
    Ref<Button> rollButton, closeButton, rewardButton;
    Ref<ModeSwitcher> rollButtonMode, rouletteMode;
    Ref<Text> videoCount;
    Ref<UIVideoButton> bonusButton;
    SoundId soundTakeReward;
    Ref<Image> rewardIcon;
    Ref<Text> rewardCount;
    Ref<Text> takeLabel, doubleLabel;  // how much each of the two buttons gives
    std::string pattern = "x{0}";
    Ref<ClickableItemPrefab> priceItem;

    mutable Ref<EntityCasino> _owner;
    bool isRoll = false;
    int prizeCount = 0;
    Listening heard{this};
};
