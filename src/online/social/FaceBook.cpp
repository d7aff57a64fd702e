/*
 * Passes logins, queries and dialogs on to the SocialNetwork instance, and turns its answers into
 * records, callbacks and events. OnWake has to come first, as it sets the network that the other
 * methods use without a check. Init and Login follow; friends and games are asked for only when
 * someone is logged in, and a dialog opens the login instead when nobody is. Query handles the
 * JSON requests, while pictures are fetched by a routine with a web request of its own.
 */
#include "online/social/FaceBook.h"

#include "core/platform/BundleManager.h"
#include "core/text/StringUtils.h"
#include "core/time/Clocks.h"
#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"
#include "online/social/BundleDataFacebook.h"
#include "online/social/SocialManager.h"
#include "online/social/StandInSocialNetwork.h"

FIELDS(FaceBook)

namespace {

// Indexed by the value of FriendSelectionType, so the order must follow that enum. For ALL nothing
// is looked up or sent.
constexpr std::string_view FriendFilterTypes[] = {"None (default)", "app_users", "app_non_users"};
// Ten times what is asked for.
constexpr size_t mostFriendsInAnAnswer = 5000;

// A bundle without these settings counts as public_profile, which decides both the login's first
// permission and whether GetGames asks at all.
BundleDataFacebook::ProfileDataType ConnectionType() {
    auto* settings = BundleManager::GetData<BundleDataFacebook>();
    return settings ? settings->connectionType : BundleDataFacebook::ProfileDataType::public_profile;
}

std::string WithEach(std::string text, std::string_view part, std::string_view replacement) {
    for (size_t at = 0; !part.empty() && (at = text.find(part, at)) != text.npos; at += replacement.size())
        text.replace(at, part.size(), replacement);
    return text;
}

// The first key that yields a text wins. The second one begins with a stray quotation mark and is
// meant literally.
std::optional<std::string> PersonIdIn(const JsonObject& json) {
    for (std::string_view key : {"id", "\"id", "uid"})
        if (auto id = json[key].As<std::string>()) return id;
    return std::nullopt;
}

// Letters beyond Latin may arrive as u-escapes that have lost their backslashes.
std::string RepairedName(std::string_view sent) {
    // A name that is too long is dropped as a whole, not cut.
    if (sent.size() > SocialData::LongestName) return "";
    std::string name(Trim(sent));
    if (name.find("u0") == name.npos) return name;
    // Backslashes that did arrive go first, so that none is doubled. Then "u0410u043d u0411"
    // becomes "u0410u043du0020u0411", and with a backslash before each "u0" it can be decoded as a
    // row of escapes.
    name = WithEach(WithEach(std::move(name), "\\", ""), " ", "u0020");
    return StringUtils::UnicodeToCharacter(WithEach(std::move(name), "u0", "\\u0"));
}

// The wrapper, the network and the person may each disappear during a wait, so they are held by
// references and tested again before use. The action is called only when there is a picture to
// show.
Routine LoadPicture(Ref<SocialWrapper> wrapper, Ref<SocialNetwork> network, Ref<SocialData> person,
                    Callback<SocialWrapper&, SocialData&, Texture&> action) {
    co_await NextFrame();
    const std::string host = ServerAddresses::Of(WebService::Social);
    if (!wrapper || !network || !person || host.empty()) co_return;
    // The id becomes part of the address, so one that gives no path step gets no request.
    const std::string step = SocialData::AsPathStep(person->GetSocialId(wrapper->GetName()));
    if (step.empty()) co_return;
    // Taken now, because the person may be gone by the time the picture is written.
    const Disk::Path file = person->PhotoPath();

    const std::string address =
        Format("{0}/{1}/picture?access_token={2}", host, step, WebForm::Escape(network->AccessToken()));
    WebRequest answer = co_await WebRequest::Get(address);
    std::optional<Bitmap> picture = answer.Failed() ? std::nullopt : answer.Picture();
    if (!picture) {
        Log::Warning("Error loading image: " + (answer.Failed() ? answer.Error() : "it is no picture"));
        co_await NextFrame();
        co_return;
    }
    // The file also serves a record that has taken this one's place meanwhile.
    if (person) person->SetPhoto(Make<Texture>(*picture));
    // This gives the bitmap away, so the texture has to be made from it before.
    Task<bool> saving = SocialManager::SaveTextureToFile(std::move(*picture), file);
    co_await saving;
    // The person may have vanished while the file was written. Whether the writing succeeded makes
    // no difference here.
    if (wrapper && person && person->Photo()) action(*wrapper, *person, *person->Photo());
}

}

void FaceBook::OnWake() {
    // A network that is already in place is kept. Otherwise StandInSocialNetwork takes its part,
    // so that the pointer is set in either case.
    if (!SocialNetwork::Instance()) SocialNetwork::Use(standIn = Make<StandInSocialNetwork>());
    network = SocialNetwork::Instance();
}

void FaceBook::OnApplicationPause(bool paused) {
    if (!paused && IsInitialized()) network->ActivateApp();
}

// Answers and error texts may quote the access token, so what is logged of them passes through
// here.
std::string FaceBook::WithoutToken(std::string text) const {
    return WithEach(std::move(text), network->AccessToken(), "***");
}

void FaceBook::LogNote(std::string_view text) const {
    Log::Info(WithoutToken(Format("<color=blue>FB:</color> {0}", text)));
}

// Starting and logging in

void FaceBook::Init(Completion completion) {
    if (IsInitialized()) {
        completion(*this);
        onInitComplete(*this);
        return;
    }
    // Stored before the call, in case the network answers from within it: InitComplete reads it.
    onInitComplete = std::move(completion);
    network->Init({this, [this] { InitComplete(); }});
}

void FaceBook::InitComplete() {
    network->ActivateApp();
    network->FetchDeferredAppLink({this, [this](const Answer* result) { DeepLinkCallback(result); }});
    // The caller's completion runs before the subscribers of the event.
    onInitComplete(*this);
    OnInitComplete(*this);
}

// No link leads anywhere in the game.
void FaceBook::DeepLinkCallback(const Answer* result) const {
    if (!result) return Log::Info("Depp link: result NULL! ");
    if (!result->raw.empty()) Log::Info(WithoutToken("Depp link raw result: " + result->raw));
    if (result->url.empty()) Log::Info("Depp link: url NULL! ");
}

void FaceBook::Login(Completion completion) {
    auto finish = [this, completion](const Answer& answer) {
        if (!answer.error.empty()) LogNote("login error " + answer.error);
        // An answer without an error is not enough: someone must be logged in afterwards. The
        // completion hears only of success, the event of both outcomes.
        const bool succeeded = answer.error.empty() && IsLoggedIn();
        if (succeeded) completion(*this);
        OnLogin(*this, succeeded);
    };
    // With a login already there, the caller still gets the completion and the event, at once and
    // without a dialog.
    if (IsLoggedIn()) finish({});
    else network->LogIn({ToText(ConnectionType()), "user_friends"}, {this, finish});
}

// When it returns false, it has started a login and the caller gives up. The dialog that was asked
// for isn't resumed afterwards, so it has to be asked for again.
bool FaceBook::EnsureLoggedIn() {
    if (IsLoggedIn()) return true;
    Login({});
    return false;
}

// Queries

void FaceBook::Query(std::string path, std::string_view what, std::function<void(const JsonObject&)> use) {
    // `what` is kept as a view until the answer comes, so callers must pass text that lives that
    // long, such as a literal. After an error, `use` isn't called, and the failure shows only in
    // the log.
    auto receive = [this, what, use](const Answer& answer) {
        if (answer.error.empty()) use(JsonObject::FromJson(answer.raw));
        else LogNote(Format("{0} load error: {1}", what, answer.error));
    };
    network->GraphGet(std::move(path), {this, receive});
}

void FaceBook::GetMyInfo(Callback<Owned<SocialData>&> action) {
    Query("/me?fields=id,birthday,name,gender", "Player", [this, action](const JsonObject& json) {
        // Parse would make an id of whatever came.
        Owned<SocialData> record = PersonIdIn(json) ? Parse(json) : nullptr;
        if (!record || record->id().empty()) return LogNote("Player load error: the answer holds no record");
        // The action gets the owner by reference and may take the record or let it go. This
        // reference tells whether it still exists for the event.
        Ref<SocialData> loaded = record;
        // Set before the action and the event, so that both already find the new id.
        id = record->id();
        action(record);
        if (loaded) OnCurrentPlayerLoaded(*this, *loaded);
    });
}

void FaceBook::GetFriends(Callback<People&> action) {
    if (!IsLoggedIn()) return;
    auto use = [this, action](const JsonObject& json) {
        People people;
        // Entries that are no objects are passed over, and so is everything beyond the limit.
        for (const JsonValue& entry : json.GetArray("data"))
            if (entry.IsObject() && people.size() < mostFriendsInAnAnswer) people.push_back(Parse(entry.AsObject()));
        // The event goes first, since the action gets the list itself and may take the records out
        // of it.
        OnFriendsLoaded(*this, people);
        action(people);
    };
    Query("/me/friends?limit=500&fields=installed,id,birthday,name,gender", "Friends", use);
}

void FaceBook::GetGames(Callback<const Games*> action) {
    // With any other connection type, or without a login, the action is never called, so a caller
    // can't count on an answer.
    if (ConnectionType() != BundleDataFacebook::ProfileDataType::public_profile || !IsLoggedIn()) return;
    Query("/me/ids_for_apps?limit=500", "Games", [this, action](const JsonObject& json) {
        JsonArray entries = json.GetArray("data");
        // An answer without the list ends here, also without a call of the action.
        if (!entries) return;
        Games games;
        for (const JsonValue& value : entries)
            if (JsonObject entry = value.AsObject()) {
                JsonObject app = entry.GetObject("app");
                // The last part is the player's own id within that app, paired with this network's
                // name.
                games.push_back({app.Get("name", ""), app.Get("id", ""), {entry.Get("id", ""), ToText(GetName())}});
            }
        action(&games);
    });
}

Owned<SocialData> FaceBook::Parse(const JsonObject& json) const {
    if (!json) return nullptr;
    auto person = Make<SocialData>();
    std::optional<std::string> personId = PersonIdIn(json);
    // A record without an id gets its whole JSON text as one, which keeps such people apart in a
    // list. GetMyInfo refuses that case beforehand, as the player's id must be a real one.
    person->SetSocialId(*this, personId ? *personId : json.ToJson());
    // "first_name" serves when "name" is missing or isn't text.
    person->name = RepairedName(json[json["name"].IsText() ? "name" : "first_name"].AsText());
    person->lastLoadTime = Clocks::Time();
    return person;
}

Routine FaceBook::DownloadPicture(Ref<SocialData> person, Callback<SocialWrapper&, SocialData&, Texture&> action) {
    // The loading runs as a routine of the current player, so without one nothing is fetched and
    // the action isn't called.
    if (!Player::Current()) co_return;
    RoutineHandle loader = Player::Current()->StartRoutine(LoadPicture(this, network, person, action));
    co_await loader;
}

// Dialogs

void FaceBook::InviteFriends(std::string title, std::string message, FriendSelectionType selection, int maximum,
                             Callback<SocialWrapper&, int> action) {
    if (!EnsureLoggedIn()) return;
    SocialNetwork::Invitation invitation{.message = std::move(message), .data = "{}", .title = std::move(title)};
    // A maximum of 0 or less sets no limit.
    if (maximum > 0) invitation.maxRecipients = maximum;
    if (selection != FriendSelectionType::ALL) invitation.filters.emplace_back(FriendFilterTypes[int(selection)]);
    // The action and the event get 1 when the dialog has closed, not the number of people who were
    // invited.
    auto closed = [this, action](const Answer&) {
        action(*this, 1);
        OnFriendsInvited(*this, 1);
    };
    network->AppRequest(std::move(invitation), {this, closed});
}

void FaceBook::Share(std::string link, std::string title, std::string message, std::string picture,
                     Callback<SocialWrapper&, const std::string&> action) {
    if (!EnsureLoggedIn()) return;
    // The post's id is passed on as it came, without a look at the answer's error.
    auto closed = [this, action](const Answer& answer) {
        action(*this, answer.postId);
        OnShared(*this, answer.postId);
    };
    network->ShareLink({link, title, message, picture}, {this, closed});
}

void FaceBook::Remind(int gamingId, std::string link, std::string linkName, std::string caption,
                      std::string description, std::string picture, Callback<SocialWrapper&, int> action) {
    if (!EnsureLoggedIn()) return;
    // The answer isn't read; the gaming's id is kept from the call, so that the receivers know
    // whom the reminder was for.
    auto closed = [this, action, gamingId](const Answer&) {
        action(*this, gamingId);
        OnRemind(*this, gamingId);
    };
    // The values go by position, so their order must follow the fields of the network's structure.
    // The first and the last stay empty.
    network->FeedShare({"", link, linkName, caption, description, picture, ""}, {this, closed});
}
