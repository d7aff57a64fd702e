#include "game_steps/control/TutorialActionCtrl.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionCtrl, Restrictions, Permissions, AllowTargets, AllowUITargets)
CONSTANTS(TutorialActionCtrl, Name)

void TutorialActionCtrl::Begin() {
    if (const Object* key = TargetsKey()) Restrict(*key);
    Complete();
}

// The lists are read through their keeper, since a generated step is gone long before the run ends.
void TutorialActionCtrl::Restrict(const Object& key) const {
    const auto keeper = Ref<ITutorialStageController>::FromId(key.Id());
    InputRestrictions::ObjectSource widgets;
    InputRestrictions::GetterSource entities;
    if (AllowUITargets) widgets = [keeper] { return keeper->UITargets(); };
    if (AllowTargets)
        entities = [keeper] { return InputRestrictions::Getters(keeper->Targets().begin(), keeper->Targets().end()); };
    InputRestrictions::Block(&key, Restrictions);
    InputRestrictions::Allow(&key, Permissions, std::move(widgets), std::move(entities));
}
