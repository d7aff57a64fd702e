#pragma once

#include "engine/object/Task.h"
#include "engine/scene/Component.h"

namespace Engine {
class RawImage;
class Text;
}
class GamePromo;
class GifSprite;
class GUIList;
class LoadedBase;

// A picture of a promoted game, with its name and what its installation earns. A click leads to the game.
class BannerButton : public Component {
    OBJECT(BannerButton, Component)
public:
    // Ends when the picture is there. Another call meanwhile takes its place.
    Task<> Init(Ref<GamePromo> game, Ref<LoadedBase> promo) { return Show(this, game, promo); }
    Task<> GetTexture() { return LoadTexture(this); }
    void CheckGif();
    void Click();

    void OnDisable() override;

protected:
    Ref<GamePromo> myGame;
    Ref<LoadedBase> myPromo;

private:
    static Task<> Show(Ref<BannerButton> button, Ref<GamePromo> game, Ref<LoadedBase> promo);
    static Task<> LoadTexture(Ref<BannerButton> button);
    void ShowRewards();

    Ref<Text> text;
    Ref<RawImage> img;
    Ref<GUIList> rewardsList;
    Ref<GifSprite> gif;  // the one on its own object, unless another is named
    int maxRewardsListed = -1;
    Ref<SceneObject> noRewardMode;  // in place of the list when nothing is promised
};
