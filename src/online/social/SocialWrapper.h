#pragma once

#include "engine/scene/Component.h"
#include "online/social/SocialData.h"

// Whom an invitation may address.
enum class FriendSelectionType { ALL, PLAYERS, NON_PLAYERS };

// The connection to one social network. The social manager makes one of each concrete class. An operation that
// fails never calls its action; one that opens a dialog begins a login in its place while he is logged out.
class SocialWrapper : public Component {
    OBJECT(SocialWrapper, Component)
public:
    using People = std::vector<Owned<SocialData>>;
    using Games = std::vector<SocialGame>;
    using Completion = Callback<SocialWrapper&>;

    static inline Event<SocialWrapper&> OnInitComplete;
    static inline Event<SocialWrapper&, bool> OnLogin;
    static inline Event<SocialWrapper&, const People&> OnFriendsLoaded;
    static inline Event<SocialWrapper&, SocialData&> OnCurrentPlayerLoaded;
    static inline Event<SocialWrapper&, int> OnFriendsInvited;
    // With the post's id.
    static inline Event<SocialWrapper&, const std::string&> OnShared;
    // With the gaming id.
    static inline Event<SocialWrapper&, int> OnRemind;

    virtual void Init(Completion completion = {}) = 0;
    // The completion comes only on success; at once for a player who is logged in already.
    virtual void Login(Completion completion = {}) = 0;
    virtual void Logout() = 0;
    // Null is an answer without a list.
    virtual void GetGames(Callback<const Games*> action) = 0;
    virtual std::string_view GetName() const = 0;
    virtual std::string GetSocialGameId() const = 0;
    // These actions may take the records for their own.
    virtual void GetMyInfo(Callback<Owned<SocialData>&> action) = 0;
    virtual void GetFriends(Callback<People&> action) = 0;
    // A maximum below 1 is none.
    virtual void InviteFriends(std::string title, std::string message, FriendSelectionType selection, int maximum,
                               Callback<SocialWrapper&, int> action = {}) = 0;
    virtual void Share(std::string link, std::string title, std::string message, std::string picture,
                       Callback<SocialWrapper&, const std::string&> action = {}) = 0;
    virtual void Remind(int gamingId, std::string link, std::string linkName, std::string caption,
                        std::string description, std::string picture, Callback<SocialWrapper&, int> action = {}) = 0;
    // Into the record and its file.
    virtual Routine DownloadPicture(Ref<SocialData> person,
                                    Callback<SocialWrapper&, SocialData&, Texture&> action = {}) = 0;

    virtual bool IsLoggedIn() const { return false; }
    virtual bool IsInitialized() const { return false; }
    // The player's, once it has been read.
    virtual std::string UserId() const { return ""; }
};
