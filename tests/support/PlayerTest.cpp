/*
 * Gives a test a player profile on small, known data. The constructor and ItemKind lay out data
 * files, which has to happen before StartPlayer starts the game and runs it until the loading
 * ends. From then on the helpers work on the current player, and the profile travels through
 * Preferences: a save writes it, a reload brings back what was stored, a load reads it. Restart
 * does so around a teardown of scenes and tasks, and VisitFriend puts a second player beside the
 * local one until ReturnHome destroys it.
 */
#include "support/PlayerTest.h"

#include "core/CoreServices.h"
#include "engine/object/Task.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Preferences.h"
#include "state/items/ItemDatabase.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/Secrets.h"

static void Require(bool holds, std::string_view what) {
    if (!holds) throw std::runtime_error(std::string(what));
}

// Also holds for phases ordered after Success, so it tells that loading has ended, not that it
// worked; RequireLoaded checks that.
static bool HasFinishedLoading() {
    return Player::Current() && Player::Current()->LoadingPhase() >= Player::LoadPhase::Success;
}

static void RequireLoaded(const Player& player) { Require(player.Loaded(), "Not loaded: " + player.LastLoadError()); }

PlayerTest::PlayerTest() {
    Secrets::Put(PlayerProfile::PrefixSecret, "0123456789");
    Secrets::Put(PlayerProfile::SoleSecret, "only-for-tests");
    Secrets::Put(PlayerProfile::ClosingSecret, "!");

    HideData("settings/PlayerExperience.json");
    HideData("settings/VIP.json");

    // They name the village's kinds, which many tests hide.
    HideData("templates/sections/AchievementManager.json");
    HideData("templates/sections/FriendReward.json");
    Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true, "QuestGroups": [
        { "Key": "story" }, { "Key": "side", "UseQuestPending": false } ] } })");

    // The text contains a parenthesis followed by a quote, which would end a plain raw string,
    // hence the json delimiter. At level 3 a storage holds 100 + 3 * 50 = 250; LVL 0, 1 and 2 give
    // the prices 10, 20 and 30.
    constexpr std::string_view size = R"json("size": { "valueBase": 100, "valueIncrement": 50, "maxLevel": 3,
        "price": [ { "item": "coins", "count": "10 * (LVL + 1)" } ] })json";
    Data("templates/sections/PlayerItems.json", Format(R"({ "parts": [ { "is": "PlayerItems", "storages": [
        { "name": "barn", "categories": ["goods"], {0} },
        { "name": "silo", "categories": ["crops"], {0} },
        { "name": "wallet", "categories": ["currencies", "unique"], "unlimited": true } ] } ] })",
                                                       size));
}

int PlayerTest::ItemKind(std::string_view name, std::string_view category, std::string_view members) {
    // The leading slash makes the later comparison one of whole file names: "/plum.json" doesn't
    // match "sugarplum.json".
    std::string file = Format("/{0}.json", name), path = Format("tables/items/{0}{1}", category, file);
    for (const std::string& authored : DataFiles::List("tables/items"))
        if (authored.ends_with(file)) HideData(authored);
    // Comes after the hiding, because the new file may have the very path of an authored one.
    Data(path, Format(R"({ "id": {0}, {1} })", nextItemId, members));
    return nextItemId++;
}

Player& PlayerTest::StartPlayer(std::string_view moreInScene) {
    StartGame(Format(R"({ "children": [ { "use": "Players" }, {0} ] })", moreInScene));
    RunUntil(HasFinishedLoading);
    RequireLoaded(Me());
    return Me();
}

int PlayerTest::ItemId(std::string_view name) {
    ItemData* kind = ItemDatabase::Instance()[name];
    Require(kind, Format("There is no item kind {0}", name));
    return kind->id;
}

void PlayerTest::Give(std::string_view name, double count) {
    Items().AddItem(ItemId(name), count, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

void PlayerTest::SaveAndReload() {
    Require(Me().Save(true), "The profile was not saved");
    // Between saving and loading, so that the load meets what was stored and not values left in
    // memory.
    Preferences::Reload();
    Await(Me().Load());
    RequireLoaded(Me());
}

void PlayerTest::Restart(double secondsClosed) {
    CloseGame();
    // The time passes while no scene exists, so the new objects find it already gone when they
    // load.
    Clock::Skip(secondsClosed);
    OpenGame();
    RequireLoaded(Me());
}

void PlayerTest::CloseGame() {
    FrameLoop::Quit();
    Scenes::UnloadAll();
    // After the unloading, so that tasks which that has started end too.
    TaskLoop::EndAll();
    Preferences::Reload();
}

void PlayerTest::OpenGame() {
    CoreServices::Start();  // the clock and deferred work went with the scenes
    Scenes::Load("Test");
    Require(RunUntil(HasFinishedLoading), "The load does not end");
}

JsonObject PlayerTest::SavedSection(std::string_view key) {
    Require(Me().Save(true), "The profile was not saved");
    Preferences::Reload();
    // Decodes the first slot directly, without loading it into a player.
    ProfileDictionary stored = PlayerProfile::FromStoredText(Preferences::GetText(PlayerLoaderLocal::Slots[0]));
    return JsonObject::FromJson(ProfileText(stored, key));
}

void PlayerTest::LoadWith(const ProfileDictionary& replaced) {
    Me().Save(true);
    ProfileDictionary profile = replaced;
    // Merging keeps the entries already there, so the replaced texts win and the profile fills in
    // the other keys. It takes entries out of its source, hence the copy.
    profile.merge(ProfileDictionary(Player::GetLastLoadedProfile()));
    Await(Me().Load(std::move(profile)));
}

Player& PlayerTest::VisitFriend(ProfileDictionary profile, std::string_view userId) {
    Me().Save();
    Player& host = Player::Create();
    host.SetUserId(userId);
    // Me() still names the local player during the visit; Player::Active() is then the host, on
    // which ReturnHome relies.
    Me().SetEnabled(false);
    Await(host.Load(std::move(profile)));
    RequireLoaded(host);
    return host;
}

void PlayerTest::ReturnHome() {
    Player& host = *Player::Active();
    Require(&host != &Me(), "Nobody is being visited");
    Me().Save();
    Me().SetEnabled(true);
    host.SetEnabled(false);
    Destroy(&host.GetObject());
    Await(Me().Load());
    RequireLoaded(Me());
}

void PlayerTest::Await(const RoutineHandle& load) {
    // The routine's handle turns false once it has ended.
    Require(RunUntil([load] { return !load; }), "The load does not end");
}
