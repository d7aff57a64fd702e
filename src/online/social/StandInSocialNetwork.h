#pragma once

#include "engine/object/Task.h"
#include "engine/system/Disk.h"
#include "engine/system/Json.h"
#include "online/social/SocialNetwork.h"

// No real network: sample accounts of tools/server, sheets of our own, and a file in which posts end up.
// It remembers the account, and asks for a new token at each start.
class StandInSocialNetwork : public SocialNetwork {
public:
    // A line of JSON for each post and invitation.
    static Disk::Path PostsFile();

    void Init(Callback<> done) override;
    bool IsInitialized() const override { return isInitialized; }
    void ActivateApp() override {}
    void FetchDeferredAppLink(Callback<const Answer*> reply) override { reply(nullptr); }
    std::string AppId() const override;

    void LogIn(std::vector<std::string> readPermissions, Reply reply) override;
    bool IsLoggedIn() const override { return !account.empty(); }
    void LogOut() override;
    std::string AccessToken() const override { return token; }
    void GraphGet(std::string pathAndQuery, Reply reply) override;

    void AppRequest(Invitation invitation, Reply reply) override;
    void ShareLink(LinkPost post, Reply reply) override;
    void FeedShare(FeedPost post, Reply reply) override;

private:
    // Gives the error's text.
    Task<std::string> FetchToken(std::string wanted);
    Task<> Resume();
    Task<> Enter(std::string chosen, Reply reply);
    Task<> Get(std::string pathAndQuery, Reply reply);
    void OfferToSend(std::string_view kind, std::string heading, std::string text, JsonObject entry, Reply reply);
    Answer Send(const JsonObject& entry) const;

    bool isInitialized = false;
    Task<> resuming;
    Callback<> onInitialized;
    std::string account, token;
};
