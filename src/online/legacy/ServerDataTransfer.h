#pragma once

#include "engine/object/Task.h"
#include "engine/web/WebForm.h"
#include "online/network/MessageArgs.h"
#include "state/profile/ProfileDictionary.h"

// It is sent and signed by its name.
enum class ServerModeName : uint8_t {
    NONE,
    SAVE,
    PROFILE,
    DROP,
    FILE,
    CLOUD,
    GIFT_DEL,
    GIFT_REQ,
    GIFT_SEND,
    POST_GIFT,
    LIKE,
    INFO
};
ENUM(ServerModeName, NONE, SAVE, PROFILE, DROP, FILE, CLOUD, GIFT_DEL, GIFT_REQ, GIFT_SEND, POST_GIFT, LIKE, INFO)

// The client of the older profile server, which keeps one archive for each user id. Any number of exchanges run at
// once. While the service is off, each of them fails at once, without a request or a line in the log.
namespace ServerDataTransfer {

// The name of the signing key's first part among the Secrets; ServerConfig has the second.
inline constexpr std::string_view KeyPrefixSecret = "olderProfilesPrefix";

// The signed form. Arguments without a level get the local player's.
WebForm MakeRequest(ServerModeName mode, MessageArgs& args);
std::string PackProfile(const ProfileDictionary& profile, std::string_view userId);

// Empty when the server says that it holds no profile; none when nothing usable came.
// Without allowFail it asks until something does.
Task<std::optional<ProfileDictionary>> ProfileGet(std::string userId, bool allowFail);
// Whether it reached the server.
Task<bool> ProfileSend(ProfileDictionary profile, std::string userId, MessageArgs args);
// The program ends after it, however it went.
Task<> ProfileDrop(std::string userId);
// Not empty when the server has a profile of that user.
Task<std::string> ProfileAskURI(std::string userId);
// What the server answers about that user; none when the request fails.
Task<std::optional<std::string>> Ask(ServerModeName mode, std::string userId);

MessageArgs ArgsFor(std::string userId);

}
