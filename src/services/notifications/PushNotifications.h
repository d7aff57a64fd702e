#pragma once

#include "core/language/StringLocale.h"
#include "core/time/DateTime.h"
#include "engine/object/Event.h"
#include "engine/scene/Component.h"

// Reminders that the device shows while the game is in the background: of finished work, and once a day of the game.
// They are planned when it goes there, and cancelled when it comes back.
class PushNotifications : public Component {
    OBJECT(PushNotifications, Component)
public:
    struct Message {
        std::string Key;       // of those of one key, the latest is left
        int64_t TimeLeft = 0;  // seconds from now
        std::string MessageTag;
        std::vector<std::string> MessageTagArguments;
        bool Critical = false;  // it stands alone, whatever its key
    };

    // An entity with events of its own to announce.
    class ISender {
    public:
        virtual std::vector<Message> PushMessage() = 0;

    protected:
        ~ISender() = default;
    };

    // For those that are no entities; they are asked at every planning.
    static inline Hook<std::vector<Message>()> GetNotifications;

    bool IsHourInSilentZone(int hour) const;

    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    struct TimeState {
        int64_t TimeTillEvent = 0;
        std::string Message;
    };
    // Those without a key are told apart by a number, which is 0 for all others.
    using StateKey = std::pair<std::string, uint32_t>;

    void GenPushes();
    void Plan();
    void GatherFromEntities();
    void GatherDailyPushes(DateTime now);
    bool AreHoursSilent() const { return useSilentHours && silentHoursFrom != silentHoursTo; }
    int64_t AfterSilentHours(int64_t seconds, DateTime now) const;
    void Schedule(const std::vector<TimeState>& events) const;

    void NotificationPush(const std::vector<Message>& messages);
    void NotificationPush(const Message& message);
    bool NotificationPush(const std::string& key, int64_t seconds, std::string_view tag,
                          std::span<const std::string> arguments);
    void NotificationPush(int64_t seconds, std::string_view tag, std::span<const std::string> arguments);

    int minFirstDelay = 1200;
    int minPushInterval = 14400;
    std::vector<StringLocale> dailyPushes;  // one for each day to come
    bool useSilentHours = false;
    // Hours of the day. The time from the first to the second may go over midnight.
    int silentHoursFrom = 23, silentHoursTo = 9;
    int safeTime = 17;  // the hour of the daily reminders of who leaves in the silent time

    std::map<StateKey, TimeState> states;
    uint32_t keylessCounter = 0;
};
