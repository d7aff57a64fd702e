#pragma once

namespace Engine {

// What is unknown stays empty, or 0.
struct DeviceFacts {
    std::string model, name, type, processor, operatingSystem;
    int memoryMegabytes = 0, videoMemoryMegabytes = 0, processorMegahertz = 0;
    std::string language;  // as "en" or "ru_RU"
    std::string installer, installMode;
};

// The machine that the game runs on. A test puts another in its place.
class Device {
public:
    static Device& Current();
    static void SetCurrent(Device* device);  // null: the real one
    virtual ~Device() = default;

    virtual DeviceFacts Facts() const;
    // Random, made once and kept with the preferences, whose deletion it outlasts.
    std::string Id() const;
    // Refuses, with an error, a link without a scheme or into the file system: some come from servers.
    bool OpenLink(std::string_view link);
    virtual void MoveToBackground();
    // While the game runs, the screen doesn't go dark by itself.
    virtual void KeepScreenAwake();

    // The folder that other applications see too; empty when there is none.
    virtual std::string SharedFolder() const;
    // A desktop asks for none, and has no packages to list or launch.
    virtual bool HasPermission(std::string_view /*name*/) const { return true; }
    virtual void RequestPermission(std::string_view /*name*/) {}
    virtual std::vector<std::string> InstalledPackages() const { return {}; }
    // Throws when it fails.
    virtual void LaunchPackage(std::string_view package);

protected:
    virtual bool HandOverLink(const std::string& link);
};

}
