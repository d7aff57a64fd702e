#pragma once

#include "core/language/StringLocale.h"
#include "engine/draw/Bitmap.h"
#include "engine/object/Task.h"
#include "online/remote/Profile.h"
#include "online/social/SocialWrapper.h"
#include "state/player/PlayerStored.h"

// The player on the social networks, and his friends. All of it is the local player's: a visited friend's section is
// inert. While the service has no address there is no wrapper, and what needs one does nothing.
class SocialManager : public PlayerStored<SocialManager> {
    OBJECT(SocialManager, PlayerStoredBase)
public:
    using SocialData = ::SocialData;
    using SocialID = ::SocialID;
    using SocialGame = ::SocialGame;
    using FriendList = SocialWrapper::People;
    static constexpr std::string_view NameShort = "sm", NameFull = "SocialManager";

    // Without one, nothing that needs a social network should be offered.
    static bool IsServiceOn();
    // The own record; null until the first login.
    static SocialData* player() { return ownRecord; }

    // Whether it succeeded, and with which network. The own record comes later.
    static inline Event<bool, SocialWrapper*> OnLogin;
    // His farm on the older profile server has become a profile on the profile service.
    static inline Event<const Gaming&> OnOldGamingFound;

    // The network "fb"

    static SocialWrapper* Facebook() { return GetWrapper(SocialData::MainNetwork); }
    static bool facebookLoggedIn() { return Facebook() && Facebook()->IsLoggedIn(); }
    static void FacebookLogin(Callback<> onLoggedIn = {}) { Login(Facebook(), std::move(onLoggedIn)); }
    static void FacebookLogout() { Logout(Facebook()); }
    static void FacebookPostLevelUp(int level) { PostLevelUp(Facebook(), level); }
    static void GetFriends() { GetFriends(Facebook()); }
    // Invites those who don't play yet.
    static void AppRequest();
    static void OpenGroupFBApp();
    // No reminder is posted.
    static void PostFriendReminder(int /*gamingId*/) {}

    // Any network; the wrapper may be null

    static SocialWrapper* GetWrapper(std::string_view name);
    // Empty before the player's first load.
    static std::vector<SocialWrapper*> SocialAvailable();
    static void Login(SocialWrapper* wrapper, Callback<> onLoggedIn = {});
    // The callback comes after a logout and without a wrapper, but not when he wasn't logged in.
    static void Logout(SocialWrapper* wrapper, Callback<> onLoggedOut = {});
    static void GetMyInfo(SocialWrapper* wrapper, Callback<SocialData&> callback = {});
    static void GetGames(SocialWrapper* wrapper, Callback<const SocialWrapper::Games&> callback = {});
    static void PostLevelUp(SocialWrapper* wrapper, int level);
    static void InviteFriends(SocialWrapper* wrapper, std::string title, std::string message, int maximum,
                              FriendSelectionType selection);
    static Task<> TransferProfile(Ref<SocialWrapper> wrapper);
    bool preventPosting() const { return PreventPostingFriends; }

    // Friends (SocialFriends.cpp)

    // The bot, when there is one, is the first. A load replaces the records; only a load removes one.
    static inline FriendList friends;
    // After each merge of a network's friends.
    static inline Event<const FriendList&> OnFriendsLoaded;
    // The first of that id, or null.
    static SocialData* FindFriend(std::string_view id, std::string_view network = SocialData::MainNetwork);
    static void GetFriends(SocialWrapper* wrapper);
    // Asks the profile service for the profile ids that friends lack.
    static void UpdateIDs();
    // The friend whom everybody has; null without one.
    static SocialData* Bot();
    static bool IsBot(int gamingId);
    static bool IsBot(std::string_view id);
    // Of their profiles, one request runs at a time. The answer comes by the record's OnServerResponse.
    static void DownLoadProfile(SocialData& person);
    void CheckLoad();

    // Photos (SocialPhotos.cpp)

    // The texture is the record's, and passes to the record that replaces it.
    using PhotoEventHandler = Callback<Texture&>;
    // Some frames later; never when he has no photo.
    static void LoadIcon(SocialData& person, PhotoEventHandler onLoaded = {});
    // None when there is no usable file. One that is too short for a photo gives a blank one, once.
    static Task<std::optional<Bitmap>> GetTextureAsync(Disk::Path file);
    static Task<bool> SaveTextureToFile(Bitmap picture, Disk::Path file);
    // Rounds the corners.
    static void ApplyMask(Bitmap& picture, float radius);
    // How far the point lies outside the rectangle that is smaller by the radius, in radii.
    static float RoundRect(Vector2 point, Vector2 halfSize, float radius);

    std::string_view GetNameShort() const override { return NameShort; }
    std::string_view GetNameFull() const override { return NameFull; }
    bool CanSave() const override { return true; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;
    void OnDestroy() override;

private:
    struct LoadIconData {
        // The record, or the one that a load has put in its place.
        SocialData* Person();

        Ref<SocialData> Data;
        std::string id;
        PhotoEventHandler OnLoadEvent;
        bool cacheFailed = false;
    };

    void OnAfterLoaded(Player& loaded, bool isFirstLoad);
    void StartUp();
    void CreateWrappers();
    void AddBot();
    void OnWrapperReady(SocialWrapper& wrapper);
    void OnWrapperLogin(SocialWrapper& wrapper, bool succeeded);
    static void SetPlayer(Owned<SocialData> record);
    static void TakeOwnRecord(Owned<SocialData>& record);
    static void MergeFriends(std::string_view network, FriendList& loaded);
    static void ReportIds(std::string& report);
    void OnClockSetBack();
    Routine ProfileLoader(Ref<SocialData> person);
    Routine LoadIconRoutine();
    Routine Serve(LoadIconData request);

    static inline Owned<SocialData> ownRecord;
    static inline Ref<SocialData> bot;

    // The wrappers that start with the game, so that a login lasts.
    std::vector<std::string> SocialConnected;
    bool addBot = false;
    std::string botName = "rosa";  // its id
    StringLocale botTitle = "rosa";
    bool applyMask = false;
    float maskRadius = 24;
    bool PreventPostingFriends = false, PreventPostingSelf = false;  // nothing reads the second

    bool isOwn = false;
    bool lacksFriends = false;  // a new farm knows nobody yet, though he stays logged in
    std::vector<Ref<SocialWrapper>> socials;
    RoutineHandle loader, photoLoadingRoutine;
    std::deque<LoadIconData> photoLoadingQueue;
};
