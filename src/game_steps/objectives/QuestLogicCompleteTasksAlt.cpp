/*
 * Lets the base class act when FindSource finds somebody; otherwise the entity of AltTarget is
 * shown, with a soaring text if a tag is assigned. When the player has no such entity, the call
 * does nothing at all.
 */
#include "game_steps/objectives/QuestLogicCompleteTasksAlt.h"

#include "camera/ExShow.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(QuestLogicCompleteTasksAlt, AltTarget, altTargetTag)
CONSTANTS(QuestLogicCompleteTasksAlt, Name)

void QuestLogicCompleteTasksAlt::Show() {
    if (FindSource()) return Base::Show();
    const PlayerEntities* farm = PlayerEntities::Current();
    EntityBase* other = farm && AltTarget ? farm->GetEntity(AltTarget.Get()) : nullptr;
    if (!other) return;
    ExShow::ShowObject(OwnerActions(), other);
    if (altTargetTag.IsAssigned()) SoaringText::ShowTag(altTargetTag.tag);
}
