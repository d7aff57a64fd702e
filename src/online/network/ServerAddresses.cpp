/*
 * Builds a service's address from the first host found: the one set for all services, then one
 * named in the URL, then the asset's entry. The secrets are checked only after that, so a service
 * without an address logs nothing.
 */
#include "online/network/ServerAddresses.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/profile/Secrets.h"

FIELDS(ServerAddresses, Addresses)

static std::string addressOfAll;

std::string ServerAddresses::Of(WebService service, std::span<const std::string_view> neededSecrets) {
    return Resolve(service, "", neededSecrets);
}

std::string ServerAddresses::Resolve(WebService service, std::string_view url,
                                     std::span<const std::string_view> neededSecrets) {
    const size_t scheme = url.starts_with('/') ? url.npos : url.find("://");
    const size_t path = scheme == url.npos ? 0 : std::min(url.find('/', scheme + 3), url.size());
    std::string address = addressOfAll;
    if (address.empty()) address = url.substr(0, path);
    if (address.empty() && Instance()) address = Instance()->Addresses[service];
    while (address.ends_with('/')) address.pop_back();
    if (address.empty()) return "";

    auto missing =
        std::ranges::find_if(neededSecrets, [](std::string_view name) { return Secrets::Get(name).empty(); });
    if (missing == neededSecrets.end()) return address.append(url.substr(path));
    if (static std::set<WebService> told; told.insert(service).second)
        Log::Error(Format("The service {0} stays off: the secret \"{1}\" is not set", service, *missing));
    return "";
}

std::string ServerAddresses::OnStandIn(std::string_view path) {
    return addressOfAll.empty() ? "" : addressOfAll + std::string(path);
}

void ServerAddresses::PointAllAt(std::string address) { addressOfAll = std::move(address); }
