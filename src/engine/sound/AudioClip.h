#pragma once

#include "engine/object/Type.h"

namespace Engine {

// A recording of one channel, named after its file among those that the build makes. It is read when first needed.
class AudioClip : public Object {
    OBJECT(AudioClip, Object)
public:
    struct Samples {
        std::vector<int16_t> values;
        int frequency = 0;
    };

    explicit AudioClip(std::string_view name) : name(name) {}
    // Null when there is no such file.
    static AudioClip* FindAsset(std::string_view name);
    static void SetFolder(std::filesystem::path folder);
    // The bytes of a clip's file, from values between -1 and 1.
    static std::string ToFile(std::span<const float> values, int frequency);

    const std::string& Name() const { return name; }
    std::string LogName() const override { return name; }
    // All three are 0 for a damaged one.
    int SampleCount();
    int Frequency();
    double Length();

    // Null for a damaged one, which is logged once.
    const std::shared_ptr<const Samples>& Data();
    // Voices that are playing it keep their share until they are given another clip.
    void Unload() { data.reset(); }

private:
    std::string name;
    std::shared_ptr<const Samples> data;
    bool damaged = false;
};

}
