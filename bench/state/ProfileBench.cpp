/*
 * Times the saving and the loading of a farm of 1,200 entities, and zlib's work on the same text
 * for comparison. LargeFarm sets the stage in its constructor: a temporary save folder, a kind of
 * entity made for this, the player, the entities and a first save, which the loading benchmark
 * then reads. Workshop is that kind of entity. The scenes are unloaded when the farm goes.
 */
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"
#include "engine/system/Random.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityDatabase.h"
#include "state/player/Player.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/Secrets.h"

#include <benchmark/benchmark.h>
#include <zlib.h>

namespace bench {

// It saves about as much as a building with a job.
class Workshop : public EntityBase {
    OBJECT(Workshop, EntityBase)
public:
    // The keys must agree with those in Deserialize, where a value that isn't found becomes 0
    // without an error. The members c and l of the job aren't read back and only add to the text.
    JsonObject Serialize() override {
        JsonObject json = EntityBase::Serialize();
        json.Set("place", JsonObject{{"x", place.x}, {"z", place.y}});
        json.Set("job", JsonObject{{"n", product}, {"c", 1.0}, {"t", end}, {"l", 120}});
        return json;
    }
    void Deserialize(const JsonObject& json) override {
        EntityBase::Deserialize(json);
        place = {json.GetObject("place").Get("x", 0.f), json.GetObject("place").Get("z", 0.f)};
        product = json.GetObject("job").Get("n", 0);
        end = json.GetObject("job").Get("t", int64_t(0));
    }

private:
    // Places lie on a grid of halves: a draw of 37 gives 18.5.
    Vector2 place{Random::Range(0, 200) / 2.f, Random::Range(0, 200) / 2.f};
    int product = Random::Range(900, 930);
    int64_t end = 63'885'672'000 + Random::Range(0, 100'000);
};
FIELDS(Workshop)

// A saved profile of 1,200 entities, on the real disk.
class LargeFarm {
public:
    LargeFarm() {
        // The folder is switched before the preferences are read, so that they belong to the
        // temporary one.
        Disk::SetSaveFolder(saves.GetPath());
        Preferences::Reload();
        Secrets::Put(PlayerProfile::SoleSecret, "only-for-measuring");
        // The class is named by text here, so a new name for Workshop or its namespace must be
        // entered here too.
        DataFiles::Put("tables/entities/bench_workshop.json", R"({ "id": 30000, "behaviour": "bench::Workshop" })");
        Assets::Clear();  // another benchmark may have opened the table without that kind
        Templates::Instantiate("Players");
        Load();
        for (int i = 0; i < 1200; ++i) EntityBase::Create(EntityDatabase::Instance()["bench_workshop"], {});
        // Without this save the loading benchmark would have no entities to read, so a failure
        // ends the run.
        if (!Player::Current()->Save(true)) throw std::runtime_error("The farm was not saved");
    }
    ~LargeFarm() { Scenes::UnloadAll(); }

    // Up to the end of the load; the views come over the frames after it.
    static void Load() {
        // The load moves on only as frames run, and the handle turns false at its end.
        for (RoutineHandle load = Player::Current()->Load(); load;) FrameLoop::Run(1.0 / 60);
    }
    static std::string Text() {
        std::string text;
        for (const auto& [key, section] : Player::GetLastLoadedProfile()) text += section;
        return text;
    }

private:
    Disk::TemporaryFolder saves;
};

static void SaveProfileOf1200Entities(benchmark::State& state) {
    LargeFarm farm;
    for (auto _ : state) Player::Current()->Save(true);
}
// In real time, since waiting for the disk costs no processor time.
BENCHMARK(SaveProfileOf1200Entities)->Unit(benchmark::kMillisecond)->UseRealTime();

static void LoadProfileOf1200Entities(benchmark::State& state) {
    LargeFarm farm;
    for (auto _ : state) {
        // Within the timed loop, so it counts in the result along with the load.
        Preferences::Reload();
        LargeFarm::Load();
    }
}
BENCHMARK(LoadProfileOf1200Entities)->Unit(benchmark::kMillisecond);

static void CompressThatProfilesTextAlone(benchmark::State& state) {
    LargeFarm farm;
    std::string text = LargeFarm::Text();
    // The most that zlib can need for a text of this length, so compress2 doesn't run out of room.
    std::vector<Bytef> packed(compressBound(text.size()));
    for (auto _ : state) {
        // compress2 takes this as the room it has and overwrites it with the packed length, so it
        // is set anew each time.
        uLongf size = packed.size();
        compress2(packed.data(), &size, reinterpret_cast<const Bytef*>(text.data()), text.size(), 3);
    }
    state.counters["KB"] = double(text.size()) / 1024;
}
BENCHMARK(CompressThatProfilesTextAlone)->Unit(benchmark::kMillisecond);

}
