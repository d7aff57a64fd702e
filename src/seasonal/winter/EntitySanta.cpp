#include "seasonal/winter/EntitySanta.h"

#include "engine/object/Fields.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "quests/orders/Tasks.h"

FIELDS(EntitySanta)

void EntitySanta::Init() {
    Base::Init();
    SetTemporary(false);
}

bool EntitySanta::CanTakeQuest() const { return !isCompleting && !Quest() && OrderBook().GotPremade(Generator()); }

// What holds him still gives him an order, and the book would make one up.
EntityState EntitySanta::OnStateChanged(EntityState asked) {
    const EntityState taken = Base::OnStateChanged(asked);
    const bool hasNothingToAsk = !Quest() && !OrderBook().GotPremade(Generator());
    return ViewObject() && taken == EntityState::ATTACK && hasNothingToAsk ? EntityState::IDLE : taken;
}

// The position that he frees calls in whoever may come, and he is to stay as he is.
void EntitySanta::CompleteQuest(bool isCanceled) {
    isCompleting = true;
    Finally completed([this] { isCompleting = false; });
    Base::CompleteQuest(isCanceled);
    CustomerSpawner::FreePosition(*this, false);
    StateChange(EntityState::IDLE);
}

// He takes his order anew, once his quest goes on. A token with each load would bring the others in for nothing.
void EntitySanta::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    TakeQuestAnew(/*withToken*/ false);
    SetQuest(nullptr);
}
