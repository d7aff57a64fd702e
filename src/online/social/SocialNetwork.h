#pragma once

#include "engine/object/Callback.h"

// The port to the social network: what its own library does on a phone. Answers come on the main thread, at once or
// later, and a dialog answers however it was closed.
class SocialNetwork : public Object {
public:
    // Each operation fills what it has to tell. A cancelled dialog is no error.
    struct Answer {
        std::string error, raw, url, postId;
    };
    using Reply = Callback<const Answer&>;

    // In these, what is empty is not given.
    struct Invitation {
        std::string message;
        std::vector<std::string> recipients, filters, excludedIds;
        std::optional<int> maxRecipients;
        std::string data, title;
    };
    struct LinkPost {
        std::string link, title, description, picture;
    };
    struct FeedPost {
        std::string recipient, link, linkName, caption, description, picture, mediaSource;
    };

    // The one in use; null while the game has none.
    static SocialNetwork* Instance() { return instance; }
    // Before the player's first load. Without it the stand-in serves, if the service has an address.
    static void Use(SocialNetwork* network) { instance = network; }

    virtual void Init(Callback<> done) = 0;
    virtual bool IsInitialized() const = 0;
    virtual void ActivateApp() = 0;
    virtual void FetchDeferredAppLink(Callback<const Answer*> reply) = 0;
    virtual std::string AppId() const = 0;

    virtual void LogIn(std::vector<std::string> readPermissions, Reply reply) = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual void LogOut() = 0;
    // Empty without one. Never log or store it.
    virtual std::string AccessToken() const = 0;
    virtual void GraphGet(std::string pathAndQuery, Reply reply) = 0;

    virtual void AppRequest(Invitation invitation, Reply reply) = 0;
    virtual void ShareLink(LinkPost post, Reply reply) = 0;
    virtual void FeedShare(FeedPost post, Reply reply) = 0;

private:
    static inline Ref<SocialNetwork> instance;
};
