/*
 * Completes an objective the first time one of the current player's tourists books a spot that is
 * also a tourist target. The booking event, subscribed to in StartListening, leads to
 * OnSpotBooked, which filters it and sets isComplete, the flag that GetObjectivesInfo passes on.
 */
#include "game_steps/tourists/QuestLogicTouristSend.h"

#include "camera/ExShow.h"
#include "core/ExIcons.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"

FIELDS(QuestLogicTouristSend)
CONSTANTS(QuestLogicTouristSend, Name, Description)

void QuestLogicTouristSend::StartListening() {
    heard.To<&QuestLogicTouristSend::OnSpotBooked>(EntityTouristController::OnSpotBooked);
}

// A load books anew for those who are inside, and a friend's tourists are sent by nobody.
void QuestLogicTouristSend::OnSpotBooked(EntityTourist& tourist, ITouristSpot& spot) {
    if (!dynamic_cast<ITouristTarget*>(&spot) || !Player::IsCurrent(tourist.GetPlayer())) return;
    if (isComplete || tourist.Controller()->IsLoading()) return;
    // Set before Complete(), so that a further booking raised while completing is turned away by
    // the check above.
    isComplete = true;
    Complete();
    OnProgressUpdate();
}

std::optional<QuestActions::Objective> QuestLogicTouristSend::GetObjectivesInfo() {
    return QuestActions::Objective(this, Language::Get("QuestLogicSend"), ExIcons::GetSprite(Icons::people),
                                   isComplete);
}

void QuestLogicTouristSend::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    EntityBase* shown =
        farm ? farm->GetEntity<EntityTourist>([](EntityTourist& tourist) { return tourist.Quest() != nullptr; })
             : nullptr;
    // Still null here when there is no farm or when none of its tourists has a quest.
    if (!shown) shown = EntityTouristController::Current();
    if (shown) ExShow::ShowObject(OwnerActions(), shown);
}
