#pragma once

#include "core/time/DateTime.h"
#include "engine/object/Ref.h"

// How the device groups a game's notifications, and lets the player switch them off.
struct NotificationChannelRecord {
    std::string id, name, description;
    int importance = 0;
};

struct LocalNotification {
    int id = 0;  // a later one of the same id takes its place
    std::string channel, title, text, smallIcon, largeIcon;
    DateTime fireTime;
};

// The port to the device's notification service, which shows what was scheduled also when the game has ended.
class NotificationPort {
public:
    // Whoever implements the port puts itself here. Without one, nothing is shown.
    static inline Ref<NotificationPort> Current;

    virtual void RegisterChannel(const NotificationChannelRecord& channel) = 0;
    virtual void Schedule(const LocalNotification& notification) = 0;
    virtual void CancelAll() = 0;
    // The player came through one.
    virtual bool IsOpenedWithNotification() const = 0;

protected:
    ~NotificationPort() = default;
};
