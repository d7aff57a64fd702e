/*
 * Checks which reminders are planned when the game is paused. Start() puts a Phone in place of the
 * notification port, builds an object with PushNotifications and adds a handler that gives out the
 * shared messages. A test fills these, and Planned() pauses, turns what the Phone was given into
 * text and resumes, which must cancel it all. The rules tested are one message for each key, a
 * least distance in time, the silent hours and the daily pushes.
 */
#include "services/notifications/PushNotifications.h"
#include "core/time/Clocks.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "services/notifications/MobileNotificationManager.h"
#include "support/GameTest.h"

namespace {

using Messages = std::vector<PushNotifications::Message>;

constexpr int Hour = 3600;

Messages messages;
Messages GiveMessages() { return messages; }
Messages Break() { throw std::runtime_error("a module broke"); }

struct Phone : Object, NotificationPort {
    // The ids are strung together, so a channel registered twice would show its name twice.
    void RegisterChannel(const NotificationChannelRecord& channel) override { channels += channel.id; }
    void Schedule(const LocalNotification& notification) override { scheduled.push_back(notification); }
    void CancelAll() override { scheduled.clear(); }
    bool IsOpenedWithNotification() const override { return true; }

    std::vector<LocalNotification> scheduled;
    std::string channels;
};

class Reminders : public GameTest {
protected:
    void Start(std::string_view members) {
        Data("languages/en/test.json", R"({ "text": "{0}", "day": "daily" })");
        NotificationPort::Current = phone.Get();
        // The members come right after "is", so they begin with a comma; they may even close this
        // part and open another.
        StartGame(Format(R"({ "children": [{ "parts": [{ "is": "PushNotifications"{0} }] }] })", members));
        PushNotifications::GetNotifications.Add<&GiveMessages>();
        Frames();
    }
    // "ID:SECONDS TEXT, …", at the next time when the clock shows that hour; a moment before, since parts of a second
    // are dropped.
    std::string PlannedAt(double hour) {
        const DateTime now = Clocks::DateTimeNow();
        // An hour that has passed today is sought tomorrow: at 12, asking for 2 gives -10 hours,
        // and a day more makes 14.
        const double wait = now.Date().AddHours(hour) - now - 0.001;
        Clock::Skip(wait < 0 ? wait + DateTime::SecondsPerDay : wait);
        return Planned();
    }
    std::string Planned() {
        FrameLoop::Pause(true);
        std::string plan;
        for (const LocalNotification& each : phone->scheduled)
            plan += Format("{0}{1}:{2} {3}", plan.empty() ? "" : ", ", each.id,
                           std::round(each.fireTime - Clocks::DateTimeNow()), each.text);
        FrameLoop::Pause(false);
        EXPECT_THAT(phone->scheduled, testing::IsEmpty());
        return plan;
    }
    // Each under a key of its own, with its seconds for a text.
    std::string PlannedFor(std::initializer_list<int64_t> seconds) {
        messages.clear();
        for (int64_t each : seconds) messages.push_back({ToText(messages.size()), each, "text", {ToText(each)}});
        return Planned();
    }

    Owned<Phone> phone = Make<Phone>();
};

}

TEST_F(Reminders, ThePlayerGetsAtMostOneInEachInterval) {
    Start("");
    EXPECT_EQ(PlannedFor({}), "");
    EXPECT_EQ(PlannedFor({600}), "");
    EXPECT_EQ(PlannedFor({5000, 600}), "1:600 600");
    EXPECT_EQ(PlannedFor({600, 900, 20'000}), "1:900 900");
    EXPECT_EQ(PlannedFor({30'000, 20'000}), "1:20000 20000");
    // The distance must be more than 14,400 seconds: 54,400 lies exactly that far behind 40,000
    // and is dropped, 54,401 stays.
    EXPECT_EQ(PlannedFor({20'000, 40'000, 54'400, 54'401}), "1:20000 20000, 2:40000 40000, 3:54401 54401");
    EXPECT_EQ(PlannedFor({-50, 1201}), "1:-50 -50");
    EXPECT_EQ(phone->channels, "default_channel");
    EXPECT_TRUE(MobileNotificationManager::IsOpenedWithNotification());
}

TEST_F(Reminders, MessagesOfOneKeyBecomeTheLatestAndTheOthersStandAlone) {
    Start(R"(, "dailyPushes": ["day"])");
    // The ordinary build messages become one at their latest time, and of the two at 50,000 the
    // first keeps its text. The critical one stands apart in spite of its key. The five results
    // lie more than 14,400 seconds apart, so none is dropped for its distance.
    messages = {{"build", 20'000, "text", {"early"}},
                {"build", 50'000, "text", {"late"}},
                {"build", 50'000, "text", {"as late"}},
                {"build", 30'000, "text", {"between"}},
                {"0", 150'000, "text", {"zero"}},
                {"1", 200'000, "text", {"one"}},
                {"build", 250'000, "text", {"critical"}, true}};
    EXPECT_EQ(Planned(), "1:50000 late, 2:86400 daily, 3:150000 zero, 4:200000 one, 5:250000 critical");
}

TEST_F(Reminders, NoneComesInTheSilentHours) {
    Start(R"(, "dailyPushes": ["day", "day"], "useSilentHours": true)");
    messages.clear();
    EXPECT_EQ(PlannedAt(12), "1:86400 daily, 2:172800 daily");
    // A daily push that would fall into the silent hours comes earlier, at 17:00: from 23:30 that
    // is 17.5 hours or 63,000 seconds, from 2:00 it is 15 hours or 54,000.
    EXPECT_EQ(PlannedAt(23.5), "1:63000 daily, 2:149400 daily");
    EXPECT_EQ(PlannedAt(2), "1:54000 daily, 2:140400 daily");

    PlannedAt(12);
    auto atHour = [&](double hour) {
        // The clock stands at 12, so hour 26 is 2:00 tomorrow, 14 hours ahead. That is silent, and
        // unlike a daily push the message moves later, to 9:00, which is 21 hours ahead. 9:00
        // itself is no longer silent, and 22:45 not yet.
        messages = {{"key", int64_t((hour - 12) * Hour), "text", {"event"}}};
        const std::string plan = Planned();
        return plan.substr(0, plan.find(' '));
    };
    EXPECT_EQ(atHour(24 + 2), Format("1:{0}", 21 * Hour));
    EXPECT_EQ(atHour(23.5), Format("1:{0}", 21 * Hour));
    EXPECT_EQ(atHour(24 + 9), Format("1:{0}", 21 * Hour));
    EXPECT_EQ(atHour(22.75), Format("1:{0}", 10.75 * Hour));
}

TEST_F(Reminders, SilentHoursMayLieWithinADayOrBeNone) {
    struct Case {
        int from, to;
        std::string silent;
    };
    std::string members;
    // The first hour is silent and the last is not; 23 to 9 runs over midnight, and equal hours
    // leave none.
    const Case cases[] = {{23, 9, "0 1 2 3 4 5 6 7 8 23 "}, {18, 20, "18 19 "}, {5, 5, ""}};
    for (const Case& each : cases)
        members += Format(R"({0} "silentHoursFrom": {1}, "silentHoursTo": {2})",
                          members.empty() ? "," : R"( }, { "is": "PushNotifications",)", each.from, each.to);
    Start(members);
    const auto planners = Scenes::FindAll<PushNotifications>();
    for (size_t i = 0; i < std::size(cases); ++i) {
        std::string silent;
        for (int hour = 0; hour < 24; ++hour)
            if (planners[i]->IsHourInSilentZone(hour)) silent += Format("{0} ", hour);
        EXPECT_EQ(silent, cases[i].silent);
    }
}

TEST_F(Reminders, AModuleThatBreaksCostsOnlyThisPlan) {
    Start(R"(, "dailyPushes": ["day"])");
    messages.clear();
    PushNotifications::GetNotifications.Add<&Break>();
    // One failing handler empties the whole plan, the daily push included; once it is removed, the
    // next plan is complete again.
    EXPECT_EQ(Planned(), "");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Error in PushNotifications.GenPushes()", "a module broke"));
    PushNotifications::GetNotifications.Remove<&Break>();
    EXPECT_EQ(Planned(), "1:86400 daily");
}
