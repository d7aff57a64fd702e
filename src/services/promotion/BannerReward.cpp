/*
 * Finds promoted games that were clicked and installed, and pays one reward for each. TryReward
 * looks on the device and queues Pay, which filters the games again, marks them and passes the
 * multiplied items to Reward. That adds the items, but holds their effects back until the dialog
 * is closed.
 */
#include "services/promotion/BannerReward.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/ExternalAppTools.h"
#include "core/time/Delay.h"
#include "services/promotion/BannerRouter.h"
#include "state/items/PlayerItems.h"

namespace BannerReward {

Task<Games> CheckInstalledGames(Games games) {
    // Milliseconds, once before the walk and once after each game: 20 games take at least 2.1
    // seconds. The games are held by Ref, as one may go meanwhile.
    constexpr int pause = 100;
    // One that was clicked is found until it is paid.
    std::erase_if(games,
                  [](Ref<GamePromo> game) { return !game || game->Rewarded || (game->Installed && !game->Clicked); });
    ExternalAppTools::CheckPackageAppIsPresentFinalize();  // the list may be as old as the click
    Games found;
    co_await Milliseconds(pause);
    for (Ref<GamePromo> game : games) {
        if (game && ExternalAppTools::CheckPackageAppIsPresent(game->Bundle)) {
            // Set for games without a click too. BannerRouter::Click then no longer marks them as
            // clicked, so a game that was on the device beforehand earns nothing.
            game->Installed = true;
            found.push_back(game);
        }
        co_await Milliseconds(pause);
    }
    ExternalAppTools::CheckPackageAppIsPresentFinalize();
    co_return found;
}

static bool IsEarned(const Ref<GamePromo>& game) { return game && game->Clicked && !game->Rewarded; }

// They count as rewarded only now, and in the router's file once the items are saved: if the game ends before that, or
// another farm is loaded, they are found again.
static void Pay(Games games, const ItemList& reward) {
    BannerRouter* router = BannerRouter::Instance();
    // Time has passed in the queue, and another check may have queued the same games. Whatever has
    // been paid since is dropped here, so it isn't paid twice.
    std::erase_if(games, [](const Ref<GamePromo>& game) { return !IsEarned(game); });
    if (games.empty() || !router) return;
    Player& player = *Player::Current();
    // Nothing is marked or given while the player may not be saved; the check starts over instead.
    if (!player.MaySave()) return router->CheckRewards();

    std::string gameList;
    for (GamePromo* game : games) {
        game->Installed = game->Rewarded = true;
        game->Clicked = false;
        gameList += (gameList.empty() ? "" : ", ") + game->Name;
    }
    // One dialog for all games: a reward of 5 gems for two games becomes 10.
    Reward(Multiply(reward, int(games.size())), gameList);
    // Subscribed before Save, so that the event can't come before the router listens.
    Player::OnSaved.AddOnce<&BannerRouter::OnRewardSaved>(router);
    player.Save();
}

Task<bool> TryReward(Games games, ItemList reward) {
    const Games found = co_await CheckInstalledGames(std::move(games));
    if (std::ranges::none_of(found, IsEarned)) co_return false;
    Delay::CallInQueue({Player::Current(), [found, reward] { Pay(found, reward); }}, Delay::Priority::Normal);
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
