/*
 * Passes a stored profile between two editions through a file named after the receiving one. After
 * the local player's first load, Check looks for a file left for this edition; only when it has
 * none to offer does it ask the content server for a successor. An offered file goes through
 * OfferFile and DoLoad into a preview, while the other way leads through OfferDownload to Export.
 * isAnswered is set on each way out of the offer, since IsOffering reports on it.
 */
#include "online/legacy/ProfileTransfer.h"

#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/BackgroundDisk.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"
#include "state/player/Player.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/ZipFile.h"

FIELDS(ProfileTransfer, TransferSaveMessage, TransferConfirm, TransferLoadMessage, TransferLoadConfirm,
       TransferLoadDelete, PreviewModeFailMessage, TransferFilename)

namespace {

constexpr float permissionRetrySeconds = 0.1f;

// The writer passes the successor's identifier and the reader its own, so both editions must build
// the name in the same way.
Disk::Path TransferFileFor(std::string_view identifier) {
    return NativeTools::GetExternalSavePath(Format("{0}_transfer.temp", identifier));
}

// It comes from a server and becomes a file's name.
bool IsApplicationIdentifier(std::string_view text) {
    // The parameter is unsigned because isalnum is undefined for negative values. "com.game_2"
    // passes; "a..b" fails for its empty word and "a/b" for the slash.
    auto fits = [](uint8_t c) { return c < 128 && (std::isalnum(c) || c == '_'); };
    return !text.empty() && std::ranges::all_of(Split(text, '.'), [&](std::string_view word) {
        return !word.empty() && std::ranges::all_of(word, fits);
    });
}

// Any application can put something there: a pipe would never end. Only a plain file has a size.
bool IsWorthReading(const Disk::Path& file) {
    std::error_code error;
    // On an error file_size returns the largest value, so the comparison fails as well.
    return std::filesystem::file_size(file, error) <= ZipFile::MaxUnpackedBytes && !error;
}

void DeleteTransferFile(const Disk::Path& file) {
    std::error_code error;
    // A file that is already gone sets no error.
    std::filesystem::remove(file, error);
    if (error) Log::Error(Format("Can't delete {0}: {1}", file.string(), error.message()));
}

}

ProfileTransfer::ProfileTransfer() {
    DialogTitle = "TrasferTitle";
    queuesDialogs = true;
}

void ProfileTransfer::OnWake() {
    instance = this;
    Player::OnAfterLoaded.AddOnce<&ProfileTransfer::CheckTransfer>(this);
}

bool ProfileTransfer::IsOffering() {
    std::error_code unseen;
    return instance && !instance->isAnswered &&
           std::filesystem::exists(TransferFileFor(CurrentBundle::Identifier()), unseen);
}

void ProfileTransfer::CheckTransfer(Player& player, bool isFirstLoad) {
    if (isFirstLoad && Player::IsCurrent(&player)) StartRoutine(Check());
}

Routine ProfileTransfer::Check() {
    if (!co_await TryLoad()) co_await TrySave();
}

// The new edition

Task<bool> ProfileTransfer::TryLoad() {
    Ref<ProfileTransfer> self = this;
    std::optional<std::string> text;
    // Runs on every way out, the early return and the exception included. Only a text that can be
    // offered leaves the question open. `self` is checked because the component may go while the
    // file is read.
    Finally settle([&] {
        if (self && (!text || text->empty())) self->isAnswered = true;
    });
    const Disk::Path file = TransferFileFor(CurrentBundle::Identifier());
    if (std::error_code unseen; !std::filesystem::exists(file, unseen)) co_return false;
    if (IsWorthReading(file)) text = co_await BackgroundDisk::Read(file);
    if (!text) {
        // With the permission granted the file itself is at fault, and the exception ends Check
        // before TrySave. Without it the permission is requested and this attempt gives up, so the
        // file stays for a later start.
        if (NativeTools::HaveReadPermission()) throw std::runtime_error("Can't read " + file.string());
        NativeTools::RequestReadPermissions();
    }
    if (!text || text->empty() || !self) co_return false;
    // File and text are captured by value, as this coroutine may have ended when the offer is
    // made.
    Delay::Call({this, [=, this] { OfferFile(file, *text); }});
    co_return true;
}

void ProfileTransfer::OfferFile(Disk::Path file, std::string text) {
    // Only a profile that was stored here uses up the file. After a failed or rejected preview it
    // is still there to be offered again.
    Callback<bool> finished([file](bool replaced) {
        if (replaced) DeleteTransferFile(file);
    });
    Callback<int> answer(this, [=, this](int button) {
        // isAnswered stays unset here, since the second dialog settles it.
        if (button == 1) return AskToDelete(file);
        isAnswered = true;
        if (button == 0) DoLoad(text, finished);
    });
    Ask(answer, TransferLoadMessage, {TransferLoadConfirm, {TransferLoadDelete, DialogButton::Red}});
    StartRoutine(AwaitAnswer());
}

// It may be the only copy of that farm.
void ProfileTransfer::AskToDelete(Disk::Path file) {
    Callback<int> answer(this, [=, this](int button) {
        isAnswered = true;
        if (button == 0) DeleteTransferFile(file);
    });
    Ask(answer, Language::Get("transfer_delete"), {{TransferLoadDelete, DialogButton::Red}, Language::Get("Cancel")});
}

// Another dialog that takes the place of the question gives none.
Routine ProfileTransfer::AwaitAnswer() {
    constexpr float glanceSeconds = 5;
    // Looks every 5 seconds: if the queue becomes valid after 12, the offer counts as answered at
    // 15.
    do co_await Seconds(glanceSeconds);
    while (!Delay::CheckQueueValid());
    isAnswered = true;
}

void ProfileTransfer::DoLoad(std::string_view profileText, Callback<bool> finished) {
    // A refused Begin has not kept the callback, so it is called here; after a successful one
    // Finish calls it.
    if (!Begin(finished)) return finished(false);
    ProfileDictionary profile;
    try {
        profile = PlayerProfile::FromStoredText(profileText);
    } catch (...) {
        Log::Info("The transferred profile does not open: " + FailureText());
        // No load has begun and the stage is still Fetching, so this ends the preview without
        // reloading his own farm.
        return AfterPreviewLoad(false);
    }
    StartRoutine(bringing, LoadPreview(std::move(profile)));
}

Routine ProfileTransfer::LoadPreview(ProfileDictionary profile) {
    // Must come before Load: it announces the load as expected, and OnBeforeLoad would otherwise
    // end the preview and stop this routine.
    BeforePreviewLoad();
    co_await Player::Current()->Load(std::move(profile));
    AfterPreviewLoad(Player::Current() && Player::Current()->Loaded());
}

std::string ProfileTransfer::BlockSaves(bool& allowed) {
    allowed = false;
    return "ProfileTransferPreview";
}

void ProfileTransfer::ShowFailure() { Messages::ShowDialogQueued(DialogTitle, nullptr, PreviewModeFailMessage); }

// The outdated edition

Routine ProfileTransfer::TrySave() {
    const std::string host = ServerAddresses::Of(WebService::Content);
    if (host.empty()) co_return;
    WebRequest answer =
        co_await WebRequest::Get(Format("{0}/content/ANDROID/{1}/transfer.json", host, CurrentBundle::Identifier()));
    const JsonObject descriptor = answer.Failed() ? nullptr : JsonObject::FromJson(answer.Text());
    // A failed request ends here too, like an answer that names no successor.
    if (!descriptor["to"].IsText()) co_return;
    Successor successor{descriptor.Get("to", ""), descriptor.Get("store", "")};
    if (IsApplicationIdentifier(successor.identifier)) Delay::Call({this, [=, this] { OfferDownload(successor); }});
}

void ProfileTransfer::OfferDownload(Successor successor) {
    Callback<int> answer(this, [=, this](int button) {
        if (button == 0) Export(successor);
    });
    Messages::ShowDialogQueued(DialogTitle, answer, TransferSaveMessage, {TransferConfirm});
}

void ProfileTransfer::Export(const Successor& successor) {
    if (!NativeTools::HaveWritePermission()) {
        NativeTools::RequestWritePermissions();
        // The offer is shown again instead of waiting for the permission, so his next press finds
        // it granted or asks once more.
        return Delay::CallIn({this, [=, this] { OfferDownload(successor); }}, permissionRetrySeconds);
    }
    // The newer edition gets only what is stored.
    if (Player::Current()) Player::Current()->Save();
    // Told nothing, he might remove this edition, and the only copy of his farm with it.
    const std::string stored = Preferences::GetText(PlayerLoaderLocal::Slots[0]);
    // With nothing stored no file is written, and the store opens all the same.
    if (!stored.empty() && !Disk::Write(TransferFileFor(successor.identifier), stored))
        Messages::ShowDialogQueued(DialogTitle, nullptr, Language::Get("transfer_not_written"), {""});
    NativeTools::OpenURL(successor.store);
}
