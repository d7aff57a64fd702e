/*
 * Plans the reminders anew each time the game is paused, and cancels them at its start and return.
 * A plan gathers events from entities, from the daily texts and from the listeners of a hook into
 * one map, where events of the same key merge. They are then moved out of the silent hours, sorted
 * by time and thinned out before they go to the device. The map lives only for the length of one
 * planning.
 */
#include "services/notifications/PushNotifications.h"

#include "core/platform/CurrentBundle.h"
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "services/notifications/MobileNotificationManager.h"
#include "state/entities/PlayerEntities.h"

FIELDS(PushNotifications, minFirstDelay, minPushInterval, dailyPushes, useSilentHours, silentHoursFrom, silentHoursTo,
       safeTime)

void PushNotifications::OnStart() { MobileNotificationManager::CancelNotifications(); }

void PushNotifications::OnApplicationPause(bool paused) {
    if (paused) GenPushes();
    else MobileNotificationManager::CancelNotifications();
}

// The first hour belongs to the zone, the last doesn't. From 23 to 9, the hours 23 and 8 are
// silent and 9 isn't; from 1 to 5, only 1 to 4 are. Equal hours make an empty zone.
bool PushNotifications::IsHourInSilentZone(int hour) const {
    const bool overMidnight = silentHoursFrom > silentHoursTo;
    if (hour < silentHoursTo) return overMidnight || silentHoursFrom <= hour;
    return overMidnight && silentHoursFrom <= hour;
}

void PushNotifications::GenPushes() {
    try {
        Plan();
    } catch (...) {
        Log::Error("Error in PushNotifications.GenPushes()");
        Log::Error(FailureText());
    }
    // Also after a failure, or what was gathered until then would turn up in the next plan.
    states.clear();
    keylessCounter = 0;
}

void PushNotifications::Plan() {
    // The new plan replaces the old one as a whole; its ids start from 1 again.
    MobileNotificationManager::CancelNotifications();
    const DateTime now = Clocks::DateTimeNow();
    GatherFromEntities();
    GatherDailyPushes(now);
    GetNotifications.ForEach([&](const std::vector<Message>& messages) { NotificationPush(messages); });

    std::vector<TimeState> events;
    for (const auto& [key, event] : states) events.push_back(event);
    // Before the sorting and thinning, since the move brings all events of one night together at
    // the same moment.
    if (AreHoursSilent())
        for (TimeState& event : events) event.TimeTillEvent = AfterSilentHours(event.TimeTillEvent, now);
    std::ranges::stable_sort(events, {}, &TimeState::TimeTillEvent);
    Schedule(events);
}

void PushNotifications::GatherFromEntities() {
    const PlayerEntities* entities = PlayerEntities::Current();
    if (!entities) return;
    for (EntityBase* entity : entities->GetEntities()) {
        // A sender speaks for itself, so its job queue isn't looked at.
        if (auto* sender = dynamic_cast<ISender*>(entity)) {
            NotificationPush(sender->PushMessage());
            continue;
        }
        const EntityCategorySettings& category = entity->GetEntityData().Settings();
        const auto* jobs = category.Notification.IsAssigned() ? entity->GetData<ComponentJobQueueData>() : nullptr;
        if (!jobs) continue;
        // At home, those that end during a visit stay in their queue until the return.
        auto isRunning = [](const EntityJob* job) { return job->endingTime > Clocks::Time(); };
        auto next = std::ranges::find_if(jobs->GetJobs(), isRunning);
        // The category's name is the key, so its entities share one reminder: with jobs that end
        // in 600 and 900 seconds, only that of 900 is left.
        if (next != jobs->GetJobs().end())
            NotificationPush(category.Name, (*next)->endingTime - Clocks::Time(), category.Notification.tag, {});
    }
}

void PushNotifications::GatherDailyPushes(DateTime now) {
    const int hour = now.Hour();
    // Normally the first comes a day from now, at the hour at which the player left.
    int64_t first = DateTime::SecondsPerDay;
    if (AreHoursSilent() && IsHourInSilentZone(hour)) {
        // The silent time ends only tomorrow for who leaves before midnight. With the default
        // hours, leaving at 23:30 gives 17:00 of the next day, 63000 seconds on; leaving at 2:00
        // gives 17:00 of the same day, 54000 on.
        const bool isEvening = silentHoursFrom > silentHoursTo && hour >= silentHoursFrom;
        first = int64_t(now.Date().AddDays(isEvening).AddHours(safeTime) - now);
    }
    for (const StringLocale& text : dailyPushes) {
        NotificationPush(first, text.tag, {});
        first += DateTime::SecondsPerDay;
    }
}

int64_t PushNotifications::AfterSilentHours(int64_t seconds, DateTime now) const {
    const DateTime event = now.AddSeconds(double(seconds));
    if (!IsHourInSilentZone(event.Hour())) return seconds;
    // Moves the event to the end of the silent time. From 23 to 9, one at 23:15 goes to 9:00 of
    // the next day, one at 3:00 to 9:00 of its own. Seen from 20:00, the latter's 25200 seconds
    // become 46800.
    return int64_t(event.Date().AddDays(event.Hour() >= silentHoursTo).AddHours(silentHoursTo) - now);
}

// The player gets one notification in each interval: the last of a group of events, once the next is far enough. The
// first group's is sent in place of the event that follows it, whose time then counts.
void PushNotifications::Schedule(const std::vector<TimeState>& events) const {
    // With the default limits, events at 600, 900, 5000 and 30000 seconds give two notifications.
    // 600 and 900 are held in turn; 5000 is past the first delay, so that of 900 is sent and 5000
    // counts as the last time. 5000 itself is then too near, and 30000 is sent, being 25000 later.
    const TimeState* held = nullptr;
    int64_t last = 0;
    // Each gets its own id, since one of the same id would replace the one before.
    int nextId = 1;
    auto send = [&](const TimeState& event, int64_t seconds) {
        MobileNotificationManager::SendNotification(event.TimeTillEvent, CurrentBundle::Name(), event.Message,
                                                    nextId++);
        last = seconds;
    };
    for (const TimeState& event : events) {
        if (held && last == 0 && event.TimeTillEvent > minFirstDelay) send(*held, event.TimeTillEvent);
        if (event.TimeTillEvent - last > minPushInterval) send(event, event.TimeTillEvent);
        else held = &event;
    }
}

void PushNotifications::NotificationPush(const std::vector<Message>& messages) {
    for (const Message& message : messages) NotificationPush(message);
}

void PushNotifications::NotificationPush(const Message& message) {
    if (message.Critical) NotificationPush(message.TimeLeft, message.MessageTag, message.MessageTagArguments);
    else NotificationPush(message.Key, message.TimeLeft, message.MessageTag, message.MessageTagArguments);
}

bool PushNotifications::NotificationPush(const std::string& key, int64_t seconds, std::string_view tag,
                                         std::span<const std::string> arguments) {
    const auto [event, isNew] = states.try_emplace({key, 0});
    // On equal times the earlier entry stays. The result tells whether this event was taken.
    if (!isNew && event->second.TimeTillEvent >= seconds) return false;
    event->second = {seconds, Language::GetWith(tag, arguments)};
    return true;
}

void PushNotifications::NotificationPush(int64_t seconds, std::string_view tag,
                                         std::span<const std::string> arguments) {
    // Counting starts at 1, so these can't meet a message whose key is empty, which has the number
    // 0.
    states[{"", ++keylessCounter}] = {seconds, Language::GetWith(tag, arguments)};
}
