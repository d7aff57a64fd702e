#pragma once

#include "services/notifications/NotificationPort.h"

// The game's way to the device's notifications.
namespace MobileNotificationManager {

// In so many seconds.
void SendNotification(int64_t delay, std::string_view title, std::string_view message, int id);
// All that are scheduled.
void CancelNotifications();
// Registered with the device when it is first asked for.
const NotificationChannelRecord& NotificationChannel();
bool IsOpenedWithNotification();

}
