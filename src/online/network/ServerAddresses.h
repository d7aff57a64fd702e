#pragma once

#include "core/data/DataAssetInstance.h"
#include "engine/object/Enum.h"

// Whoever answers at Connectivity, whatever he says, proves that the network can be reached.
enum class WebService { Profiles, OlderProfiles, Content, Statistics, SystemLog, Social, Promotion, Connectivity };
ENUM(WebService, Profiles, OlderProfiles, Content, Statistics, SystemLog, Social, Promotion, Connectivity)

// Where the game's services are. A service without an address is off, and its client sends and logs nothing.
class ServerAddresses : public DataAssetInstance<ServerAddresses> {
    OBJECT(ServerAddresses, Object)
public:
    // As "https://host", for the client to add its path; empty when the service is off. It is off too, with one
    // error in the log, while one of the Secrets that it needs is missing.
    static std::string Of(WebService service, std::span<const std::string_view> neededSecrets = {});
    // The whole address for a setting that is a path on the service's host, or names a host of its own in its place.
    static std::string Resolve(WebService service, std::string_view url,
                               std::span<const std::string_view> neededSecrets = {});
    // In place of the settings, for every service. Empty gives the settings back.
    static void PointAllAt(std::string address);
    // Of a page on that server; empty without one.
    static std::string OnStandIn(std::string_view path);

private:
    std::map<WebService, std::string> Addresses;
};
