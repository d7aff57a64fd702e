/*
 * Answers each tap on a landmark with a message. Init needs the map component, which brings the
 * taps, and throws without it.
 */
#include "entities/repair/EntityLocked.h"

#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityLocked, lockedMessage)

void EntityLocked::Init() {
    Base::Init();
    auto* map = GetData<ComponentMapObjectData>();
    if (!map) throw std::runtime_error(Format("The landmark {0} needs a map component", Name()));
    map->SetDraggable(false);
    map->OnSelectFirst.Add<&Self::OnTap>(this);
}

bool EntityLocked::OnTap(bool) {
    constexpr float messageSeconds = 1;
    // With a highest level of 50 it names 51. The entity's own message takes its place when there
    // is one.
    if (lockedMessage.empty()) SoaringText::ShowLocked(Name(), PlayerExperience::Maxlevel() + 1, messageSeconds);
    else SoaringText::Show(lockedMessage, messageSeconds);
    return true;
}
