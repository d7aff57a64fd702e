/*
 * Runs the window of one attraction in two modes, the list of places and the feed block for a
 * single waiting tourist. Refresh is the centre of it: it books the tourists into tracked, fills
 * the rows from that and updates the buttons, and it runs again when a tourist's timer completes,
 * an upgrade arrives or an order is paid. A finished drag in the feed block either pays the order,
 * which starts the tourist's job, or sends him home, depending on sendHomeMode. The target must be
 * set before OnOpen, and OnClose clears it along with the subscriptions.
 */
#include "tourists/windows/UITouristTarget.h"

#include "core/language/Language.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "quests/orders/QuestHelper.h"
#include "services/ads/AdsVostek.h"
#include "state/entities/EntityData.h"
#include "state/items/PlayerItems.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/windows/UITouristTargetItem.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/GroupLayoutPool.h"
#include "ui/lists/SpriteToggle.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

FIELDS(UITouristTarget, title, modeSwitcher, touristList, upgradeButton, nextPageButton, backButton, adsSpeedUpButton,
       rewardList, avatar, feedLayoutPool, feedPanel, feedTip, feedPrompt, orderPrompt, sendHomePrompt, trainImage,
       nextArrowImage, pagesIndicators, adsSpeedButtonPanel, adsTag)

template <class T> static T& ElementOf(GroupLayoutPool& pool, int index) {
    if (T* element = pool.getElement(index, true)->GetComponent<T>()) return *element;
    throw std::runtime_error(Format("The elements of {0} are no {1}", pool.LogName(), TypeName<T>()));
}

// Accepts null, because the entries of tracked are references that are passed in unchecked.
static bool IsStaying(const EntityTourist* tourist) { return tourist && tourist->Job()->GotJob(); }

// Opening and closing

void UITouristTarget::OnWake() {
    upgradeButton->OnClick.AddOnce<&UITouristTarget::Upgrade>(this);
    nextPageButton->OnClick.AddOnce<&UITouristTarget::NextPage>(this);
    backButton->OnClick.AddOnce<&UITouristTarget::ShowPlaces>(this);
}

bool UITouristTarget::Open(EntityBase* entity) {
    auto* attraction = dynamic_cast<ITouristTarget*>(entity);
    // An entity that is no attraction is refused here, before OpenFor gets to the target.
    return attraction && OpenFor(target, attraction);
}

void UITouristTarget::OnOpen() {
    if (!target) return Close();
    // These subscriptions last for one opening and end in OnClose, unlike the buttons wired once
    // in OnWake.
    heard.To<&Self::CloseAll>(Attraction()->OnThisEntityDestroy);
    adsSpeedUpButton->OnClick.AddOnce<&UITouristTarget::SpeedUpByVideo>(this);
    heard.To<&UITouristTarget::ShowVideoOffer>(AdsVostek::OnVideoReady);
    heard.To<&UITouristTarget::OnUpgraded>(ComponentUpgradesData::OnUpgradeRecieved);
    heard.To<&UITouristTarget::OnSizeChanged>(GUIManager::OnDimentionChangeGlobal);
    ShowPlaces();
}

void UITouristTarget::OnClose() {
    adsSpeedUpButton->RemoveAllListeners();
    heard.Stop();
    StopTracking();
    // A PlaceFeedPanelAnew still waiting for the end of the frame checks this, so it has nothing
    // to place after closing.
    currentFeedTourist = nullptr;
    target = nullptr;
}

EntityBase* UITouristTarget::Attraction() const { return dynamic_cast<EntityBase*>(target.Get()); }
std::vector<Ref<EntityBase>> UITouristTarget::GetTargets() const { return {tracked.begin(), tracked.end()}; }

// The places

void UITouristTarget::ShowPlaces() {
    if (const EntityBase* attraction = Attraction()) title->SetText(Language::Get(attraction->GetEntityData().Name()));
    currentFeedTourist = nullptr;
    modeSwitcher->SetMode(Mode::Places);
    heard.To<&UITouristTarget::OnTileDragEnd>(DragItemPrefab::OnDragEnd);
    sendHomeMode = false;
    Refresh();
}

void UITouristTarget::Refresh() {
    if (!target) return Close();
    // This comes first, since the rows and the video offer below read tracked. With a capacity of
    // 3 and two tourists, rows 0 and 1 get them and row 2 gets null, which makes it an empty
    // place. Tourists beyond the capacity are tracked but get no row.
    TrackTourists();
    const int places = target->GetCapacity();
    touristList->Clear(places);
    for (int i = 0; i < places; ++i)
        touristList->GetItem<UITouristTargetItem>(i)->Init(
            *Attraction(), i < std::ssize(tracked) ? tracked[size_t(i)].Get() : nullptr);
    ShowVideoOffer();
    upgradeButton->GetObject().SetActive(target->CanUpgrade());
    // The list may just have gained rows, so the button is moved behind them again.
    upgradeButton->GetObject().SetAsLastSibling();
    if (currentFeedTourist) PlaceFeedPanel();
}

void UITouristTarget::TrackTourists() {
    // Each pass starts from nothing; otherwise tourists would pile up in tracked, and those who
    // left would still trigger Refresh.
    StopTracking();
    const EntityTouristController* centre = EntityTouristController::Current();
    const auto* spot = dynamic_cast<ITouristSpot*>(target.Get());
    if (!centre || !spot) return;
    for (const auto& booking : centre->GetAttached(*spot)) {
        if (!booking.Tourist) continue;
        tracking.To<&UITouristTarget::Refresh>(booking.Tourist->OnTimerComplete);
        tracked.push_back(booking.Tourist);
    }
}

void UITouristTarget::StopTracking() {
    tracking.Stop();
    tracked.clear();
}

void UITouristTarget::Upgrade() {
    if (target) target->Upgrade({});
}

void UITouristTarget::OnUpgraded(ComponentUpgradesData& upgrades, int) {
    // The event is not bound to one entity, so upgrades of other buildings arrive here too and are
    // dropped.
    if (upgrades.Entity() == Attraction()) Refresh();
}

// The video

void UITouristTarget::ShowVideoOffer() {
    // Only tourists who have a row count for the offer; without a target the range is empty and
    // the panel is hidden.
    const auto shown = tracked | std::views::take(target ? target->GetCapacity() : 0);
    adsSpeedButtonPanel->SetActive(std::ranges::any_of(shown, IsStaying) && AdsVostek::RewardVideoReady(adsTag));
}

void UITouristTarget::SpeedUpByVideo() {
    const auto staying = std::ranges::find_if(tracked, IsStaying);
    if (staying == tracked.end()) return;
    // The finisher is fetched before the video starts, so the callback needs neither tracked nor
    // the target, which may have changed by the time it ends.
    auto onEnd = [this, endStay = (*staying)->Job()->FinishingOfCurrentJob()](bool watched) {
        if (watched) endStay();
        else SoaringText::ShowTag("ads_skipped");
        if (IsOpened()) Close();
    };
    AdsVostek::ShowRewardVideo({this, onEnd}, adsTag);
}

// The feed block

void UITouristTarget::InitFeedBlock(EntityTourist& tourist) {
    modeSwitcher->SetMode(Mode::Feed);
    // Set before PlaceFeedPanel and ChangePage, which both read it; PlaceFeedPanel finds the row
    // by it and ChangePage takes the tasks from his quest.
    currentFeedTourist = &tourist;
    sendHomeMode = false;
    PlaceFeedPanel();
    avatar->SetSprite(tourist.GetEntityData().icon);
    ChangePage();

    rewardList->Clear();
    // Counts only the rewards that are shown, so a skipped one leaves no gap in the list.
    int shown = 0;
    if (tourist.Quest())
        for (const QuestReward& reward : tourist.Quest()->Rewards)
            if (reward) rewardList->GetItem<ItemPrefab>(shown++)->ShowCount(reward);
}

void UITouristTarget::PlaceFeedPanel() {
    constexpr float screenMargin = 16, tipMargin = 44;
    const Frame* room = feedPanel->Parent();
    for (GUIItem& entry : *touristList) {
        const auto* row = dynamic_cast<UITouristTargetItem*>(&entry);
        if (!row || row->Target() != currentFeedTourist) continue;
        const float place = room->GetObject().ToLocal(row->GetObject().Position()).x;
        const float halfWidth = feedPanel->Size().x / 2, reach = halfWidth + screenMargin;
        // These are the limits for the panel's centre. If the room spans -500 to 500 and the panel
        // is 400 wide, reach is 216 and the limits are -284 and 284. Where a screen point can't be
        // converted, the fallback makes both limits equal to place.
        const float left = room->ScreenToLocal({}).value_or(Vector2(place - reach)).x + reach;
        const float right = room->ScreenToLocal(Screen::Size()).value_or(Vector2(place + reach)).x - reach;

        SceneObject& panel = feedPanel->GetObject();
        // For a place at 400 and a right limit of 284, x is 284 and the tip moves 116 to the right
        // to stay over the place. At 480 it would need 196 but stops at 156, that is 200 less
        // tipMargin. In a room too narrow for the panel left exceeds right, and the outer max lets
        // left win.
        const float x = std::max(std::min(place, right), left);
        panel.SetLocalPosition({x, panel.LocalPosition().y, 0});
        SceneObject& tip = feedTip->GetObject();
        tip.SetLocalPosition(
            {Clamp(place - x, tipMargin - halfWidth, halfWidth - tipMargin), tip.LocalPosition().y, 0});
        return;
    }
}

void UITouristTarget::OnSizeChanged() {
    if (currentFeedTourist) StartRoutine(PlaceFeedPanelAnew());
}

// By then the places have moved to where they now belong.
Routine UITouristTarget::PlaceFeedPanelAnew() {
    co_await EndOfFrame();
    if (currentFeedTourist) PlaceFeedPanel();
}

void UITouristTarget::NextPage() {
    sendHomeMode = !sendHomeMode;
    ChangePage();
}

void UITouristTarget::ChangePage() {
    // The pool serves both pages, so the tiles of the last page go before the new ones are taken
    // by index from 0.
    feedLayoutPool->Clear();
    if (sendHomeMode) {
        const EntityCategorySettings* nobodys = nullptr;
        ElementOf<DragItemPrefab>(*feedLayoutPool, 0).Init(trainImage, nobodys, true);
    } else if (currentFeedTourist && currentFeedTourist->Quest()) {
        int index = 0;
        for (const QuestTask& task : currentFeedTourist->Quest()->Tasks)
            ElementOf<DragItemPrefab>(*feedLayoutPool, index++).ShowNeed(task);
    }
    feedPrompt->SetText((sendHomeMode ? sendHomePrompt : orderPrompt).Text());
    rewardList->GetObject().SetActive(!sendHomeMode);

    pagesIndicators->Clear();
    // The arrow is mirrored on the order page, so it points the other way there than on the page
    // for sending home.
    nextArrowImage->GetObject().SetLocalScale({sendHomeMode ? 1 : -1, 1, 1});
    ElementOf<SpriteToggle>(*pagesIndicators, 0).SetActive(!sendHomeMode);
    ElementOf<SpriteToggle>(*pagesIndicators, 1).SetActive(sendHomeMode);
}

void UITouristTarget::OnTileDragEnd(int, bool isCanceled) {
    // A drag may also end while no feed block is open, and then there is nobody to serve.
    if (isCanceled || !currentFeedTourist) return;
    if (!sendHomeMode) return PayOrder(*currentFeedTourist);
    currentFeedTourist->Leave(true);
    Close();
}

// The player may take his time over what is missing, so the tourist answers, and not this window.
void UITouristTarget::PayOrder(EntityTourist& tourist) {
    SharedOrder order = tourist.Quest();
    ITouristSpot* place = tourist.CurrentSpot();
    if (!order || !place) return;
    ItemList price = Item::Clones(QuestHelper::ToItems(order->Tasks));
    auto start = [&tourist, order, price, window = Ref<UITouristTarget>(this)] {
        // Payment may complete much later. If he has another order by then, is already staying, or
        // his spot is no attraction, the goods are given back instead of starting a job. The order
        // captured at the start is what his present quest is compared with.
        const bool stillWaits = tourist.Quest() == order && !tourist.Job()->GotJob() &&
                                dynamic_cast<ITouristTarget*>(tourist.CurrentSpot());
        if (!stillWaits) return void(PlayerItems::Current()->AddItems(price, nullptr, ProcessMethod::NoCheck));
        tourist.StartJob();
        if (window && window->IsOpened()) window->OnPaid(tourist);
    };
    Payment::Pay(price, {&tourist, start}, {}, place->ViewGameObject());
}

void UITouristTarget::OnPaid(EntityTourist& tourist) {
    // Runs before the mode changes, so the row already shows him staying when the places come
    // back. If tourist A is paid for while the block shows B, the block stays open for B.
    Refresh();
    // By now the block may be about somebody else.
    if (currentFeedTourist && currentFeedTourist != &tourist) return;
    currentFeedTourist = nullptr;
    modeSwitcher->SetMode(Mode::Places);
}
