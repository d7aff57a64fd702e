/*
 * Times reading and writing one generated profile, with the game's own JSON classes and with
 * nlohmann's. Profile builds the text once and keeps it, and Measure prepares the heap and repeats
 * the work it is handed. The writing benchmarks parse the text while their lambda is made, so the
 * parsing isn't timed.
 */
#include "engine/system/Json.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <nlohmann/json.hpp>

namespace bench {

// All values follow from the number, so each run measures the same text. Number 7 gets 1 + 7 % 5 =
// 3 jobs, 7 % 3 = 1 drop and the position x = 7.5, z = 0.
static JsonObject MakeEntity(int number) {
    JsonArray jobs, drops;
    for (int i = 0; i < 1 + number % 5; ++i)
        jobs.Add(JsonObject{{"id", 100 + i}, {"c", 1.0 + i}, {"t", 63'885'672'000 + number * 37 + i}, {"l", 120}});
    for (int i = 0; i < number % 3; ++i) drops.Add(JsonObject{{"id", 700 + i}, {"c", 2.5}});
    JsonObject position{{"x", float(number % 60) + 0.5f}, {"z", float(number / 60)}};
    return {{"eId", number * 2},
            {"sId", number % 90},
            {"st", "PRODUCE"},
            {"n", Format("building_{0}", number % 90)},
            {"MAP", JsonObject{{"p", position}, {"f", number % 2 == 0}}},
            {"JOB", JsonObject{{"jb", jobs}, {"dr", drops}, {"sl", 3}}}};
}

// 1,200 entities, about 330 KB.
static const std::string& Profile() {
    static const std::string text = [] {
        JsonArray entities;
        for (int number = 0; number < 1200; ++number) entities.Add(MakeEntity(number));
        return JsonObject{{"lvl", 24}, {"en", entities}}.ToJson();
    }();
    return text;
}

static void Measure(benchmark::State& state, const auto& work) {
    // Or the heap goes back to the system after each round, and page faults are what is measured.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    // Blocks from this size on may get a mapping of their own, which goes back to the system as
    // soon as they are freed. The text stays far below it.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    state.SetLabel(Format("{0} KB", Profile().size() / 1000));
    for (auto _ : state) benchmark::DoNotOptimize(work());
}

static void JsonReadOurs(benchmark::State& state) {
    Measure(state, [] { return JsonObject::FromJson(Profile()); });
}
BENCHMARK(JsonReadOurs)->Unit(benchmark::kMillisecond);

static void JsonReadNlohmann(benchmark::State& state) {
    Measure(state, [] { return nlohmann::json::parse(Profile()); });
}
BENCHMARK(JsonReadNlohmann)->Unit(benchmark::kMillisecond);

static void JsonWriteOurs(benchmark::State& state) {
    Measure(state, [profile = JsonObject::FromJson(Profile())] { return profile.ToJson(); });
}
BENCHMARK(JsonWriteOurs)->Unit(benchmark::kMillisecond);

static void JsonWriteNlohmann(benchmark::State& state) {
    Measure(state, [profile = nlohmann::json::parse(Profile())] { return profile.dump(); });
}
BENCHMARK(JsonWriteNlohmann)->Unit(benchmark::kMillisecond);

}
