#include "game_steps/control/TutorialActionCtrl.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionCtrl, Restrictions, Permissions, AllowTargets, AllowUITargets)
CONSTANTS(TutorialActionCtrl, Name)

namespace {

double taken = -INFINITY;

// The finger that comes down as a script takes the view was on its way before, to something else.
bool IsMeantNow() {
    constexpr double reachSeconds = 0.35;
    return Clock::Now() >= taken + reachSeconds;
}

}

void TutorialActionCtrl::Begin() {
    const bool wasFree = !InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks);
    if (const Object* key = TargetsKey()) Restrict(*key);
    if (wasFree && InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks)) {
        taken = Clock::Now();
        GameCamera::OnClickValidate.AddOnce<&IsMeantNow>();
    }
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
