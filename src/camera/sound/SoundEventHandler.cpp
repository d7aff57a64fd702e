/*
 * Lets the events of a clip start and stop a sound by method name, and holds on to the latest play
 * so that it can be stopped. The hold is dropped when that play is stopped or reports its end, and
 * both ways take the end callback off again.
 */
#include "camera/sound/SoundEventHandler.h"

#include "camera/sound/Sound.h"
#include "camera/sound/SoundManager.h"
#include "engine/object/Fields.h"

FIELDS(SoundEventHandler, preventOverlap, remainOnDestroy)

// By hand, since an event may leave the fade out.
static bool CallStopSound(Object& target, std::span<const CallArgument> given, CallArgument*) {
    float fade = -1;
    // An argument of index 0 is passed over like a missing one, so the fade stays -1. One that
    // can't be taken as a number fails the call.
    if (!given.empty() && given[0].index() != 0 && !TakeArgument(given[0], fade)) return false;
    static_cast<SoundEventHandler&>(target).stopSound(fade);
    return true;
}
static const TypeRegistration soundEventMethods{
    SoundEventHandler::StaticType(),
    std::initializer_list<MethodInfo>{MakeMethod<SoundEventHandler, &SoundEventHandler::playSound>("playSound"),
                                      {"stopSound", 1, false, CallStopSound},
                                      {"stopPermanent", 1, false, CallStopSound}}};

void SoundEventHandler::playSound(std::string_view soundID) {
    if (!SoundManager::Sfx() || soundID.empty()) return;
    if (preventOverlap) stopSound();
    player = Sound::Play(soundID, GetObject());
    if (player && !remainOnDestroy) player->completelyPlayedDelegate.AddOnce<&SoundEventHandler::OnSoundEnded>(this);
}

void SoundEventHandler::stopSound(float fade) {
    // Emptied before the stop, so that whatever the stop sets off finds no player here.
    AudioObject* playing = std::exchange(player, nullptr);
    if (!playing) return;
    playing->completelyPlayedDelegate.Remove<&SoundEventHandler::OnSoundEnded>(this);
    playing->stopAfterFadeOut = fade > 0;
    playing->Stop(fade > 0 ? fade : -1);
}

void SoundEventHandler::OnSoundEnded(AudioObject& finished) {
    finished.completelyPlayedDelegate.Remove<&SoundEventHandler::OnSoundEnded>(this);
    // Where sounds overlap, the end of an earlier one must not lose the latest.
    if (player == &finished) player = nullptr;
}
