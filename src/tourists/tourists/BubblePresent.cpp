#include "tourists/tourists/BubblePresent.h"

#include "engine/object/Fields.h"
#include "tourists/clickers/ClickerObjectAnimated.h"

FIELDS(BubblePresent, container)

void BubblePresent::OnWake() {
    Base::OnWake();
    if (container) container->OnCollectThis.AddOnce<&BubblePresent::OnCollected>(this);
}

// Not earlier: the container wakes after its bubble.
void BubblePresent::OnStart() {
    Base::OnStart();
    if (container && stack.empty()) container->Init();
}

void BubblePresent::ShowEffect(PlayerItems::EffectStack gains) {
    stack = std::move(gains);
    if (!container || !container->Collect()) PlayStack();
}

void BubblePresent::OnCollected() {
    constexpr float secondsUntilGains = 1, secondsAfterwards = 0.3f;
    for (PlayerItems::OnItemUpdateStack& gain : stack) gain.Object = &GetObject();
    CallTimeout([this] { PlayStack(); }, secondsUntilGains);
    CallTimeout([this] { Hide(); }, container->DestroyTimeout + secondsAfterwards);
}

void BubblePresent::PlayStack() {
    if (!stack.empty()) PlayerItems::EffectDelayExecute(std::exchange(stack, {}));
}

// Its carrier may be home before the gains have flown, and the counters wait for them.
void BubblePresent::OnDisable() {
    PlayStack();
    Base::OnDisable();
}
