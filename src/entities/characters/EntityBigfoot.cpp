/*
 * Turns a citizen into a lasting figure without orders, whose tap opens the roulette window when
 * he is at home.
 */
#include "entities/characters/EntityBigfoot.h"

#include "engine/object/Fields.h"
#include "entities/repair/Repairs.h"
#include "side_features/roulette/UIRoulette.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityBigfoot)

static constexpr uint8_t BigfootClickPriority = 5;

void EntityBigfoot::Init() {
    Base::Init();
    // After the base, whose Init makes him temporary. This also keeps OnStateChanged from turning
    // NONE into QUEST for him.
    SetTemporary(false);
    map->IsClickableSet(this, true, BigfootClickPriority);
    map->OnSelectFirst.Add<&EntityBigfoot::OnTap>(this);
}

// A friend's can't be used: the wheel would be the visitor's own.
bool EntityBigfoot::OnTap(bool) {
    if (!Repairs::IsAtHome(*this)) return true;
    auto* wheel = WindowBase::Open<UIRoulette>();
    if (wheel && !wheel->IsOpened()) SoaringText::ShowTag("wheel_broken");
    return true;
}
