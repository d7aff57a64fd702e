/*
 * Turns a tap on the repaired letterbox into a call to Santa, and shows a text when he doesn't
 * exist or his Call fails.
 */
#include "seasonal/winter/SantaLetterbox.h"

#include "engine/object/Fields.h"
#include "seasonal/winter/EntitySanta.h"
#include "state/entities/PlayerEntities.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(SantaLetterbox)

void SantaLetterbox::Init() {
    Base::Init();
    map->OnSelectFirst.Add<&Self::OnTap>(this);
}

bool SantaLetterbox::OnTap(bool isOwn) {
    // Returning false leaves the tap unhandled.
    if (!isOwn || !IsRepaired()) return false;
    auto* santa = Controller()->GetEntity<EntitySanta>();
    if (!santa || !santa->Call()) SoaringText::ShowTag("santa_away");
    return true;
}
