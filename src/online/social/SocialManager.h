#pragma once

#include "engine/object/Event.h"
#include "engine/object/Owned.h"
#include "online/social/SocialWrapper.h"

// The player on the social network. No network is connected so far: logged out, and without friends.
class SocialManager {
public:
    // A person: the player or a friend.
    class SocialData : public Object {
    public:
        std::string id, name;
        int level = 0;
    };
    using FriendList = std::vector<Owned<SocialData>>;

    static inline FriendList friends;
    static inline Event<const FriendList&> OnFriendsLoaded;
    // Whether it succeeded, and with which network.
    static inline Event<bool, SocialWrapper*> OnLogin;

    // Without it, nothing below does anything.
    static inline Ref<SocialWrapper> facebook;
    static bool facebookLoggedIn() { return facebook && facebook->IsLoggedIn(); }
    static void FacebookLogin(Callback<> onLoggedIn) {
        if (facebook) facebook->Login(std::move(onLoggedIn));
    }
    static void FacebookPostLevelUp(int level) {
        if (facebook) facebook->PostLevelUp(level);
    }
};
