/*
 * Sends real requests to a small server inside the test and checks what arrives there and what
 * comes back. The server is told beforehand how to behave: answer, redirect, drop, hang or drip.
 * Frames then run until the request is done, and the test looks at the request or at what the
 * server received. The later tests cover which addresses may be reached, where a form may be sent
 * on, and when waiting ends.
 */
#include "engine/web/WebRequest.h"
#include "support/GameTest.h"
#include "support/TestServer.h"

namespace {

class WebRequestTest : public GameTest {
protected:
    static WebRequest Finished(WebRequest request) {
        // Even a request that is bound to fail, such as one to an empty address, must not be done
        // before a frame has run.
        EXPECT_FALSE(request.IsDone());
        EXPECT_TRUE(RunUntil([&] { return request.IsDone(); }));
        return request;
    }
    // The query carries a word that must show up neither in Address nor in an error text.
    WebRequest Get() { return Finished(WebRequest::Get(server.Address("/a?token=hidden"))); }

    TestServer server;
};

// The address is taken by value, because the coroutine outlives the call and a reference to a
// temporary would dangle.
Routine Fetch(std::string address) { co_await WebRequest::Get(address); }

}

TEST_F(WebRequestTest, FormsArriveWholeAndInOrder) {
    WebForm form;
    // The fields are not in alphabetical order, and this one holds characters that have a meaning
    // in both encodings.
    form.AddField("z", "a&b=c +%ж\r\n");
    form.AddField("empty", "");
    form.AddField("a", -5);
    Finished(WebRequest::Post(server.Address("/plain?r=1"), form));
    // The file begins and ends like the edges of a multipart section, so a careless search for the
    // boundary would cut it short.
    std::string bytes = "\r\n--\r";
    // The added i / 256 shifts the pattern every 256 bytes, so a lost or swapped block would not
    // go unnoticed.
    for (int i = 0; i < 2'000'000; ++i) bytes += char(i * 7 + i / 256);
    form.AddFile("file", bytes + "\r\n");
    Finished(WebRequest::Post(server.Address("/file"), form));

    auto received = server.Take();
    ASSERT_EQ(received.size(), 2u);
    for (const auto& request : received)
        EXPECT_EQ(request.fields.ToJson(), (JsonObject{{"z", "a&b=c +%ж\r\n"}, {"empty", ""}, {"a", "-5"}}.ToJson()));
    // One file in the form is enough to switch from the url-encoded type to multipart.
    EXPECT_EQ(received[0].type, "application/x-www-form-urlencoded");
    EXPECT_EQ(received[1].type, "multipart/form-data");
    const TestServer::File& file = received[1].files["file"];
    EXPECT_EQ(file.filename, "file.dat");
    EXPECT_EQ(file.type, "application/octet-stream");
    EXPECT_TRUE(file.bytes == bytes + "\r\n");
}

TEST_F(WebRequestTest, TellsAnswersFromHttpErrorsAndNetworkErrors) {
    server.Redirect("/b");
    // The three bytes are the UTF-8 byte order mark, which Text leaves out.
    server.Answer(200, "\xEF\xBB\xBFhello");
    WebRequest text = Get();
    EXPECT_EQ(text.Text(), "hello");
    EXPECT_EQ(text.Error(), "");
    // Address tells what was asked for, not where the redirect led, and it drops the query.
    EXPECT_EQ(text.Address(), server.Address("/a"));
    EXPECT_FALSE(text.Picture());

    server.Answer(200, Bitmap({3, 2}).ToPng());
    EXPECT_EQ(Get().Picture().value().size, Vector2Int(3, 2));

    server.Answer(400, "why");
    WebRequest refused = Get();
    EXPECT_TRUE(refused.IsHttpError() && !refused.IsNetworkError());
    EXPECT_EQ(refused.Text(), "why");

    server.Drop();
    WebRequest dropped = Get();
    server.Kill();
    // A connection that was cut and a server that is gone count alike: a network error whose text
    // keeps the query to itself.
    for (const WebRequest& lost : {dropped, Get()}) {
        EXPECT_TRUE(lost.IsNetworkError() && !lost.IsHttpError());
        EXPECT_THAT(lost.Error(), testing::Not(testing::HasSubstr("hidden")));
    }
}

TEST_F(WebRequestTest, SpeaksPlainHttpOnlyWithThisMachineAndNoOtherProtocol) {
    // The file exists, so only the refusal of the protocol can make the request fail.
    Disk::Write(Disk::SaveFolder() / "private", "private");
    // 0.0.0.0 would reach the server, but is no loopback address.
    std::string foreign = "http://0.0.0.0" + server.Address().substr(server.Address().rfind(':')) + "/foreign";
    for (std::string address : {"file://" + (Disk::SaveFolder() / "private").string(), foreign}) {
        EXPECT_TRUE(Finished(WebRequest::Get(address)).IsNetworkError()) << address;
        // A forbidden address must also be refused when an allowed one redirects to it.
        server.Redirect(address);
        EXPECT_TRUE(Get().IsNetworkError()) << address;
    }
    EXPECT_TRUE(Finished(WebRequest::Get("")).IsNetworkError());
    EXPECT_THAT(server.Take("/foreign"), testing::IsEmpty());
}

TEST_F(WebRequestTest, NoRedirectTakesAFormToAnotherServer) {
    WebForm form;
    form.AddField("token", "hidden");
    // Another host name for this same server, so it can tell whether a request got through.
    const std::string another = "http://localhost" + server.Address().substr(server.Address().rfind(':'));
    // 307 and 308 repeat the form at the new address, so they are followed on the same server but
    // not to another one. After 302 the request goes on without the form, and an empty token
    // arrives.
    const std::tuple<int, std::string, std::string> cases[] = {{307, server.Address(), "hidden"},
                                                               {307, another, "not asked"},
                                                               {308, another, "not asked"},
                                                               {302, another, ""}};
    for (const auto& [status, to, received] : cases) {
        server.Redirect(to + "/moved", "/form", status);
        Finished(WebRequest::Post(server.Address("/form"), form));
        auto requests = server.Take("/moved");
        EXPECT_EQ(requests.empty() ? "not asked" : requests[0].fields.Get("token", ""), received) << status << to;
    }
}

TEST_F(WebRequestTest, ASilentServerIsGivenUpOrLeftWithTheRequest) {
    server.Hang(3);
    WebRequest patient = WebRequest::Get(server.Address()), hasty = WebRequest::Get(server.Address(), 20);
    RoutineHandle routine = SceneObject::Create("Host").AddComponent<Component>().StartRoutine(Fetch(server.Address()));
    ASSERT_TRUE(RunUntil([&] { return server.Hanging() == 3; }, 4));
    // Stopping the routine also ends the request it awaits: one connection fewer hangs.
    routine.Stop();
    EXPECT_TRUE(RunUntil([&] { return server.Hanging() == 2; }, 4));

    // Time spent in the background doesn't count towards the wait, or both requests would have
    // ended in the next frame.
    Skip(3600);  // in the background
    EXPECT_EQ(AllocationsIn([] { Frames(1, 10); }), 0u);
    EXPECT_FALSE(hasty.IsDone());
    // The second ten seconds use up the 20 of the hasty request; the one with the usual wait ends
    // with the third.
    Frames(1, 10);
    EXPECT_TRUE(hasty.IsNetworkError());
    EXPECT_FALSE(patient.IsDone());
    Frames(1, 10);
    EXPECT_TRUE(patient.IsNetworkError());
}

TEST_F(WebRequestTest, AnAnswerThatOnlyDripsIsGivenUp) {
    server.Drip();
    WebRequest request = WebRequest::Get(server.Address());
    // The clock is moved on once the server has the request, so that the answer is already
    // dripping.
    ASSERT_TRUE(RunUntil([&] { return !server.Take().empty(); }));
    // Bytes keep arriving, so a limit on silence alone would not end this. The 1 makes up for the
    // fraction cut off by int.
    Frames(1, int(WebRequest::LongestWait) + 1);
    EXPECT_TRUE(request.IsNetworkError());
}
