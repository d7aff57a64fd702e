/*
 * A field and some wheat are added to one profile, a second profile is created, and the first is
 * then restored from the server's list. The village's counts are compared after each switch, so
 * they show which profile is loaded. Finish waits for each remote task and runs on for two seconds
 * before its result is used.
 */
#include "online/remote/Remote.h"
#include "online/remote/RemoteData.h"
#include "play/PlayTest.h"
#include "support/TestServer.h"

namespace {

class OnlinePlay : public PlayTest {
protected:
    template <class T> static T Finish(Task<T> task) {
        EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
        RunFor(2);
        return task.Result();
    }

    TestServer server;
};

}

TEST_F(OnlinePlay, TheVillageComesBackFromTheServerWithItsBuildingsAndGoods) {
    Launch();
    size_t fields = All("field").size();
    double wheat = Count("wheat");
    Play("give wheat 7\nlook @8,-13\ntap MainDisplay/shop\ndrag Shop/field @8,-13\nwait 1");
    ASSERT_EQ(All("field").size(), fields + 1);
    LeaveFor(1);
    // A save id above 0 is awaited before the profile changes.
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() > 0; }));

    ASSERT_TRUE(Finish(Remote::CreateNewProfile()));
    EXPECT_EQ(All("field").size(), fields);
    EXPECT_EQ(Count("wheat"), wheat);

    auto profiles = Finish(Remote::GetProfiles(Remote::VostekProfileId(), Remote::VostekGameId(), true));
    ASSERT_TRUE(Finish(Remote::SwitchToProfile(profiles.value().at(0))));
    EXPECT_EQ(All("field").size(), fields + 1);
    LeaveFor(1);
    EXPECT_EQ(All("field").size(), fields + 1);
    EXPECT_EQ(Count("wheat"), wheat + 7);
}
