/*
 * Adds entity kinds to the test's data, and makes PlayerTest's ways of loading wait until no
 * entity is loading any more. Lookups pass through Required, which turns a missing kind or entity
 * into an exception that names it, so a test stops there instead of going on with null.
 */
#include "support/EntityTest.h"

#include "engine/system/Clock.h"
#include "engine/system/DataFiles.h"

template <class T> static T& Required(T* found, std::string_view problem, std::string_view kind) {
    if (!found) throw std::runtime_error(Format(problem, kind));
    return *found;
}

int EntityTest::EntityKind(std::string_view path, std::string_view json) {
    // The slash keeps "mill" from also hiding "windmill.json". "factories/mill" gives
    // "/mill.json", so the authored kind is found in whatever folder it lies.
    std::string file = Format("/{0}.json", path.substr(path.rfind('/') + 1));
    for (const std::string& authored : DataFiles::List("tables/entities"))
        if (authored.ends_with(file)) HideData(authored);

    JsonObject members = JsonValue::FromAuthored(json, path).AsObject();
    Required(members ? &members : nullptr, "The kind {0} is no JSON object", path);
    // Kinds without an id count up from 30000, so two of them in one test differ.
    if (!members.Has("id")) members.Set("id", nextKindId++);
    Data(Format("tables/entities/{0}.json", path), members.ToJson());
    return members.Get("id", -1);
}

EntityData& EntityTest::Kind(std::string_view name) {
    return Required(EntityDatabase::Instance()[name], "There is no entity kind {0}", name);
}

EntityBase& EntityTest::CreateAndStart(std::string_view kind, Vector3 position) {
    Ref<EntityBase> entity = EntityBase::Create(&Kind(kind), position);
    Frames();
    return Required(entity.Get(), "The new {0} did not survive its first frame", kind);
}

EntityBase& EntityTest::FindFirst(std::string_view kind) {
    return Required(Entities().GetEntity(&Kind(kind)), "There is no {0} on the farm", kind);
}

void EntityTest::Pass(double seconds) {
    // Pass(3600) skips 3599 seconds and runs one frame of 1 second; Pass(0.25) skips nothing and
    // runs a frame of 0.25.
    double frame = std::min(seconds, 1.0);
    Clock::Skip(seconds - frame);
    Frames(1, frame);
}

Player& EntityTest::StartPlayer(std::string_view moreInScene) {
    PlayerTest::StartPlayer(moreInScene);
    AwaitEntities();
    return Me();
}

void EntityTest::SaveAndReload() {
    PlayerTest::SaveAndReload();
    AwaitEntities();
}

void EntityTest::Restart(double secondsClosed) {
    PlayerTest::Restart(secondsClosed);
    AwaitEntities();
}

Player& EntityTest::VisitFriend(ProfileDictionary profile, std::string_view userId) {
    Player& host = PlayerTest::VisitFriend(std::move(profile), userId);
    AwaitEntities();
    return host;
}

void EntityTest::ReturnHome() {
    PlayerTest::ReturnHome();
    AwaitEntities();
}

void EntityTest::LoadEntities(std::string section) {
    LoadWith({{"en", std::move(section)}});
    AwaitEntities();
}

void EntityTest::AwaitEntities() {
    if (!RunUntil([] { return !Entities().IsLoading(); })) throw std::runtime_error("The entities do not all appear");
}
