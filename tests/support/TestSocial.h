#pragma once

#include "online/social/SocialNetwork.h"

// A social network that the test plays: a member of any fixture, made before the player starts.
// A login succeeds and a dialog closes at once; a query waits for Give.
class TestSocial : public SocialNetwork {
public:
    TestSocial() { Use(this); }

    // Answers the oldest open query whose path begins so.
    void Give(std::string_view path, std::string raw, std::string error = "") {
        auto open = std::ranges::find_if(queries, [&](const auto& query) { return query.first.starts_with(path); });
        if (open == queries.end()) throw std::runtime_error("Nobody asked for " + std::string(path));
        Reply reply = open->second;
        queries.erase(open);
        reply({.error = std::move(error), .raw = std::move(raw)});
    }

    void Init(Callback<> done) override { initialized = true, done(); }
    bool IsInitialized() const override { return initialized; }
    void ActivateApp() override {}
    void FetchDeferredAppLink(Callback<const Answer*> reply) override { reply(nullptr); }
    std::string AppId() const override { return "app"; }
    void LogIn(std::vector<std::string> asked, Reply reply) override {
        permissions = std::move(asked);
        loggedIn = !refusal;
        reply({.error = refusal.value_or("")});
    }
    bool IsLoggedIn() const override { return loggedIn; }
    void LogOut() override { loggedIn = false; }
    std::string AccessToken() const override { return loggedIn ? "SECRET-TOKEN" : ""; }
    void GraphGet(std::string path, Reply reply) override { queries.emplace_back(std::move(path), std::move(reply)); }
    void AppRequest(Invitation invitation, Reply reply) override { invitations.push_back(invitation), reply({}); }
    void ShareLink(LinkPost post, Reply reply) override { links.push_back(post), reply({.postId = "post"}); }
    void FeedShare(FeedPost post, Reply reply) override { feed.push_back(post), reply({.postId = "post"}); }

    bool initialized = false, loggedIn = false;
    // The error with which logins end; an empty one is a player who cancels.
    std::optional<std::string> refusal;
    std::vector<std::string> permissions;
    std::vector<std::pair<std::string, Reply>> queries;
    std::vector<Invitation> invitations;
    std::vector<LinkPost> links;
    std::vector<FeedPost> feed;
};
