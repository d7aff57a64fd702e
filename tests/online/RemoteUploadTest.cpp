/*
 * Checks what an upload contains and when it may leave: after a level-up, 300 seconds after the
 * last one that succeeded, once the ids are there, and not from a friend's farm. An upload is
 * followed from both ends, by the client's LastSaveId and by the requests the server has recorded.
 * Handlers for the facts and the new profile are added before StartOnline, because the first farm
 * is made there.
 */
#include "core/time/Clocks.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"
#include "online/RemoteTest.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteAPI.h"
#include "online/remote/RemoteData.h"
#include "state/profile/Secrets.h"

namespace {

class RemoteUpload : public RemoteTest {
protected:
    static RemoteData& Section() { return *RemoteData::Current(); }
    static bool Uploaded(int id) {
        return RunUntil([id] { return Section().LastSaveId() == id; });
    }
    // Of a second in which whatever was sent arrives.
    std::string ModesSent() {
        RunFor(1);
        return TakeModes();
    }
};

// Runs the command in the save folder and returns what it prints. c is an int so that a byte of
// 255 is not taken for EOF.
std::string OutputOf(const std::string& command) {
    FILE* pipe = popen(Format("cd '{0}' && {1}", Disk::SaveFolder().string(), command).c_str(), "r");
    std::string output;
    for (int c; (c = std::fgetc(pipe)) != EOF;) output += char(c);
    pclose(pipe);
    return output;
}

// Both handlers give a level. The expected data has "first", and gem after coin: the handler added
// first wins, and fields keep the order in which they came.
Remote::SaveFacts FirstFacts() { return {{"level", "first"}, {"coin", "5"}}; }
void KeepVault(Player&, ProfileDictionary& profile) { profile["cdt"] = "{}"; }
Remote::SaveFacts LaterFacts() { return {{"gem", "6"}, {"level", "later"}}; }

}

TEST_F(RemoteUpload, ALevelUpSendsOneSaveThatOtherToolsCanCheckAndOpen) {
    Remote::OnSaveProfile.Add<&FirstFacts>();
    Remote::OnSaveProfile.Add<&LaterFacts>();
    Player::OnNewProfile.Add<&KeepVault>();
    StartOnline();
    EXPECT_EQ(Finish(Section().Save(true)), 0) << "A new farm has not been saved yet";
    Me().Save();
    Me().SetLevel(2);
    ASSERT_TRUE(Uploaded(1));

    auto sent = server.Take();
    ASSERT_EQ(sent.size(), 1u);
    std::string data = R"({"level":"first","coin":"5","gem":"6","aid":2,"pid":1})";
    EXPECT_EQ(sent[0].fields.Get("data", ""), data);
    // md5sum works out the signature independently of the game's code. Its first 32 characters are
    // the digest; the file name follows.
    Disk::Write(Disk::SaveFolder() / "signed", "SaveProfile" + data + Secrets::Get(RemoteAPI::NameFullSecret) +
                                                   Secrets::Get(RemoteAPI::SoleSecret) + "1");
    EXPECT_EQ(sent[0].fields.Get("code", ""), OutputOf("md5sum signed").substr(0, 32));
    Disk::Write(Disk::SaveFolder() / "sent.zip", sent[0].files["file"].bytes);
    // The level is 1, not 2, because the upload carries the profile as last saved, before
    // SetLevel.
    EXPECT_EQ(OutputOf("unzip -p -P '01234567892!' sent.zip lvl.txt"), "1");

    Me().SetLevel(3);
    EXPECT_EQ(ModesSent(), "");
}

TEST_F(RemoteUpload, UploadsKeep300SecondsApartAlsoOverARestartButAFailedOneDoesNotCount) {
    StartOnline();
    Me().Save();
    // One Save uses up both failures, so it tries twice before it gives 0. The next succeeds at
    // once, without waiting 300 seconds.
    server.Fail(2);
    EXPECT_EQ(Finish(Section().Save(false)), 0);
    EXPECT_EQ(Finish(Section().Save(false)), 1);
    int64_t uploadedAt = Clocks::Time();
    EXPECT_EQ(SavedSection("rm").ToJson(), Format(R"({"profile":1,"gaming":2,"sid":1,"saved":{0}})", uploadedAt));

    RestartOnline();
    // Sets the time to 299 seconds after the upload: if 2 have passed, 297 are added. Save is
    // still skipped; one second later the upload leaves without being asked for.
    Clock::SetManual(std::floor(Clock::UnixNow()) + double(uploadedAt + 299 - Clocks::Time()));
    Frames();
    EXPECT_EQ(Finish(Section().Save(false)), RemoteData::Skipped);
    FrameLoop::Pause(true);
    Clock::Skip(1);
    FrameLoop::Pause(false);
    EXPECT_TRUE(Uploaded(2));

    Restart(300);
    EXPECT_TRUE(Uploaded(3));
}

TEST_F(RemoteUpload, TheFirstOneWaitsForTheIds) {
    server.Fail(4);
    StartPlayer();
    // Take empties the record, so the count is added up in seen until the four failed requests
    // have come.
    ASSERT_TRUE(RunUntil([&, seen = size_t(0)]() mutable { return (seen += server.Take().size()) == 4; }));
    Me().Save();
    Me().SetLevel(2);
    ASSERT_TRUE(Uploaded(1));
    EXPECT_EQ(server.Take().back().fields.Get("data", ""), R"({"level":"2","coin":"0","gem":"0","aid":2,"pid":1})");
}

TEST_F(RemoteUpload, AFriendsFarmSendsNothing) {
    StartOnline();
    Player& host = VisitFriend({{"lvl", "9"}});
    host.SetLevel(10);
    EXPECT_EQ(ModesSent(), "");
    EXPECT_FALSE(RemoteData::Get(&host)->CanSave());
    EXPECT_TRUE(Section().CanSave());
}
