/*
 * Listens to the camera's clicks from its start on. For an allowed one it moves first, then plays
 * the particles there and asks for the sound at half volume.
 */
#include "presentation/effects/TapEffects.h"

#include "camera/GameCamera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"

FIELDS(TapEffects, effect, sound)

void TapEffects::OnStart() { GameCamera::OnClick.AddOnce<&TapEffects::OnClick>(this); }

void TapEffects::OnClick(bool clicksAllowed) {
    constexpr float volume = 0.5f;
    if (!clicksAllowed) return;
    GetObject().SetPosition(GameCamera::PointMouse());
    if (effect) effect->Play();
    AudioController::Play(sound, volume);
}
