/*
 * Notes the calls to the notification port in a log, with the values that identify them, in place
 * of showing anything.
 */
#include "services/notifications/StandInNotifications.h"

#include "engine/object/Fields.h"

FIELDS(StandInNotifications)

void StandInNotifications::OnWake() {
    // Whoever has the port already keeps it, so the order of waking decides.
    if (!NotificationPort::Current) NotificationPort::Current = this;
}

void StandInNotifications::RegisterChannel(const NotificationChannelRecord& channel) {
    log.Note("RegisterChannel", {channel.id, channel.name});
}

void StandInNotifications::Schedule(const LocalNotification& notification) {
    log.Note("Schedule", {notification.id, ToText(notification.fireTime), notification.title, notification.text});
}

void StandInNotifications::CancelAll() { log.Note("CancelAll"); }
