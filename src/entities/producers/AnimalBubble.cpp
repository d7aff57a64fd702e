/*
 * Moves one bubble around the animals of a yard. Check picks the next animal with an icon, and
 * Visit shows the bubble there for a few seconds while UpdatePosition keeps it in place. They
 * share currentAnimal, which is set while a visit listens to the animal's queue; HideEarly clears
 * it, and Visit reads that as a sign that the bubble has already been told to hide.
 */
#include "entities/producers/AnimalBubble.h"

#include "camera/bubbles/BubbleNode.h"
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "entities/producers/EntityYard.h"
#include "state/player/Player.h"

FIELDS(AnimalBubble, image, MyTransform, MyAnimation)

namespace {

constexpr float firstWaitMin = 2, firstWaitMax = 5, delayDuration = 3, pauseMin = 8, pauseMax = 12;
constexpr int64_t minSkipGlobal = 10;

Wait Pause() { return Seconds(Random::Range(pauseMin, pauseMax)); }

// None for an animal that has nothing to say.
Sprite* IconOf(const EntityAnimal* animal) {
    if (!animal || !animal->GetBubbleNode()) return nullptr;
    const ComponentJobQueueData& queue = *animal->Jobs();
    const ItemCraftData* recipe = queue.RecipeList.empty() ? nullptr : queue.RecipeList.front().Get();
    if (!recipe || Player::Current()->Level() < recipe->Level) return nullptr;
    // The order matters: a waiting product is shown even if another job runs, and a running job
    // alone shows nothing. Otherwise the animal is hungry, and the icon is that of the first
    // component, or of the product if the recipe has none.
    if (queue.GotDrop()) return queue.Settings().CollectorImage();
    if (queue.GotJob()) return nullptr;
    return (recipe->Components.empty() ? recipe->Item : recipe->Components.front()).Icon();
}

}

void AnimalBubble::Init(EntityYard* yard) {
    currentYard = yard;
    // A bubble that is not active yet leaves the start to OnEnable; one enabled before it had a
    // yard has seen its Check end at once, and needs this new one.
    if (IsActiveAndEnabled()) StartRoutine(checking, Check());
}

void AnimalBubble::OnEnable() {
    Bubble::OnEnable();
    StartRoutine(checking, Check());
}

void AnimalBubble::OnDisable() {
    Unsubscribe();
    StopAllRoutines();
    Bubble::OnDisable();
}

Routine AnimalBubble::Check() {
    // A restart may cut a visit short, so its listener, its following and its visible bubble are
    // cleared first.
    Unsubscribe();
    following.Stop();
    MyTransform->SetActive(false);
    if (!currentYard) co_return;
    co_await Seconds(Random::Range(firstWaitMin, firstWaitMax));

    for (std::vector<Ref<EntityAnimal>> herd; currentYard;) {
        // A copy, because the routine sleeps between animals and the yard's list may change
        // meanwhile.
        herd = currentYard->Units();
        bool visitedAny = false;
        for (const Ref<EntityAnimal>& animal : herd) {
            while (Clocks::Time() < minSkipGlobal) co_await Pause();
            Sprite* icon = currentYard ? IconOf(animal) : nullptr;
            if (!icon) continue;
            visitedAny = true;
            co_await Visit(animal, icon);
            co_await Pause();
        }
        // Without this wait, a herd that is empty or has nothing to show would keep the loop
        // running without ever yielding.
        if (!visitedAny) co_await Pause();
    }
}

Routine AnimalBubble::Visit(Ref<EntityAnimal> animal, Ref<Sprite> icon) {
    Subscribe(*animal->Jobs());
    ShowBubble(icon, animal->GetBubbleNode()->GetObject());
    co_await Seconds(delayDuration);

    following.Stop();
    // After HideEarly this is empty and the clip is not played a second time.
    if (currentAnimal) {
        Unsubscribe();
        MyAnimation->Play("Hide");
        co_await Seconds(MyAnimation->Length("Hide"));
    }
    MyTransform->SetActive(false);
}

void AnimalBubble::ShowBubble(Sprite* icon, SceneObject& anchor) {
    MyTransform->SetActive(true);
    image->SetSprite(icon);
    StartRoutine(following, UpdatePosition(&anchor));
    OnYardNotification(*currentYard);
    MyAnimation->Play("Show");
}

Routine AnimalBubble::UpdatePosition(Ref<SceneObject> anchor) {
    while (anchor) {
        MyTransform->SetPosition(anchor->Position());
        co_await EndOfFrame();
    }
}

void AnimalBubble::Subscribe(ComponentJobQueueData& queue) {
    currentAnimal = &queue;
    // The bubble ends early with what it asks for: the claiming of the product if one waits,
    // otherwise the start of production.
    if (queue.GotDrop()) heard.To<&Self::HideEarly>(queue.OnDropsClaimed);
    else heard.To<&Self::HideEarly>(queue.OnProduceBegin);
}

void AnimalBubble::Unsubscribe() {
    currentAnimal = nullptr;
    heard.Stop();
}

void AnimalBubble::HideEarly() {
    if (BubbleVisible()) MyAnimation->Play("Hide");
    Unsubscribe();
}
