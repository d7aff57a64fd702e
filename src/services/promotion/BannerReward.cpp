#include "services/promotion/BannerReward.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/ExternalAppTools.h"
#include "core/time/Delay.h"
#include "services/promotion/GamePromo.h"
#include "state/items/PlayerItems.h"

namespace BannerReward {

Task<Games> CheckInstalledGames(Games games) {
    constexpr int pause = 100;
    std::erase_if(games, [](Ref<GamePromo> game) { return !game || game->Installed || game->Rewarded; });
    ExternalAppTools::CheckPackageAppIsPresentFinalize();  // the list may be as old as the click
    Games found;
    co_await Milliseconds(pause);
    for (Ref<GamePromo> game : games) {
        if (game && ExternalAppTools::CheckPackageAppIsPresent(game->Bundle)) {
            game->Installed = true;
            found.push_back(game);
        }
        co_await Milliseconds(pause);
    }
    ExternalAppTools::CheckPackageAppIsPresentFinalize();
    co_return found;
}

Task<bool> TryReward(Games games, ItemList reward) {
    std::string gameList;
    int count = 0;
    const Games found = co_await CheckInstalledGames(std::move(games));
    for (Ref<GamePromo> game : found) {
        if (!game || !game->Clicked || game->Rewarded) continue;
        game->Installed = game->Rewarded = true;
        game->Clicked = false;
        gameList += (count++ ? ", " : "") + game->Name;
    }
    if (count == 0) co_return false;
    const ItemList items = Multiply(reward, count);
    Delay::CallInQueue({Player::Current(), [items, gameList] { Reward(items, gameList); }}, Delay::Priority::Normal);
    co_return true;
}

ItemList Multiply(const ItemList& items, int factor) {
    return Item::Process(items, [factor](const Item& item) { item.SetCount(item.Count() * factor); });
}

void Reward(const ItemList& items, const std::string& gameList) {
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(items, &Player::Current()->GetObject(), ProcessMethod::NoCheck);
    const PlayerItems::EffectStack effects = PlayerItems::EffectDelayEnd();
    auto collect = [effects](int) {
        PlayerItems::EffectDelayExecute(effects, -1);
        RewardsCollected();
    };
    Messages::ShowDialog(Language::Get("gift_default_title"), Callback<int>(collect),
                         Language::Get("Zarvo_reward", items.size()) + gameList, ToLabeledIcons(items),
                         {Language::Get("collect")});
}

}
