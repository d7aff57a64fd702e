#pragma once

#include "online/social/SocialNetwork.h"
#include "online/social/SocialWrapper.h"

// The network "fb", over SocialNetwork, which keeps the login and its token.
class FaceBook : public SocialWrapper {
    OBJECT(FaceBook, SocialWrapper)
public:
    void Init(Completion completion) override;
    void Login(Completion completion) override;
    void Logout() override { network->LogOut(); }
    void GetGames(Callback<const Games*> action) override;
    std::string_view GetName() const override { return SocialData::MainNetwork; }
    std::string GetSocialGameId() const override { return network->AppId(); }
    void GetMyInfo(Callback<Owned<SocialData>&> action) override;
    void GetFriends(Callback<People&> action) override;
    void InviteFriends(std::string title, std::string message, FriendSelectionType selection, int maximum,
                       Callback<SocialWrapper&, int> action) override;
    void Share(std::string link, std::string title, std::string message, std::string picture,
               Callback<SocialWrapper&, const std::string&> action) override;
    void Remind(int gamingId, std::string link, std::string linkName, std::string caption, std::string description,
                std::string picture, Callback<SocialWrapper&, int> action) override;
    Routine DownloadPicture(Ref<SocialData> person, Callback<SocialWrapper&, SocialData&, Texture&> action) override;

    bool IsLoggedIn() const override { return network->IsLoggedIn(); }
    bool IsInitialized() const override { return network->IsInitialized(); }
    std::string UserId() const override { return id; }

    // A person as the network describes him; null for no object.
    Owned<SocialData> Parse(const JsonObject& json) const;

    void OnWake() override;
    void OnApplicationPause(bool paused) override;

private:
    using Answer = SocialNetwork::Answer;

    void InitComplete();
    void DeepLinkCallback(const Answer* result) const;
    // Begins a login when he is not.
    bool EnsureLoggedIn();
    // The function gets the answer's object, or none for other text. An error is logged in its place.
    void Query(std::string path, std::string_view what, std::function<void(const JsonObject&)> use);
    void LogNote(std::string_view text) const;
    std::string WithoutToken(std::string text) const;

    Ref<SocialNetwork> network;
    Owned<SocialNetwork> standIn;
    Completion onInitComplete;
    std::string id;
};
