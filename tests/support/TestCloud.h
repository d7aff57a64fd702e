#pragma once

#include "online/legacy/ServerDataTransfer.h"
#include "state/profile/Base64.h"
#include "support/TestServer.h"

// What the stand-in holds as the older profile server.
namespace TestCloud {

inline constexpr std::string_view Path = "/profiles/";

inline void Put(TestServer& server, std::string_view user, const ProfileDictionary& profile, int level, int age = 0) {
    std::string archive = Base64::Encode(ServerDataTransfer::PackProfile(profile, user));
    server.Tell("older_profiles", {{"user", user}, {"archive", archive}, {"level", level}, {"age", age}});
}

// 0 without a profile.
inline int LevelOf(TestServer& server, std::string_view user) {
    return server.Tell("older_profiles", {{"user", user}}).AsObject().Get("level", 0);
}

// The profiles that have come to either service since the last look.
inline int TakeUploads(TestServer& server) {
    return int(std::ranges::count_if(server.Take(), [](const auto& request) { return !request.files.empty(); }));
}

}
