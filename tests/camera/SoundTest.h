#pragma once

#include "camera/sound/Sound.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Mixer.h"
#include "support/PlayerTest.h"

// A table of the test's own sounds, a listener, and the mix in memory. The clips "a" to "d" are steady levels of
// 1/16, 2/16, 3/16 and 4/16 for half a second; "long" is 1/2 for ten; "tone" is a second at 441 Hz.
class SoundTest : public PlayerTest {
protected:
    static constexpr int Rate = Mixer::Rate, Half = Rate / 2;
    // A level in sixteenths, and for how many samples it holds.
    using Stretch = std::pair<int, int>;

    SoundTest() {
        HideData("tables/sounds");
        Data("tables/sounds/_folder.json", R"({ "AudioObjectPrefab": "sound/SoundObject" })");
        Data("tables/sounds/SFX/_folder.json", "{}");
        Data("tables/sounds/Music/_folder.json", "{}");
        AudioClip::SetFolder(clips.GetPath());
        for (int i = 0; i < 4; ++i) Clip(std::string(1, char('a' + i)), std::vector(Half, float(i + 1) / 16));
        Clip("long", std::vector(10 * Rate, 0.5f));
        std::vector<float> tone(Rate);
        for (int i = 0; i < Rate; ++i) tone[i] = 0.5f * std::sin((float(i % 100) + 0.5f) * 0.0628319f);
        Clip("tone", tone);
    }

    void Clip(const std::string& name, std::span<const float> values) {
        Disk::Write(clips.GetPath() / (name + ".wav"), AudioClip::ToFile(values, Rate));
    }
    // Sub-items are the names of clips, or objects. Plays may follow each other at once unless the members say else.
    void Entry(std::string_view name, std::vector<std::string> subItems, std::string_view members = "",
               std::string_view category = "SFX") {
        std::string list;
        for (const std::string& item : subItems)
            list += (item[0] == '{' ? item : R"({ "Clip": ")" + item + "\" }") + ",";
        std::string_view interval = members.find("MinTime") == members.npos ? R"("MinTimeBetweenPlayCalls": 0,)" : "";
        Data(Format("tables/sounds/{0}/{1}.json", category, name),
             Format(R"({ "id": {0}, "SubItems": [{1}], {2} {3} })", nextId++, list, interval, members));
    }
    static std::string Naming(std::string_view sound) {
        return Format(R"({ "SubItemType": "Item", "ItemModeAudioID": "{0}" })", sound);
    }
    void Listen() { Build(R"({ "parts": ["AudioListener"] })"); }

    // The left side, from the last call on.
    std::vector<float> TakeMix() {
        std::vector<float> left;
        for (size_t i = 0; i < recording.stereo.size(); i += 2) left.push_back(recording.stereo[i]);
        recording.stereo.clear();
        return left;
    }
    // Without the silence at the end.
    std::vector<Stretch> TakeStretches() {
        std::vector<Stretch> stretches;
        for (float value : TakeMix())
            if (int level = RoundTo(value * 16); !stretches.empty() && stretches.back().first == level)
                ++stretches.back().second;
            else stretches.push_back({level, 1});
        if (!stretches.empty() && stretches.back().first == 0) stretches.pop_back();
        return stretches;
    }
    float Level() const { return recording.stereo.end()[-2]; }
    static size_t LiveCount() { return AudioObject::Live().size(); }

    Disk::TemporaryFolder clips;
    Mixer::Recording recording;

private:
    int nextId = 0;
};
