#include "quests/steps/TutorialActionExecuteOnEnd.h"

#include "engine/object/Fields.h"
#include "quests/steps/Tutorial.h"
#include "state/player/Player.h"

FIELDS(TutorialActionExecuteOnEnd, Actions)
CONSTANTS(TutorialActionExecuteOnEnd, Name)

// By the root's Id.
static std::map<uint64_t, Ref<Tutorial>> Registered;

static void HandOver(ITutorialStageController& root) {
    root.OnStopEvent.Remove<&HandOver>();
    auto entry = Registered.extract(root.Root()->Id());
    // A load stops every quest stage; what the old profile's would hand over must not run in the new one.
    if (Player::Current() && Player::Current()->LoadingPhase() == Player::LoadPhase::BeforeDeserialize) return;
    if (entry && entry.mapped()) entry.mapped()->Begin();
}

void TutorialActionExecuteOnEnd::Begin() {
    std::erase_if(Registered, [](const auto& entry) { return !Ref<Object>::FromId(entry.first); });
    if (TutorialBase* root = Root()) {
        root->OnStopEvent.AddOnce<&HandOver>();
        Registered[root->Id()] = Actions;
    }
    Complete();
}
