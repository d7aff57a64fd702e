/*
 * Passes the game's notification calls on to whichever port is current, and does nothing when
 * there is none. Scheduling asks for the channel on its way, so that is registered before the
 * first notification reaches the device.
 */
#include "services/notifications/MobileNotificationManager.h"

#include "core/time/Clocks.h"

namespace MobileNotificationManager {

void SendNotification(int64_t delay, std::string_view title, std::string_view message, int id) {
    if (!NotificationPort::Current) return;
    // The port wants a moment, not a delay: at 12:00 a delay of 600 becomes 12:10.
    NotificationPort::Current->Schedule({.id = id,
                                         .channel = NotificationChannel().id,
                                         .title = std::string(title),
                                         .text = std::string(message),
                                         .smallIcon = "small",
                                         .largeIcon = "large",
                                         .fireTime = Clocks::DateTimeNow().AddSeconds(double(delay))});
}

void CancelNotifications() {
    if (NotificationPort::Current) NotificationPort::Current->CancelAll();
}

const NotificationChannelRecord& NotificationChannel() {
    static const NotificationChannelRecord channel{"default_channel", "Default Channel", "For Generic notifications",
                                                   /* the device's usual */ 3};
    static bool init = false;
    // The port is tested first, so a call that comes before there is one leaves the flag unset,
    // and a later call still registers the channel.
    if (NotificationPort::Current && !std::exchange(init, true)) NotificationPort::Current->RegisterChannel(channel);
    return channel;
}

bool IsOpenedWithNotification() {
    return NotificationPort::Current && NotificationPort::Current->IsOpenedWithNotification();
}

}
