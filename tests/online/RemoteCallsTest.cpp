/*
 * Checks the calls to the remote service against a test server: what they send, when they try
 * again, which answers they take and what they end with if none will do. Three tests walk the
 * table of calls, with a server that answers, with one that sends garbage and with the remote side
 * off. The server keeps state between calls, so the order of the table matters. The other tests
 * take single calls through time limits, signatures and downloads.
 */
#include "core/text/StringUtils.h"
#include "engine/system/Clock.h"
#include "online/RemoteTest.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteAPI.h"
#include "online/remote/RemoteTask.h"

namespace {

using RemoteCalls = RemoteTest;

// Whether it ended with more than its neutral value.
template <class T> Task<bool> Gave(Task<T> call) { co_return bool(co_await call); }

// One row of the table. The data is compared as text, so its keys stand in the order in which they
// are sent, with {0} for the device id. A call starts only when make is invoked, so building the
// table sends nothing.
struct Call {
    int mode;
    std::string_view data;
    Task<bool> (*make)();
};

// In an order in which the server accepts them all. Its first device has game 1, profile 1 and gaming 2.
const Call calls[] = {
    {1, R"({"model":"Test","UDID":"{0}","IMEI":"{0}"})", [] { return Gave(RemoteTask::DeviceId()); }},
    {10, R"({"model":"Test","UDID":"{0}","IMEI":"{0}","bundle":"com.vostek.farmandtown","platform":"ANDROID"})",
     [] { return Gave(RemoteTask::Init()); }},
    {2, R"({"vdid":1,"bundle":"com.vostek.farmandtown","platform":"ANDROID","profile":1})",
     [] { return Gave(RemoteTask::GamingId(1, 1)); }},
    {4, R"({"level":"3","aid":2,"pid":1})",
     [] {
         return Gave(RemoteTask::Save(1, 2, {{"lvl", "3"}}, {{"level", "3"}}));
     }},
    {5, R"({"pid":1,"aid":2,"id":0})", [] { return Gave(RemoteTask::Load(1, 2, 0)); }},
    {7, R"({"pid":1})", [] { return Gave(RemoteTask::SaveList(1)); }},
    {8, R"({"ids":[]})",
     [] {
         return Gave(RemoteTask::GetIDs({{"ids", JsonArray()}}));
     }},
    {9, R"({"sid":"s","net":"n","aid":2,"pid":1,"sgid":"g"})",
     [] {
         return RemoteTask::SetId({{"sid", "s"}, {"net", "n"}, {"aid", 2}, {"pid", 1}, {"sgid", "g"}});
     }},
    {11, R"({"data":[],"pid":1})", [] { return RemoteTask::SetGames(1, JsonArray()); }},
    {12, R"({"gid":7,"pid":1,"all":1})", [] { return Gave(RemoteTask::ProfilesList(1, 7)); }},
    {13, R"({"pid":1,"aid":2})", [] { return Gave(RemoteTask::CopyToNewProfile(1, 2)); }},
    {14, R"({"pid":1,"aid":2})", [] { return Gave(RemoteTask::CreateNewProfile(1, 2)); }},
    {15, R"({"aid":2,"pid":1})", [] { return Gave(RemoteTask::StoreOldProfile(1, 2)); }},
    {16, R"({"pid":0,"sid":"s","net":"n","gid":1})", [] { return Gave(RemoteTask::GetLastGamingId(0, "n", "s")); }},
    {6, R"({"pid":1})", [] { return RemoteTask::DeleteProfile(1); }},
};

}

TEST_F(RemoteCalls, EachModeSendsItsDataInOrderAndIsAnswered) {
    for (const Call& call : calls) {
        SCOPED_TRACE(call.mode);
        EXPECT_TRUE(Finish(call.make()));
        auto sent = server.Take();
        ASSERT_EQ(sent.size(), 1u);
        // The code is copied from the request itself and so is not judged here. Comparing the JSON
        // texts checks the order of the fields too.
        JsonObject fields{{"mode", ToText(call.mode)},
                          {"data", Format(call.data, device.Id())},
                          {"code", sent[0].fields["code"]},
                          {"ver", "1"}};
        EXPECT_EQ(sent[0].fields.ToJson(), fields.ToJson());
        EXPECT_EQ(sent[0].type == "multipart/form-data", call.mode == 4);
    }
}

TEST_F(RemoteCalls, EachEndsNeutralAfterTwoAttemptsWithAPauseAfterEach) {
    server.AnswerGarbage(100);
    for (const Call& call : calls) {
        SCOPED_TRACE(call.mode);
        // SaveList is the one call without a second attempt, so the checks of the pause and the
        // repeat do not apply to it.
        bool once = ModeName(call.mode) == ModeName::SaveList;
        double began = Clock::Now();
        EXPECT_FALSE(Finish(call.make()));
        auto sent = server.Take();
        ASSERT_EQ(sent.size(), once ? 1u : 2u);
        if (once) continue;
        EXPECT_GE(Clock::Now() - began, 2);
        EXPECT_EQ(sent[0].fields.ToJson(), sent[1].fields.ToJson());
        EXPECT_NE(sent[0].query.Get("r", ""), sent[1].query.Get("r", ""));
    }
}

TEST_F(RemoteCalls, AHangingOrDeadServerStopsNoFrame) {
    server.Hang(3);
    // The task runs from the moment it is made, so the test can drive the frames itself and ask
    // for the result at the end.
    Task<int> call = RemoteTask::DeviceId();
    for (int attempt = 0; attempt < 2; ++attempt) {
        ASSERT_TRUE(RunUntil([&] { return !server.Take().empty(); }));
        Frames(4, 10);
    }
    EXPECT_EQ(Finish(call), 0);
    EXPECT_EQ(TakeModes(), "");
    server.Kill();
    EXPECT_EQ(Finish(RemoteTask::DeviceId()), 0);
}

TEST_F(RemoteCalls, OnlyAWholeAndRightlySignedAnswerIsAccepted) {
    std::string result = R"({"id":55})", code = RemoteAPI::Sign(result, ModeName::None);
    auto envelope = [](JsonValue result, std::string code) {
        return JsonObject{{"result", result}, {"code", code}}.ToJson();
    };
    // The first three differ from a good answer in their status alone. Then come a code in
    // capitals, a code made for 55 on a text that says 56, two results given as an object instead
    // of a text, and an array where an object belongs.
    const std::pair<int, std::string> refused[] = {
        {203, Envelope(result)},
        {206, Envelope(result)},
        {400, Envelope(result)},
        {200, envelope(result, StringUtils::ToUpper(code))},
        {200, envelope(R"({"id":56})", code)},
        {200, envelope(JsonObject::FromJson(result), code)},
        {200, envelope(JsonObject::FromJson(result), RemoteAPI::Sign("", ModeName::None))},
        {200, Envelope("[55]")},
    };
    for (const auto& [status, body] : refused) {
        server.Answer(status, body);
        // The second attempt gets this good answer, so a result of 7 proves that the first was
        // refused.
        AnswerWith(R"({"id":7})");
        EXPECT_EQ(Finish(RemoteTask::DeviceId()), 7) << status << body;
        server.Behave();
    }
}

TEST_F(RemoteCalls, AnAcceptedAnswerIsNeverRepeatedWhateverItHolds) {
    // False is an answer here, not a failure: a "0" and a missing set both give it, and the single
    // 11 shows that nothing was repeated.
    for (auto [result, set] : {std::pair{R"({"set":1})", true}, {R"({"set":"0"})", false}, {"{}", false}}) {
        AnswerWith(result);
        EXPECT_EQ(Finish(RemoteTask::SetGames(1, JsonArray())), set) << result;
        EXPECT_EQ(TakeModes(), "11");
    }
    // The rounds build on each other: 0 stores nothing, 5 is kept, and a later 6 does not replace
    // it.
    for (auto [told, stored] : {std::pair{0, 0}, {5, 5}, {6, 5}}) {
        AnswerWith(Format(R"({"id":3,"gid":{0}})", told));
        EXPECT_EQ(Finish(RemoteTask::GamingId(1, 1)), 3);
        EXPECT_EQ(Remote::VostekGameId(), stored);
    }
}

TEST_F(RemoteCalls, ADownloadIsRepeatedUnlessItIsLongAndDoesNotOpen) {
    ProfileDictionary farm{{"lvl", "3"}};
    std::string archive = RemoteTask::PackProfile(farm, 8);
    server.Answer(206, archive);
    server.Answer(200, archive);
    EXPECT_EQ(Finish(RemoteTask::Load(7, 8, 0)), farm);
    EXPECT_TRUE(TookOneError("Partial Content. Required profileId=7, gamingId=8"));

    // The archive was packed for gaming 8 and does not open for 9. Being short, it is asked for
    // again, as is the answer of 3499 characters; one more character, below, ends the call at the
    // first attempt.
    server.Answer(200, archive);
    server.Answer(200, std::string(3499, 'x'));
    EXPECT_FALSE(Finish(RemoteTask::Load(7, 9, 0)));
    EXPECT_EQ(TakeModes(), "5 5 5 5");

    server.Answer(200, std::string(3500, 'x'));
    EXPECT_FALSE(Finish(RemoteTask::Load(7, 8, 0)));
    EXPECT_EQ(TakeModes(), "5");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Remote: Error while unzipping " + server.Address("/live/api.php")));
}

TEST_F(RemoteCalls, ASaveWhoseParametersHoldAnIdFailsAndSendsNothing) {
    // The call adds pid itself, so one among the parameters is refused before a request is made.
    EXPECT_THROW(Finish(RemoteTask::Save(1, 2, {{"lvl", "3"}}, {{"pid", 1}})), std::invalid_argument);
    EXPECT_EQ(TakeModes(), "");
}

TEST_F(RemoteCalls, TheServerRefusesAWrongSignature) {
    WebForm honest = RemoteAPI::MakeRequest(ModeName::SaveList, {{"pid", 1}}), form;
    // Copies the signed form but changes the data, so the code still belongs to pid 1.
    for (const WebForm::Field& field : honest.Fields())
        form.AddField(field.name, field.name == "data" ? R"({"pid":2})" : field.value);
    WebRequest request = WebRequest::Post(RemoteAPI::ProfileServer(), form);
    ASSERT_TRUE(RunUntil([&] { return request.IsDone(); }));
    EXPECT_EQ(request.Status(), 203);
}

using RemoteOff = PlayerTest;

TEST_F(RemoteOff, EachCallEndsAtOnceWithItsNeutralValue) {
    for (const Call& call : calls) {
        Task<bool> task = call.make();
        // No frame has run since the task was made, so the call must end without waiting.
        ASSERT_TRUE(task.IsDone()) << call.mode;
        EXPECT_FALSE(task.Result());
    }
}
