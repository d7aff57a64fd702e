/*
 * Offers to finish the jobs of several queues at once, for gems or for a watched video. Offer
 * takes the queues and settles which of the two it is; Refresh then shows the count, price and
 * discount, and relies on that choice. A tap closes the window and goes on to SpeedUp with a copy
 * of the queues, after a video only with those whose job is still the same. SpeedUp pays and
 * finishes the jobs, then plays an effect over the entities, or opens the bank if the payment
 * fails.
 */
#include "windows/progress/MassSpeedUpOffer.h"

#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/effects/EffectsImplementation.h"
#include "services/ads/AdsVostek.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/PlayerItems.h"
#include "ui/windows/WindowBase.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(MassSpeedUpOffer, massSpeedupIcon, massSpeedupCount, massSpeedUpButton, videoSpeedUpButton, massPriceIcon,
       massPriceText, labelOffText, massSpeedupEffect, maxAddSpeedup)

namespace {

using Queues = MassSpeedUpOffer::Queues;

constexpr std::string_view VideoTag = "speedup";
constexpr float EffectDelay = 0.1f, LeastEffectRadius = 1, MostEffectRadius = 10;

std::vector<const GamePricing::IHandle*> HandlesOf(const Queues& queues) {
    std::vector<const GamePricing::IHandle*> handles;
    for (const ComponentJobQueueData* queue : queues) handles.push_back(queue);
    return handles;
}

// Null queues and destroyed entities are left out, so the result may be shorter than the list of
// queues.
std::vector<Ref<EntityBase>> EntitiesOf(const Queues& queues) {
    std::vector<Ref<EntityBase>> entities;
    for (const ComponentJobQueueData* queue : queues)
        if (queue && !queue->Entity()->IsDestroyed()) entities.push_back(queue->Entity());
    return entities;
}

// Not the window's routine: that is leaving, and would take the wait with it.
void PlayEffectOver(const std::vector<Ref<EntityBase>>& entities, const std::string& name) {
    if (entities.empty()) return;
    Vector3 centre{0};
    // Each position adds its share, which gives the mean. Two entities 10 apart have their centre
    // 5 from each, so the radius and the effect's scale are 5; a single one keeps the least radius
    // of 1.
    for (const EntityBase* entity : entities) centre += entity->Position() / float(entities.size());
    float radius = LeastEffectRadius;
    for (const EntityBase* entity : entities) radius = std::max(radius, glm::distance(entity->Position(), centre));

    // The values are captured by copy, because the call comes after this function has returned.
    auto play = [centre, name, scale = Vector3(std::min(radius, MostEffectRadius))] {
        if (Spawned<> effect = EffectsImplementation::SpawnEffect(centre, name)) effect->SetLocalScale(scale);
    };
    Delay::CallIn(Callback<>(play), EffectDelay);
}

}

void MassSpeedUpOffer::OnWake() {
    massSpeedUpButton->OnClick.Add<&MassSpeedUpOffer::OnPayClick>(this);
    videoSpeedUpButton->OnClick.Add<&MassSpeedUpOffer::OnVideoClick>(this);
}

// The result may be shorter than what was asked: with a video ready and a limit of 3, only the
// first 3 of 5 queues stay. It refers to the member, and so changes with the next offer.
const Queues& MassSpeedUpOffer::Offer(Queues asked) {
    queues = std::move(asked);
    byVideo = AdsVostek::RewardVideoReady(VideoTag);
    if (byVideo && std::ssize(queues) > maxAddSpeedup) queues.resize(size_t(maxAddSpeedup));
    massSpeedUpButton->GetObject().SetActive(!byVideo);
    videoSpeedUpButton->GetObject().SetActive(byVideo);
    return queues;
}

void MassSpeedUpOffer::ShowKind(const EntityData& kind) {
    massSpeedupIcon->SetSprite(kind.IconGUI ? kind.IconGUI : kind.icon);
}

void MassSpeedUpOffer::Refresh() {
    // Null and idle queues don't count. With fewer than two running jobs the offer hides, and its
    // texts stay as they were.
    const auto activeJobs = std::ranges::count_if(queues, [](auto& queue) { return queue && queue->GotJob(); });
    GetObject().SetActive(activeJobs > 1);
    if (activeJobs <= 1) return;

    const auto handles = HandlesOf(queues);
    const double price = byVideo ? 0 : GamePricing::SpeedUpPrice(handles);
    // The fraction becomes whole percent, cut off and not rounded: 0.125 shows as 12.
    const int percentOff = int(GamePricing::MassSpeedUpDiscount(handles) * 100);
    massSpeedupCount->SetText(Format("x{0}", activeJobs));
    shownPrice.Show(price, *massPriceIcon, *massPriceText);
    labelOffText->SetText(Language::Get("percent_off", percentOff));
    // The badge goes when the price is zero, as it is for a video, since there is nothing to take
    // a discount from.
    labelOffText->GetObject().Parent()->SetActive(price > 0);
}

void MassSpeedUpOffer::CloseWindow() { GetObject().GetComponentAbove<WindowBase>()->Close(); }

// Closing withdraws the offer, and comes first: the speed-up may open the window again.
void MassSpeedUpOffer::OnPayClick() {
    const Queues offered = queues;
    CloseWindow();
    SpeedUp(offered, false);
}

// While the video plays, jobs end and begin, and the window may close or turn to others.
void MassSpeedUpOffer::OnVideoClick() {
    if (queues.empty()) return;  // the window is leaving, and the video would earn nothing
    std::vector<Ref<EntityJob>> promised;
    // A null is kept for a missing queue, so that both lists have the same length and the answer
    // can compare them by index.
    for (ComponentJobQueueData* queue : queues) promised.push_back(queue ? queue->GetCurrentJob() : nullptr);

    auto onAnswer = [this, offered = queues, promised](bool watched) {
        // If the window has meanwhile been given other queues, it stays open; the promise for the
        // old ones is still kept below.
        if (queues == offered) CloseWindow();
        if (!watched) return SoaringText::ShowTag("ads_skipped");
        // Only a queue that still works on the promised job is finished for free. One that has
        // gone on to its next job is left out.
        Queues stillRunning;
        for (size_t i = 0; i < offered.size(); ++i)
            if (promised[i] && offered[i] && offered[i]->GetCurrentJob() == promised[i])
                stillRunning.push_back(offered[i]);
        SpeedUp(stillRunning, true);
    };
    AdsVostek::ShowRewardVideo({this, onAnswer}, VideoTag);
}

// Only a refused payment leads to the bank. The entities are gathered after the jobs are done, so
// one that was destroyed by then gets no effect.
void MassSpeedUpOffer::SpeedUp(const Queues& chosen, bool isFree) const {
    if (TrySpeedUp(chosen, isFree)) PlayEffectOver(EntitiesOf(chosen), massSpeedupEffect);
    else Payment::ShowBank(Item::GemID());
}

bool MassSpeedUpOffer::TrySpeedUp(const Queues& queues, bool forceFree) {
    const auto entities = EntitiesOf(queues);
    // Nothing left to finish counts as success: nothing is paid and the bank stays shut.
    if (entities.empty()) return true;
    const double price = forceFree ? 0 : GamePricing::SpeedUpPrice(HandlesOf(queues));
    // The gems are taken before any job is done, so a refusal leaves all queues as they were. A
    // price of zero skips the payment.
    if (price > 0 && !PlayerItems::Current()->RemoveItem(Item::GemID(), price, entities.front()->ViewGameObject()))
        return false;
    for (ComponentJobQueueData* queue : queues)
        if (queue) queue->DoCurrentJob();
    return true;
}
