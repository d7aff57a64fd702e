/*
 * Keeps a building's look in step with its trader by listening to the trader's events. A sale's
 * start and end play animations, while changes of goods or rewards lead to CheckRewards or
 * RefreshSoldItems, which rebuild the coin bubble and the goods' pictures from the trader's
 * present state. As nothing is carried over between calls, either may run at any time, even
 * without a trader.
 */
#include "game_economy/trader/EntityTraderView.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "game_economy/trader/EntityTrader.h"
#include "state/items/ItemData.h"
#include "windows/parts/FestivalFireworks.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityTraderView, Animators, Images, ImagesSpecial, CollectOnTap)

void EntityTraderView::OnLoaded() {
    SceneObject& object = GetObject();
    if (Animators.empty())
        for (Engine::Animator* animator : object.GetComponentsBelow<Engine::Animator>(true))
            Animators.push_back(animator);
    // Noted before the loop: tested inside it, the first image found would end the gathering.
    const bool gathersImages = Images.empty(), gathersSpecial = ImagesSpecial.empty();
    for (SpriteRenderer* image : object.GetComponentsBelow<SpriteRenderer>(true)) {
        if (gathersImages && image->GetObject().Name() == "regular") Images.push_back(image);
        if (gathersSpecial && image->GetObject().Name() == "special") ImagesSpecial.push_back(image);
    }
}

void EntityTraderView::Init(EntityBase* entity, EntityData&) {
    trd = dynamic_cast<EntityTrader*>(entity);
    // For an entity of another kind nothing is subscribed, and the view stays idle.
    if (!trd) return;
    trd->OnSend.AddOnce<&EntityTraderView::OnSend>(this);
    trd->OnAvailable.AddOnce<&EntityTraderView::OnAvailable>(this);
    trd->OnItemUpdate.AddOnce<&EntityTraderView::RefreshSoldItems>(this);
    trd->OnGotReward.AddOnce<&EntityTraderView::CheckRewards>(this);
    trd->OnRewardReady.AddOnce<&EntityTraderView::CheckRewards>(this);
    if (auto* onMap = CollectOnTap ? trd->GetData<ComponentMapObjectData>() : nullptr)
        onMap->OnSelectFirst.AddOnce<&EntityTraderView::DoCollect>(this);
    // Coins may be waiting already, with no event still to come for them.
    CheckRewards();
}

void EntityTraderView::OnDestroy() { trd = nullptr; }

// A visitor leaves his friend's coins alone.
bool EntityTraderView::DoCollect(bool isCurrentPlayer) {
    // GetReward stands last because it does the collecting; the tests before it must all hold
    // first. When it finds no room the result is false.
    return isCurrentPlayer && trd && trd->IsPendingReward() && trd->IsAvailable() && trd->GetReward();
}

void EntityTraderView::OnSend() {
    PlayAnimLater("start");
    RefreshSoldItems();
}

void EntityTraderView::OnAvailable() {
    // Some vehicles are home long before the goods are sold.
    if (trd->GetItemsBeeingSold().empty()) {
        FestivalFireworks::Play();
        PlayAnimLater("end");
    }
    CheckRewards();
}

void EntityTraderView::PlayAnimLater(std::string name) {
    // A newer animation replaces one that still waits for its frame, so "start" and "end" can't
    // both fire from one frame.
    StopAllRoutines();
    StartRoutine(PlayNextFrame(std::move(name)));
}

Routine EntityTraderView::PlayNextFrame(std::string name) {
    co_await NextFrame();
    // Animators that lack the state are passed over, so a building need not have both in each of
    // them.
    for (Engine::Animator* animator : Animators)
        if (animator && animator->HasState(name)) animator->Play(name);
}

void EntityTraderView::CheckRewards() {
    static constexpr std::string_view coins = "coin";
    if (BubbleNode* anchor = trd ? trd->GetBubbleNode() : nullptr) {
        // The old bubble goes first, so repeated calls never stack a second one, and it stays away
        // once the coins are collected.
        if (BubbleGroup* shown = anchor->GroupFind(coins)) shown->RemoveGroupForced();
        if (trd->IsPendingReward()) ExBubbleIcon::Icon(anchor->GroupAdd(coins), Item::Coin()->icon, BubbleType::Drop);
    }
    RefreshSoldItems();
}

// Every kind is seen once before any is seen twice.
void EntityTraderView::RefreshSoldItems() {
    const EntityTrader::SellingSlots goods = trd ? trd->GetItemsBeeingSold() : EntityTrader::SellingSlots();
    if (goods.empty()) {
        for (const auto* images : {&Images, &ImagesSpecial})
            for (SpriteRenderer* image : *images)
                if (image) image->SetSprite(nullptr);
        return;
    }
    EntityTrader::SellingSlots pool;
    // Draws without putting back, and refills the pool when it runs dry. With 2 goods and 5
    // images, both goods are drawn, then both again, then one of them a third time. With fewer
    // images than goods, some goods aren't shown.
    for (size_t i = Images.size(); i-- > 0;) {
        if (pool.empty()) pool = goods;
        const auto drawn = pool.begin() + Random::Range(0, int(pool.size()));
        // Must come before the erase, which invalidates the iterator. A missing image still uses
        // up its draw.
        if (Images[i]) Images[i]->SetSprite(drawn->Icon());
        pool.erase(drawn);
    }
}
