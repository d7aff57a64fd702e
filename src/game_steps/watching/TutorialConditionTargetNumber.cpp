#include "game_steps/watching/TutorialConditionTargetNumber.h"

#include "engine/object/Fields.h"

FIELDS(TutorialConditionTargetNumber, CountTargets, CountUITargets, CheckType, Value)
CONSTANTS(TutorialConditionTargetNumber, Name)

static bool Compare(int64_t count, TutorialConditionTargetNumber::Kind kind, int value) {
    using enum TutorialConditionTargetNumber::Kind;
    switch (kind) {
    case Less: return count < value;
    case More: return count > value;
    case Equal: return count == value;
    case LessEqual: return count <= value;
    case MoreEqual: return count >= value;
    }
    return false;
}

void TutorialConditionTargetNumber::Begin() {
    const int64_t count = (CountTargets ? std::ssize(Targets()) : 0) + (CountUITargets ? std::ssize(UITargets()) : 0);
    if (Compare(count, CheckType, Value)) Complete();
}
