/*
 * Feeds documents to the router by hand, without a server, and checks the games it then knows, the
 * form in which they are stored, the picture files in the cache, the random choice among them and
 * the payment for installed games. Known() turns the router's games into a short text that can be
 * compared. A merge needs the router, so it comes after Start(), and a picture has to be in the
 * cache before it can be chosen.
 */
#include "PromotionTest.h"

#include "core/Messages.h"
#include "core/time/Delay.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "online/legacy/ProfileTransfer.h"
#include "services/promotion/BannerReward.h"
#include "services/statistics/Statistics.h"
#include "state/profile/PlayerProfile.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using PromotedGames = PromotionTest;

// Known() gives this as "1[a b*]c2[c]": game 1 is clicked, and b is a GIF. The weights of 10 and
// 90 are what the test of the random choice counts on.
constexpr std::string_view twoGames = R"({ "data": [
    { "game_id": 1, "name": "One", "bundle": "one", "store_link": "https://store/1", "percent": 10, "clicked": true,
      "files": [{ "filecode": "a", "percent": 1 }, { "filecode": "b", "percent": 1, "type": "1", "format": "gif" }] },
    { "game_id": 2, "name": "Two", "bundle": "two", "percent": 90, "files": [{ "filecode": "c", "percent": 1 }] }] })";

}

TEST_F(PromotedGames, ADocumentUpdatesThemAndKeepsWhatThePlayerHasDone) {
    struct Case {
        std::string_view document, known, cached;
    };
    // An empty list, or none, changes nothing. Otherwise a game that is not listed goes, broken
    // entries are passed over (a percent of 300, a game_id that is no number, a file name with a
    // slash or a leading dot), and a click outlasts even "clicked": false. Still pictures that are
    // no longer listed are deleted, but b.gif stays in each case, and nothing is deleted when no
    // file is left, as in the fifth.
    const Case cases[] = {
        {R"({ "data": [] })", "1[a b*]c2[c]", "abc"},
        {R"({ "store": "x" })", "1[a b*]c2[c]", "abc"},
        {R"({ "data": { "game_id": 1 } })", "1[a b*]c2[c]", "abc"},
        {R"({ "data": [{ "game_id": 2, "percent": 1, "files": [{ "filecode": "c", "percent": 1 }] }] })", "2[c]", "bc"},
        {R"({ "data": [{ "game_id": 1, "percent": 300 }, { "game_id": 2, "percent": 1 }] })", "2[]", "abc"},
        {R"({ "data": [7, null, [], { "percent": 9 }, { "game_id": "x", "percent": 9 },
            { "game_id": 1, "percent": 1, "files": [null, "a", { "filecode": "a", "percent": 1, "format": "gif" },
              { "filecode": "a", "percent": 1 }, { "percent": 1 }] }] })",
         "1[a]c", "ab"},
        {R"({ "data": [{ "game_id": 1, "percent": 1, "clicked": false, "files": [
            { "filecode": "../../data_0", "percent": 1 }, { "filecode": "/etc/passwd", "percent": 1 },
            { "filecode": ".hidden", "percent": 1 }, { "filecode": "d-1_2.x", "percent": 1 }] }] })",
         "1[d-1_2.x]", "b"},
    };
    Start();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.document);
        // Game 9 pushes out what the case before has left, so that twoGames starts with new games;
        // having no files, it leaves the cache alone.
        Merge(R"({ "data": [{ "game_id": 9, "percent": 1 }] })");
        Merge(twoGames);
        for (std::string_view name : {"a.ra2", "b.gif", "c.ra2"}) Cache(name);
        Merge(each.document);
        EXPECT_EQ(Known(), each.known);
        std::string cached;
        for (std::string_view name : {"a.ra2", "b.gif", "c.ra2"})
            if (IsCached(name)) cached += name[0];
        EXPECT_EQ(cached, each.cached);
    }
}

TEST_F(PromotedGames, AListWithoutEndKeepsNobodyWaiting) {
    std::string files, games;
    // Counting starts at 2, and each entry with a comma, because game 1 and file a are written out
    // before them. With 59,998 more of each, taking them all would go far beyond the 10,000
    // checked below.
    for (int i = 2; i < 60'000; ++i) {
        games += Format(R"(,{"game_id":{0},"percent":1})", i);
        files += Format(R"(,{"filecode":"{0}","percent":1})", i);
    }
    Start();
    Merge(twoGames);
    Merge(Format(R"({"data":[{"game_id":1,"percent":1,"files":[{"filecode":"a","percent":1}{0}]}{1}]})", files, games));
    EXPECT_EQ(File(1).Name, "a");
    EXPECT_TRUE(Router().GetGame(2));
    EXPECT_LT(Router().Games().size() + Router().GetGame(1)->_files.size(), 10'000u);
}

TEST_F(PromotedGames, TheyOutlastTheProgramInTheirStoredForm) {
    Start();
    Merge(twoGames);
    Router().Serialize();
    // Games and files are written last first, so after the restart their order is turned round,
    // and File(1) is b instead of a.
    EXPECT_EQ(Preferences::GetText("zarvo3"),
              R"({"data":[{"bundle":"two","store_link":"","name":"Two","percent":90,"mode":0,"game_id":2,)"
              R"("installed":false,"rewarded":false,"clicked":false,"files":[)"
              R"({"w":0,"h":0,"filecode":"c","active":0,"percent":1,"type":"0","format":"jpg"}]},)"
              R"({"bundle":"one","store_link":"https://store/1","name":"One","percent":10,"mode":0,"game_id":1,)"
              R"("installed":false,"rewarded":false,"clicked":true,"files":[)"
              R"({"w":0,"h":0,"filecode":"b","active":0,"percent":1,"type":"1","format":"gif"},)"
              R"({"w":0,"h":0,"filecode":"a","active":0,"percent":1,"type":"0","format":"jpg"}]}]})");
    Restart();
    Frames(2);
    EXPECT_EQ(Known(), "2[c]1[b* a]c");
    EXPECT_EQ(File(1).type, PromoType::icon);

    Preferences::SetText("zarvo3", "{ damaged");
    Restart();
    Frames(2);
    EXPECT_EQ(Known(), "");
}

TEST_F(PromotedGames, AStillPictureIsCachedAsItsPixels) {
    Start();
    Merge(twoGames);
    auto& file = dynamic_cast<LoadedPromo&>(File(1));
    Finish(file.Save(Bitmap({1, 1})));
    EXPECT_FALSE(IsCached("a.ra2"));

    Bitmap picture({300, 200}, {1, 2, 3, 90});
    picture.Row(199)[299] = {7, 8, 9, 255};
    Finish(file.Save(picture));
    const std::string bytes = Disk::Read(CacheFile("a.ra2")).value();
    ASSERT_EQ(bytes.size(), 300u * 200 * 3 + 4);
    // Each pixel takes three bytes, without its alpha. After the last pixel come width and height,
    // low byte first: 0x2C + 1 * 256 = 300 and 0xC8 + 0 * 256 = 200. The final zero is added apart
    // because it would end the text if it stood in the literal.
    EXPECT_EQ(bytes.substr(0, 4) + bytes.substr(bytes.size() - 7), "\1\2\3\1\7\x8\x9\x2C\1\xC8" + std::string(1, '\0'));

    const Ref<Texture> texture = Finish(file.GetTextureAsync());
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Pixels().Row(199)[299], Color32(7, 8, 9, 255));
    // Without its file the texture still comes from memory, until UnTexture() lets go of it and
    // nothing is left to load.
    std::filesystem::remove(CacheFile("a.ra2"));
    EXPECT_EQ(Finish(file.GetTextureAsync()), texture);
    file.UnTexture();
    EXPECT_FALSE(texture);
    EXPECT_FALSE(Finish(file.GetTextureAsync()));
}

TEST_F(PromotedGames, WhatIsDamagedInTheCacheIsMissing) {
    Start();
    Merge(twoGames);
    auto& still = dynamic_cast<LoadedPromo&>(File(1));
    auto sized = [](size_t bytes, int width, int height) {
        std::string file(bytes, 'x');
        for (int side : {width, height}) file += {char(side & 255), char(side >> 8)};
        return file;
    };
    struct Case {
        std::string bytes;
        bool isLoaded, remains;
    };
    // With its sides the first file has 30,000 bytes, which does not count as loaded, and it
    // stays. In the second, 39,999 bytes do not fit 100 * 100 * 3 = 30,000. Sides of 65535 would
    // need about 12.9 billion bytes, more than 32 bits can count. 12 by 9000 is deleted although
    // its bytes fit; 9 by 2000 fits too and gives no texture, but stays.
    const Case cases[] = {{sized(29'996, 100, 100), false, true},  // small, whatever it holds
                          {sized(39'999, 100, 100), true, false},
                          {sized(40'000, 65535, 65535), true, false},
                          {sized(12 * 9000 * 3, 12, 9000), true, false},
                          {sized(9 * 2000 * 3, 9, 2000), true, true}};
    for (const Case& each : cases) {
        Disk::Write(CacheFile("a.ra2"), each.bytes);
        // IsLoaded() has to be asked first, since asking for the texture deletes a damaged file.
        EXPECT_EQ(still.IsLoaded(), each.isLoaded);
        EXPECT_FALSE(Finish(still.GetTextureAsync()));
        EXPECT_EQ(IsCached("a.ra2"), each.remains);
    }

    auto& animated = dynamic_cast<LoadedGif&>(File(1, 1));
    Finish(animated.Save(std::string(99, 'x')));
    EXPECT_FALSE(IsCached("b.gif"));
    Finish(animated.Save(std::string(40'000, 'x')));
    EXPECT_TRUE(animated.IsLoaded());
    EXPECT_FALSE(Finish(animated.GetTexturesAsync()));
    EXPECT_TRUE(TookOneError("GIF"));
    EXPECT_FALSE(animated.IsLoaded());
}

TEST_F(PromotedGames, ThoseShownLastRarelyComeAgain) {
    Start();
    EXPECT_FALSE(BannerRouter::GetRandomBanner().game);
    Merge(twoGames);
    Cache("a.ra2");
    // Only cached pictures take part: game 2 has nine times the weight, but no file yet.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(BannerRouter::GetRandomBanner().game->GameID, 1);
    EXPECT_FALSE(BannerRouter::GetRandomIcon().promo);

    // With weights of 10 and 90, the light one comes with 10 / 75 when the heavy one was shown last; and the heavy one
    // always after the light one.
    Cache("c.ra2");
    int afterHeavy = 0, lightAfterHeavy = 0;
    // The five picks above all showed game 1, so the first round must give 2.
    for (int last = 1, round = 0; round < 3000; ++round) {
        Skip(1);
        const int picked = BannerRouter::GetRandomBanner().game->GameID;
        if (last == 1) EXPECT_EQ(picked, 2);
        else ++afterHeavy, lightAfterHeavy += picked == 1;
        last = picked;
    }
    // 10 of 75 means that the heavy one counts 65 instead of 90 after its turn. About 2,650 of the
    // 3,000 picks follow it, so the standard error is about 0.007, a third of what is allowed.
    EXPECT_NEAR(double(lightAfterHeavy) / afterHeavy, 10 / 75.0, 0.02);
}

namespace {

std::vector<DialogRequest> dialogs;
std::vector<std::string> events;
void NoteDialog(const DialogRequest& dialog) { dialogs.push_back(dialog); }
void NoteEvent(std::string_view name, int, std::span<const std::string> data) {
    events.push_back(Format("{0} {1}", name, data.empty() ? "" : data[0]));
}

}

TEST_F(PromotedGames, OneThatWasClickedAndThenInstalledPaysOnce) {
    struct Phone : TestDevice {
        std::vector<std::string> InstalledPackages() const override { return packages; }
        void LaunchPackage(std::string_view package) override { launched.emplace_back(package); }
        std::vector<std::string> packages, launched;
    } phone;
    Device::SetCurrent(&phone);
    Start(R"({ "use": "services/ProfilePreviews" })");
    Messages::OnDialogRequested.Add<&NoteDialog>();
    Statistics::OnEvent.Add<&NoteEvent>();
    auto comeBack = [] {
        FrameLoop::Pause(false);
        RunFor(4);
    };
    Merge(R"({ "data": [
        { "game_id": 1, "name": "One", "bundle": "one", "store_link": "https://store/1", "percent": 1, "files": [{ "filecode": "a", "percent": 1 }] },
        { "game_id": 2, "name": "Two", "bundle": "two", "store_link": "https://store/2", "percent": 1, "files": [{ "filecode": "b", "percent": 1 }] },
        { "game_id": 3, "name": "Three", "bundle": "three", "store_link": "file:///etc/passwd", "percent": 1, "files": [{ "filecode": "c", "percent": 1 }] }] })");
    BannerRouter::Click(nullptr, nullptr);
    // The link opens at each click, but the event is sent only at the first click of a game.
    for (int id : {1, 1, 2}) BannerRouter::Click(Router().GetGame(id), &File(id));
    EXPECT_THAT(phone.openedLinks, ElementsAre("https://store/1", "https://store/1", "https://store/2"));
    EXPECT_THAT(events, ElementsAre("BANNER_STORE a", "BANNER_STORE b"));
    comeBack();
    EXPECT_THAT(dialogs, IsEmpty());

    phone.packages = {"one", "two", "three"};
    const double coins = Count("coins");
    // They are found while he is busy, and the game ends before he has been paid.
    struct Busy : Delay::Condition {
        bool IsValid() const override { return false; }
    };
    Delay::Condition::Defaults.push_back(std::make_shared<Busy>());
    comeBack();
    // The restart comes while Busy still holds, so that nothing can be paid before it.
    Restart();
    Delay::Condition::Defaults.pop_back();
    // Nor is he on a farm that he may not keep.
    auto& transfer = *Scenes::Find<ProfileTransfer>();
    transfer.DoLoad(PlayerProfile::ToStoredText({{"lvl", "9"}}), {});
    comeBack();
    EXPECT_EQ(Me().Level(), 9);
    EXPECT_THAT(dialogs, IsEmpty());
    transfer.DoRevert();
    RunFor(1);
    comeBack();
    // The two clicked games pay 10 coins each, the third was installed without a click. Two stands
    // before One because the restart has read the games back last first.
    ASSERT_EQ(dialogs.size(), 1u);
    EXPECT_THAT(dialogs[0].message, testing::EndsWith("Two, One"));
    EXPECT_EQ(Count("coins"), coins + 20);
    dialogs[0].result(0);
    comeBack();
    Restart();
    comeBack();
    EXPECT_EQ(dialogs.size(), 1u);
    EXPECT_EQ(Count("coins"), coins + 20);

    // Whoever never clicked it is only taken there.
    EXPECT_TRUE(Router().GetGame(3)->Installed && !Router().GetGame(3)->Rewarded);
    events.clear();
    BannerRouter::Click(Router().GetGame(3), &File(3));
    EXPECT_THAT(phone.launched, ElementsAre("three"));
    EXPECT_THAT(events, IsEmpty());
    // The phone is a local variable, so the fixture's device has to be put back before it goes.
    Device::SetCurrent(&device);
}
