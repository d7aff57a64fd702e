// synth OUT: makes the clips that the files of data/tables/sounds describe, those that have changed, one WAV each in
// OUT. A broken one is reported and left out; the game then reports it as missing.
#include "SynthClip.h"
#include "engine/object/Codec.h"
#include "engine/sound/AudioClip.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

namespace fs = std::filesystem;

// Gathers the clips of all tables under one set of names. A name used twice, even in different
// tables, throws and so ends the run before any clip is made.
static NameMap<JsonValue> FindRecipes() {
    NameMap<JsonValue> recipes;
    for (const std::string& path : DataFiles::List("tables/sounds"))
        for (const auto& [name, recipe] : DataFiles::Read(path)["Clips"].AsObject()) {
            // The name becomes a file directly in OUT, and the clean-up in main looks into no
            // folders below it.
            if (name.find('/') != name.npos)
                throw std::runtime_error(Format("{0}: a name with a slash", recipe.Place()));
            if (auto [other, isNew] = recipes.emplace(name, recipe); !isNew)
                throw std::runtime_error(
                    Format("{0}: the clip \"{1}\" is also at {2}", recipe.Place(), name, other->second.Place()));
        }
    return recipes;
}

// Reading may log errors without throwing, so the count before and after tells whether the recipe
// was sound; if it grew, nothing is rendered or written. False means that the clip gets no stamp.
static bool MakeClip(const JsonValue& recipe, const fs::path& file) try {
    const int errors = Log::ErrorCount();
    SynthClip clip;
    DataReader reader;
    ReadInto(clip, recipe, reader);
    return Log::ErrorCount() == errors && Disk::Write(file, AudioClip::ToFile(clip.Render(), SynthLayer::Rate));
} catch (const std::exception& failure) {
    Log::Error(Format("{0}: {1}", recipe.Place(), failure.what()));
    return false;
}

int main(int count, char** arguments) try {
    if (count != 2) throw std::runtime_error("usage: synth OUT");
    const fs::path out = arguments[1], index = out / "index.json";
    const JsonObject before = JsonObject::FromJson(Disk::Read(index).value_or(""));
    // Another synthesiser makes everything anew.
    const std::string tool = ToText(int64_t(fs::last_write_time("/proc/self/exe").time_since_epoch().count()));

    JsonObject stamps;
    for (const auto& [name, recipe] : FindRecipes()) {
        // Covers the tool and the recipe's JSON, so a change to one clip leaves the others in its
        // table alone.
        const std::string stamp = ToText(std::hash<std::string>()(tool + recipe.ToJson()));
        const fs::path file = out / (name + ".wav");
        // An unchanged clip whose file exists skips MakeClip. One that fails has no stamp, so it
        // is tried again next time, and its former WAV is removed below.
        if ((before[name].AsText() == stamp && fs::exists(file)) || MakeClip(recipe, file)) stamps.Set(name, stamp);
    }
    // Writes the index only when it differs. If that fails, the run ends before any old clip is
    // removed.
    if ((!before || stamps.ToJson() != before.ToJson()) && !Disk::Write(index, stamps.ToJson())) return 1;
    for (const fs::path& file : fs::directory_iterator(out))
        if (file.extension() == ".wav" && !stamps.Has(file.stem().native())) fs::remove(file);
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
