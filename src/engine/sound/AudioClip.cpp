/*
 * Finds recordings by name, reads their samples on demand and writes new ones as WAV files.
 * FindAsset makes sure only that the file exists; Data decodes it at the first need, and the
 * counts and lengths all go through Data. Samples are shared, so a player may outlast an Unload.
 */
#include "engine/sound/AudioClip.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

#include <SDL.h>

namespace Engine {

FIELDS(AudioClip)

static_assert(std::endian::native == std::endian::little, "Samples go to and from their files as they are");

static Disk::Path& ClipFolder() {
    static Disk::Path folder = Disk::ProgramFolder() / "sounds";
    return folder;
}

static Disk::Path ClipFile(std::string_view name) { return ClipFolder() / Format("{0}.wav", name); }

static std::shared_ptr<const AudioClip::Samples> ReadSamples(const Disk::Path& file) {
    // Must be set before loading: SDL then refuses a file whose data is cut short.
    SDL_SetHint(SDL_HINT_WAVE_TRUNCATION, "strict");
    SDL_AudioSpec format;
    Uint8* bytes;
    Uint32 size;
    if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size)) return nullptr;
    std::unique_ptr<Uint8, void (*)(Uint8*)> owned(bytes, SDL_FreeWAV);
    // At least one sample and a frequency above 0 must be there, as Voice divides by the frequency
    // and, when looping, by the length.
    if (format.format != AUDIO_S16LSB || format.channels != 1 || format.freq <= 0 || size < 2) return nullptr;
    auto* values = reinterpret_cast<const int16_t*>(bytes);
    // Copies the samples, since SDL's buffer is freed on return.
    return std::make_shared<AudioClip::Samples>(AudioClip::Samples{{values, values + size / 2}, format.freq});
}

AudioClip* AudioClip::FindAsset(std::string_view name) {
    static NameMap<Ref<AudioClip>> known;
    if (auto found = known.find(name); found != known.end() && found->second) return found->second;
    std::error_code unreadable;
    // Clips lie side by side in one folder, so a name with a slash is none. With the error code
    // given, a file that can't be examined counts as missing instead of throwing.
    if (name.find('/') != name.npos || !std::filesystem::exists(ClipFile(name), unreadable)) return nullptr;
    return known[std::string(name)] = &Assets::Keep(Make<AudioClip>(name));
}

void AudioClip::SetFolder(std::filesystem::path folder) { ClipFolder() = std::move(folder); }

std::string AudioClip::ToFile(std::span<const float> values, int frequency) {
    std::string file;
    auto put = [&](auto... numbers) { (file.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...); };
    const auto size = uint32_t(values.size() * 2);
    constexpr uint16_t plainSamples = 1, channels = 1, bytesEach = 2, bitsEach = 16;
    file += "RIFF";
    // The size of all that follows: 4 bytes for WAVE, 24 for the format with its header, 8 for the
    // header of the data, and the samples.
    put(size + 36);
    file += "WAVEfmt ";
    put(uint32_t(16), plainSamples, channels, uint32_t(frequency), uint32_t(frequency * bytesEach), bytesEach,
        bitsEach);
    file += "data";
    put(size);
    // 0.5 becomes 16384; Voice divides by the same 32768.
    for (float value : values) put(RoundTo<int16_t>(value * 32768));
    return file;
}

const std::shared_ptr<const AudioClip::Samples>& AudioClip::Data() {
    if (data || damaged) return data;
    data = ReadSamples(ClipFile(name));
    // Remembered apart from the samples, so a bad file isn't tried at each call, while an unloaded
    // good one is read again.
    damaged = !data;
    if (damaged) Log::Error(Format("The clip \"{0}\" is missing or damaged", name));
    return data;
}

int AudioClip::SampleCount() { return Data() ? int(data->values.size()) : 0; }
int AudioClip::Frequency() { return Data() ? data->frequency : 0; }
double AudioClip::Length() { return Data() ? double(SampleCount()) / Frequency() : 0; }

}
