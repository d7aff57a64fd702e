/*
 * Hides its object before a player is loaded, and after the load either shows it at once or waits
 * for the condition's unlock event. Waking subscribes to both load events and catches up on a load
 * already under way. Activating, deactivating and destroying all go through Deinit, which ends the
 * wait for the unlock.
 */
#include "presentation/behaviours/ConditionVisible.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"
#include "presentation/effects/EffectsImplementation.h"
#include "state/conditions/UnlockConditionPlayer.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"

FIELDS(ConditionVisible, Conditions, EffectOnEnable)

void ConditionVisible::OnWake() {
    Player::OnBeforeLoad.AddOnce<&ConditionVisible::Deactivate>(this);
    Player::OnAfterLoaded.AddOnce<&ConditionVisible::Init>(this);
    Player* player = Player::Active();
    if (!player) return;
    // A component that wakes late has missed these events and calls the handlers itself. Once
    // loading is done both run, in the order of the events: first hide, then decide.
    if (player->LoadingPhase() >= Player::LoadPhase::BeforeLoad) Deactivate(*player, true);
    if (player->LoadingPhase() >= Player::LoadPhase::AfterLoad) Init(*player, true);
}

void ConditionVisible::Init(Player&, bool) {
    const bool holds = UnlockConditionPlayer::Init(Conditions, Player::Current());
    GetObject().SetActive(holds);
    // The waiting branch needs a condition, so without one the check has to report true.
    if (holds) Activate();
    else Conditions->OnUnlocked.AddOnce<&ConditionVisible::Activate>(this);
}

void ConditionVisible::Activate() {
    // Unsubscribes first, so that a later unlock can't activate it a second time for the same
    // load.
    Deinit();
    GetObject().SetActive(true);
    if (!EffectOnEnable.empty() && GetComponent<Frame>()) PlayEffect();
}

void ConditionVisible::Deactivate(Player&, bool) {
    Deinit();
    GetObject().SetActive(false);
}

void ConditionVisible::Deinit() {
    if (!Conditions) return;
    Conditions->OnUnlocked.Remove<&ConditionVisible::Activate>(this);
    Conditions->Unsubscribe();
}

void ConditionVisible::PlayEffect() {
    constexpr float seconds = 2;
    // In a row or column it has no place yet.
    Layout::Update();
    const Camera* camera = GUIManager::GetCamera();
    // The widget's centre becomes a fraction of the screen: (960, 540) on 1920 by 1080 gives a
    // shift of (0.5, 0.5). Without a camera there is no shift.
    const Vector2 shift = camera ? GetComponent<Frame>()->GetRect().Center() / Vector2(camera->PixelSize()) : Vector2();
    EffectsImplementation::SpawnEffect(GetObject().Position() + Vector3(shift, 0), EffectOnEnable, seconds);
}
