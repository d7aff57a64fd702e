#pragma once

#include "engine/scene/Component.h"
#include "services/StandInLog.h"
#include "services/notifications/NotificationPort.h"

// On a desktop it stands behind the port, unless somebody has taken that. It shows nothing, and only notes the calls.
class StandInNotifications : public Component, public NotificationPort {
    OBJECT(StandInNotifications, Component)
public:
    static constexpr std::string_view FileName = "notifications.log";

    void OnWake() override;

    void RegisterChannel(const NotificationChannelRecord& channel) override;
    void Schedule(const LocalNotification& notification) override;
    void CancelAll() override;
    bool IsOpenedWithNotification() const override { return false; }

private:
    StandInLog log{FileName};
};
