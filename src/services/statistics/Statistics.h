#pragma once

#include "engine/object/TaskGate.h"
#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "services/statistics/StatEvent.h"
#include "services/statistics/StatPurchaseEvent.h"

namespace Engine {
struct LogLine;
}
class StatisticsHandle;

// The one way in for statistics events. The hub hands each to those handles on its object that have declared its name,
// and to all when none has. It also uploads the log when the system-log service asks for that.
// The first hub stays, across scenes. No failure of a handle or a listener reaches the sender.
class Statistics : public Component {
    OBJECT(Statistics, Component)
public:
    using Handles = std::vector<Ref<StatisticsHandle>>;

    // With the event's name, the player's level and the parameters; also without a hub.
    static inline Event<std::string_view, int, std::span<const std::string>> OnEvent;

    // The name is a StatEvent, or any text.
    static void SetEvent(std::string_view eventName, std::span<const std::string> eventData = {});
    static void SetEvent(std::string_view eventName, const std::string& data) { SetEvent(eventName, {data}); }
    // Without it, two texts in braces would be taken for the two ends of one.
    static void SetEvent(std::string_view eventName, std::initializer_list<std::string> eventData) {
        SetEvent(eventName, std::span(eventData));
    }
    // The name is a StatPurchaseEvent, or any text. The type of a store's purchase is its currency code.
    static void SetEventPayment(std::string_view eventName, std::string_view type, float price);

    // The flush. Events of the start cause it at once; every other one moves it to SendTimeout after itself.
    static void SendEvents();
    static void StartTimer();
    static void StartTimer(int seconds);
    static void StopTimer();

    // Null when no handle has declared the name.
    static const Handles* GetSupported(std::string_view eventName);

    static int PlayerLevel() { return playerLevel; }
    static void SetPlayerLevel(int value) { playerLevel = value; }

    // Somebody wants this device's log: whoever has more to tell, tells it.
    static bool IsFirstWaveLog() { return instance && !instance->sysUrl.empty(); }
    // Begins to capture the log, once in a run: a capture that was switched off stays off.
    static void SubscribeHandle();
    void UploadSysLog(std::string line);

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { Store(); }

private:
    void CacheEvents();
    const Handles& TargetsOf(std::string_view eventName) const;
    JsonObject Serialize() const;
    void Deserialize(const JsonObject& state);
    void Store() const;

    static void HandleLog(const LogLine& line);
    Routine GetHandleAddress();
    Routine CacheSend();
    void UnSubscribeSysLog();
    static Task<> SendData(Ref<Statistics> hub, std::string line);

    static inline Ref<Statistics> instance;
    static inline int playerLevel = 0;

    int SendTimeout = 300;
    Handles handles;
    NameMap<Handles> eventHandleSupport;

    std::string sysUrl;
    RoutineHandle addressRequest;
    TaskGate uploadGate;
    int waitingUploads = 0;
};
