#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "services/analytics/AttributionPort.h"

// Starts the attribution service, and hears from it what brought the player here.
class AppsFlyerVostek : public Component, public AttributionPort::Receiver {
    OBJECT(AppsFlyerVostek, Component)
public:
    static AppsFlyerVostek* Instance() { return instance; }

    // Of the installation, and of the last opening by a link. None until the service has told something readable.
    const JsonObject& ConversionData() const { return conversionData; }
    const JsonObject& AppOpenAttribution() const { return appOpenAttribution; }

    void OnWake() override { instance = this; }
    void OnStart() override;

    void OnConversionData(std::string_view json) override;
    void OnConversionDataFailure(std::string_view) override {}
    void OnAppOpenAttribution(std::string_view json) override;
    void OnAppOpenAttributionFailure(std::string_view) override {}

private:
    static inline Ref<AppsFlyerVostek> instance;

    bool isDebug = false, getConversionData = false;

    JsonObject conversionData = nullptr, appOpenAttribution = nullptr;
};
