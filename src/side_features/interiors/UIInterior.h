#pragma once

#include "core/language/StringLocale.h"
#include "state/items/Item.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
}
class GUIList;
class InteriorView;
class LocalizedText;
class ModeSwitcher;
class TweenAnchor;
class TweenScale;
class UIMultistageSlider;
class UIRoomRewardHint;
struct BuildStep;
struct ItemVariant;
struct RoomData;

// Where a room is decorated. It offers the next steps as buttons over their items; one that was tapped lets the player
// look at the variants in the room itself, and pay. In the remake mode finished items get another variant.
class UIInterior : public WindowBase {
    OBJECT(UIInterior, WindowBase)
public:
    using WindowBase::Open;
    void Open(const std::string& room);

protected:
    bool TryOpen() override;
    void OnClose() override;

private:
    // Of priceSwitcher.
    enum class PriceMode { Free, Price, VideoAndPrice, Video };
    // What he has before him, and confirms.
    struct Choice {
        const RoomData& room;
        const BuildStep& step;
        std::string variant;
        ItemList cost;
    };

    void LoadRoom(const RoomData& room);
    void OnRoomLoaded(const RoomData& room) { OfferSteps(room, false); }

    void HideControls();
    void OfferSteps(const RoomData& room, bool isRemake);
    Routine OfferStepsAnimated(const RoomData* room, bool isRemake);
    void ShowProgress(const RoomData& room);
    void ShowBack(const RoomData& room, bool toRemake);

    void OfferVariants(const RoomData& room, const BuildStep& step);
    static std::vector<const ItemVariant*> SortVatiants(const RoomData& room, const BuildStep& step);
    void DrawVariantButtons(const RoomData& room, const BuildStep& step, const std::string& selected);
    void DrawPreview(const RoomData& room, const BuildStep& step, const std::string& variant);
    void ShowPrice(const ItemList& cost, bool needsVideo);

    void BuyItem(const Choice& choice);
    void CallVideo(const Choice& choice);
    void OnVideoWatched(const Choice& choice);
    void PickItem(const Choice& choice);
    void Pick(const RoomData& room, const std::string& item, const std::string& variant);
    void PlayUnlockEffect(const RoomData& room, const std::string& item, const std::string& variant);

    void PlayFinishEffect() const;
    void CollectReward(const RoomData& room);
    void ShowRewardHint(const RoomData& room);
    void StageClick(SceneObject& mark, float value);
    void ShowList();

    void RepositionCamera(Vector2 anchor);
    void ResetPosition();

    static constexpr Vector2 defaultAnchor{0.5f};

    Ref<InteriorView> roomView;
    Ref<GUIList> variantButtons, stepButtons;
    Ref<Button> confirm, back, remake, collect;
    Ref<LocalizedText> confirmLabel;
    Ref<UIMultistageSlider> progressSlider;
    Ref<ModeSwitcher> priceSwitcher;
    Ref<GUIList> price;
    Ref<UIRoomRewardHint> hint;
    Ref<TweenAnchor> tweener;  // moves the picture to an item
    Ref<TweenScale> zoom;      // and brings it nearer while its variants are chosen

    bool useShortForm = true;  // prices without what the player owns
    std::string unlockAdTag = "room_variant";
    std::string unlockEffect = "PuffUI";  // over what changes
    std::string effectName;               // when a reward is due
    SoundId changeSound, rewardSound;     // with these two
    float effectTime = 1;                 // until it is collected
    StringLocale notLoadedTag = "ad_wait", notLoadedTitleTag = "ad_wait_title";

    const RoomData* shownRoom = nullptr;
    bool isRepeat = false;  // the remake mode
    RoutineHandle StepLoading, collecting;
};
