#pragma once

#include "services/promotion/BannerRouterWindow.h"
#include "state/items/Item.h"

// A banner, where there is one, over what else earns something outside the farm.
class UISuperFriendly : public BannerRouterWindow {
    OBJECT(UISuperFriendly, BannerRouterWindow)
public:
    struct FbQuest {
        FbQuest(std::string tag, Item reward, int parameter)
            : Tag(std::move(tag)), Reward(std::move(reward)), Parameter(parameter) {}

        std::string Tag;
        Item Reward;
        int Parameter;
    };

    Event<int> onClick;

    // The object above the banner's button, with all that it holds.
    void SetVisibleBanner(bool isVisible);

protected:
    void OnOpen() override;
};
