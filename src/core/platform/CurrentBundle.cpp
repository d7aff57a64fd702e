/*
 * Answers which build is running. The plain facts come straight from the BuildSettings asset, or
 * from a default one while there is none. The platform takes a longer way: BundleManager matches
 * the identifier, the bundle names its platform, and ModifyPlatform has the last word. FullInfo
 * joins these facts with those of the device into one text.
 */
#include "core/platform/CurrentBundle.h"

#include "core/language/Language.h"
#include "core/platform/BuildSettings.h"
#include "core/platform/BundleManager.h"
#include "core/platform/NativeTools.h"
#include "engine/system/Device.h"

namespace CurrentBundle {

static const BuildSettings& Build() {
    // Static, because the getters return references into it.
    static const BuildSettings unnamed;
    const BuildSettings* authored = BuildSettings::Instance();
    return authored ? *authored : unnamed;
}

const std::string& Identifier() { return Build().Identifier; }
const std::string& Name() { return Build().Name; }
const std::string& Version() { return Build().Version; }
int Revision() { return Build().Revision; }

PlatformType Platform() {
    static std::optional<PlatformType> platform;
    if (!platform) {
        Bundle* bundle = BundleManager::CurrentBundle();
        // The value is in place before the hook runs, so a subscriber that asks Platform() gets it
        // as it stands and doesn't start the search again. Whoever subscribes after the first call
        // changes nothing.
        ModifyPlatform(platform.emplace(bundle ? bundle->Platform : PlatformType::ANDROID));
    }
    return *platform;
}

std::string PlatformName() {
    switch (Platform()) {
    case PlatformType::AMAZON: return "Amazon Appstore";
    case PlatformType::SAMSUNG: return "Galaxy Store";
    case PlatformType::XIAOMI: return "MI App Store";
    case PlatformType::IOS: return "App Store";
    case PlatformType::WEB: return "Facebook";
    case PlatformType::BAZAAR: return "Cafe Bazaar";
    default: return "Google Play";
    }
}

static std::string Measure(int amount, std::string_view unit) {
    // 2048 and "MB" give "2048 MB"; 0 or less counts as unknown and ends up as "n/a" in FullInfo.
    return amount > 0 ? Format("{0} {1}", amount, unit) : "";
}

std::string FullInfo() {
    DeviceFacts device = Device::Current().Facts();
    const std::pair<std::string_view, std::string> facts[] = {
        {"Device model", device.model},
        {"Device name", device.name},
        {"Device type", device.type},
        {"Processor", device.processor},
        {"System memory", Measure(device.memoryMegabytes, "MB")},
        {"Video memory", Measure(device.videoMemoryMegabytes, "MB")},
        {"Processor frequency", Measure(device.processorMegahertz, "MHz")},
        {"Operating system", device.operatingSystem},
        {"Bundle", Identifier()},
        {"Version", Version()},
        {"Revision", ToText(Revision())},
        {"Platform", ToText(Platform())},
        {"Engine version", Version()},  // the engine is released with the game
        {"Installer", device.installer},
        {"Install mode", device.installMode},
        {"Device id", Device::Current().Id()},
        {"IMEI", NativeTools::IMEI()},
        {"Device language", device.language},
        {"Game language", ToText(Language::CurrentLanguage())},
    };
    std::string info;
    for (const auto& [name, value] : facts) info += Format("{0}: {1}\n", name, value.empty() ? "n/a" : value);
    InfoCollector(info);
    return info;
}

}
