#pragma once

class EntityBase;

// What the two ways of repairing, EntityRepairable and ComponentRepairable, and EntityUnlockable have in common.
namespace Repairs {

void Install();

// It is the local player's, and he is not away on a visit. Nothing else is started, paid or opened: a friend's farm is
// shown as it was saved, and his own isn't saved meanwhile.
bool IsAtHome(const EntityBase& entity);

}
