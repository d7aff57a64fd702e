/*
 * Keeps the enabled listeners in the order of their enabling, so that when the first goes, the
 * next takes over.
 */
#include "engine/sound/AudioListener.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(AudioListener)

static std::vector<AudioListener*> listeners;

AudioListener* AudioListener::Current() { return listeners.empty() ? nullptr : listeners.front(); }
void AudioListener::OnEnable() { listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(listeners, this); }

}
