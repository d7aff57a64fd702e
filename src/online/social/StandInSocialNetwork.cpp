/*
 * Plays a social network with a test server for tokens and queries, a sheet for the dialogs and a
 * file for the posts. The account alone decides whether the player is logged in; the token may be
 * missing meanwhile, and the next query then asks for it again. Init restores the account from its
 * file before it reports back, a login writes that file and a logout removes it. After a wait, the
 * tasks check that the object still exists before they touch its members.
 */
#include "online/social/StandInSocialNetwork.h"

#include "core/language/Language.h"
#include "core/platform/BundleManager.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"
#include "online/network/ServerConfig.h"
#include "online/social/BundleDataFacebook.h"
#include "online/social/StandInSocialSheet.h"

namespace {

Disk::Path AccountFile() { return Disk::SaveFolder() / "test-network/account"; }
// Nothing is put between address and path, so the path brings its own slash, as "/test-login"
// does.
std::string GraphAddress(std::string_view path) { return ServerAddresses::Of(WebService::Social).append(path); }

}

Disk::Path StandInSocialNetwork::PostsFile() { return Disk::SaveFolder() / "test-network/posts.log"; }

std::string StandInSocialNetwork::AppId() const {
    auto* settings = BundleManager::GetData<BundleDataFacebook>();
    return settings ? settings->FacebookAppID : "";
}

// The login

void StandInSocialNetwork::Init(Callback<> done) {
    // There is room for one callback: an Init during a resume replaces it and shares the resume
    // that is under way. A later Init reads the account anew.
    onInitialized = std::move(done);
    if (resuming.IsDone()) resuming = Resume();
}

// A server that doesn't answer logs nobody out.
Task<> StandInSocialNetwork::Resume() {
    Ref<StandInSocialNetwork> self = this;
    account = Disk::Read(AccountFile()).value_or("");
    // The error is dropped on purpose: the account stays, the token stays empty, and Get tries
    // again with the first query.
    if (IsLoggedIn()) co_await FetchToken(account);
    if (!self) co_return;
    isInitialized = true;
    onInitialized();
}

// An empty result means success. Every failure returns before the token is set, so an earlier
// token survives it. If the object is gone the result is still success, which is why the callers
// check for themselves.
Task<std::string> StandInSocialNetwork::FetchToken(std::string wanted) {
    Ref<StandInSocialNetwork> self = this;
    WebForm form;
    form.AddField("account", wanted);
    WebRequest answer = co_await WebRequest::Post(GraphAddress("/test-login"), form, ServerConfig::LOADING_TIMEOUT);
    if (answer.Failed()) co_return answer.Error();
    std::string given = JsonObject::FromJson(answer.Text()).Get("access_token", "");
    if (given.empty()) co_return "the answer holds no token";
    if (self) token = given;
    co_return "";
}

void StandInSocialNetwork::LogIn(std::vector<std::string>, Reply reply) {
    StandInSocialSheet* sheet = StandInSocialSheet::Instance();
    if (!sheet) return reply({.error = "nothing can show the login"});
    auto chosen = [this, reply](const std::string& choice) {
        // A cancelled login gives the same empty answer as a successful one. For a player who was
        // logged out, IsLoggedIn tells them apart.
        if (choice.empty()) reply({});
        else Enter(choice, reply);
    };
    sheet->AskAccount({this, chosen});
}

Task<> StandInSocialNetwork::Enter(std::string chosen, Reply reply) {
    Ref<StandInSocialNetwork> self = this;
    Answer answer;
    answer.error = co_await FetchToken(chosen);
    if (!self) co_return;
    // The account changes only once its token is there, so a failed login leaves the former
    // account, its token and its file as they were. The reply goes out in either case.
    if (answer.error.empty()) Disk::Write(AccountFile(), account = chosen);
    else if (auto* sheet = StandInSocialSheet::Instance()) sheet->Tell(Language::Get("test_network_unreachable"));
    reply(answer);
}

// The server isn't told. Without the file, the next Init finds an empty account, which means
// logged out.
void StandInSocialNetwork::LogOut() {
    account.clear();
    token.clear();
    std::error_code ignored;
    remove(AccountFile(), ignored);
}

// Queries

void StandInSocialNetwork::GraphGet(std::string pathAndQuery, Reply reply) {
    Get(std::move(pathAndQuery), std::move(reply));
}

Task<> StandInSocialNetwork::Get(std::string pathAndQuery, Reply reply) {
    Ref<StandInSocialNetwork> self = this;
    // The case after a start at which the server didn't answer. If this attempt fails too, the
    // query still goes out with an empty token, and the caller gets whatever comes back.
    if (IsLoggedIn() && token.empty()) co_await FetchToken(account);
    if (!self) co_return;
    // "/me" becomes "/me?access_token=...", and "/me?fields=id" becomes
    // "/me?fields=id&access_token=...".
    pathAndQuery += pathAndQuery.find('?') == pathAndQuery.npos ? '?' : '&';
    pathAndQuery += "access_token=" + WebForm::Escape(token);
    WebRequest answer = co_await WebRequest::Get(GraphAddress(pathAndQuery), ServerConfig::LOADING_TIMEOUT);
    // Error and text are both passed on. No member is used here, so the reply comes even if the
    // object went during the request.
    reply({.error = answer.Error(), .raw = std::string(answer.Text())});
}

// Dialogs

void StandInSocialNetwork::AppRequest(Invitation invitation, Reply reply) {
    JsonObject entry{{"title", invitation.title}, {"message", invitation.message}};
    // Only the first filter is recorded. The recipients, the excluded ids, the maximum and the
    // data don't reach the file.
    if (!invitation.filters.empty()) entry.Set("filter", invitation.filters.front());
    OfferToSend("invite", invitation.title, invitation.message, entry, std::move(reply));
}

void StandInSocialNetwork::ShareLink(LinkPost post, Reply reply) {
    JsonObject entry{
        {"title", post.title}, {"description", post.description}, {"link", post.link}, {"picture", post.picture}};
    OfferToSend("share", post.title, post.description, entry, std::move(reply));
}

void StandInSocialNetwork::FeedShare(FeedPost post, Reply reply) {
    JsonObject entry{{"to", post.recipient},    {"title", post.linkName},
                     {"caption", post.caption}, {"description", post.description},
                     {"link", post.link},       {"picture", post.picture}};
    OfferToSend("feed", post.linkName, post.description, entry, std::move(reply));
}

void StandInSocialNetwork::OfferToSend(std::string_view kind, std::string heading, std::string text, JsonObject entry,
                                       Reply reply) {
    StandInSocialSheet* sheet = StandInSocialSheet::Instance();
    // Without a sheet or a login the reply comes at once, with an error.
    if (!sheet || !IsLoggedIn()) return reply({.error = sheet ? "not logged in" : "nothing can show the dialog"});
    entry.Set("kind", kind);
    entry.Set("from", account);
    // Cancelling gives an answer with neither error nor post id, so only a stored post has an id.
    auto closed = [this, entry, reply](const std::string& choice) { reply(choice.empty() ? Answer() : Send(entry)); };
    sheet->AskToSend(kind, heading, text, {this, closed});
}

SocialNetwork::Answer StandInSocialNetwork::Send(const JsonObject& entry) const {
    // The whole file is read and written again with one more line.
    const std::string posts = Disk::Read(PostsFile()).value_or("") + entry.ToJson() + '\n';
    if (!Disk::Write(PostsFile(), posts)) return {.error = "the post was not stored"};
    // The number is the count of lines including the new one, whoever wrote them: after two
    // earlier entries of any kind, the account "a" gets "a_3".
    return {.postId = Format("{0}_{1}", account, std::ranges::count(posts, '\n'))};
}
