/*
 * Builds a player's sections, loads a profile into them and writes them back. A load is a routine:
 * Read takes the profile in and has the sections read it in two passes, Present raises the events,
 * and FinishLoad settles success or failure from the errors collected in lastLoadError. Saving
 * needs a successful load and is split into BeginSave and FinishSave, so that the autosave can
 * write in the background in between. The counter in saves tells it whether another save or load
 * came meanwhile. Only the current player gets a loader and saves.
 */
#include "state/player/Player.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "engine/object/Fields.h"
#include "engine/scene/Templates.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "services/statistics/Statistics.h"
#include "state/player/PlayerData.h"
#include "state/player/PlayerSettings.h"
#include "state/profile/PlayerLoaderBase.h"
#include "state/profile/PlayerProfile.h"

FIELDS(Player, playerTemplate)

namespace {

constexpr double autosaveSeconds = 180, blockedSaveRetrySeconds = 1, sessionBreakSeconds = 180;
// Far above any level table's end, and few enough to be counted through.
constexpr int highestLevel = 9999, mostSessions = 1'000'000'000;
constexpr std::string_view vaultKey = "save_vault";

GameVersion RunningVersion() { return GameVersion::Parse(CurrentBundle::Version()); }

// Storages stand before boosters size them in the custom data's early pass. Entities come last, so that they find
// orders, areas and items in place; a section that isn't listed comes just before them.
int PlaceInOrder(const PlayerStoredBase* section) {
    static constexpr std::string_view order[] = {"it", "cdt", "cq", "qm", "tut",  "ac",  "ltv",
                                                 "zn", "cms", "rm", "sm", "frew", "room"};
    if (section->GetNameShort() == "en") return INT_MAX;
    // A listed section gets its index, from 0 for "it" to 12 for "room"; an unlisted one gets the
    // end, 13.
    return int(std::ranges::find(order, section->GetNameShort()) - order);
}

PlayerStoredBase& CreateInactiveSection(const TypeInfo& type, SceneObject& parent) {
    SceneObject* authored = Templates::Find(Format("sections/{0}", type.name));
    SceneObject& object = authored ? InstantiateInactive(*authored, &parent) : SceneObject::Create(type.name, &parent);
    // Inactive before the component is added, so that the section doesn't wake before
    // CreateSections has given it its player.
    object.SetActive(false);
    Object* section = object.As(type.name);
    return static_cast<PlayerStoredBase&>(section ? *section : *object.AddComponent(type));
}

// A listener's failure is logged and goes no further, so it can't break off the load or save that
// raises the event.
template <class... Args, class... Given>
void Raise(std::string_view name, const Event<Args...>& event, Given&&... args) {
    if (std::string failures = event.CallSafe(args...); !failures.empty())
        Log::Error(Format("Error while {0} {1}", name, failures));
}

// Or lost play would look like a sound start.
void TellOfBackup() {
    Messages::ShowDialogQueued(Language::Get("backup_loaded_title"), nullptr, Language::Get("backup_loaded"), {""});
}

// What remains of a profile that is too old to be played on: its archive, in place of any earlier one.
ProfileDictionary VaultOf(ProfileDictionary discarded, GameVersion version) {
    std::string key(PlayerData::Key);
    // The earlier vault is taken out before archiving; otherwise each reset would wrap the
    // previous archive into the next and the profile would keep growing.
    if (JsonObject data = JsonObject::FromJson(ProfileText(discarded, key)); data && data.Remove(vaultKey))
        discarded[key] = data.ToJson();
    JsonObject vault{{ToText(version), PlayerProfile::ToStoredText(discarded)}};
    // This is the only entry, so the other sections find no text and start afresh.
    return {{key, JsonObject{{std::string(vaultKey), vault}}.ToJson()}};
}

}

Player& Player::Create() {
    SceneObject* group = current ? current->GetObject().Parent() : nullptr;
    SceneObject* authored = current ? current->playerTemplate.Get() : nullptr;
    return (authored ? Instantiate(*authored, group) : SceneObject::Create("Player", group))
        .GetOrAddComponent<Player>();
}

void Player::OnWake() {
    // The first player to wake becomes the current one. Later ones get their sections but neither
    // loader nor autosave; they are filled through Load with a given profile.
    if (!current) current = active = this;
    CreateSections();
    if (!IsCurrent(this)) return;
    loader = PlayerSettings::Get().CreateLoader();
    StartRoutine(Autosave());
}

// Not at waking: the rest of the scene has to subscribe first.
void Player::OnStart() {
    if (IsCurrent(this) && phase == LoadPhase::NotLoaded && !loading) Load();
}

void Player::CreateSections() {
    std::vector<PlayerStoredBase*> made;
    for (const TypeInfo* type : Types::DerivedFrom<PlayerStoredBase>())
        made.push_back(&CreateInactiveSection(*type, GetObject()));
    // Unlisted sections share one place, and the stable sort keeps them in the order in which the
    // types were found.
    std::ranges::stable_sort(made, {}, PlaceInOrder);
    for (PlayerStoredBase* section : made) {
        section->player = this;
        section->GetObject().SetAsLastSibling();
        sections.push_back(section);
    }
    // Only after all of them are listed and know their player, so that a waking section can
    // already find the others.
    for (PlayerStoredBase* section : made) section->GetObject().SetActive(true);
}

std::vector<PlayerStoredBase*> Player::Sections() const {
    std::vector<PlayerStoredBase*> alive;
    for (Component* section : sections)
        if (section) alive.push_back(static_cast<PlayerStoredBase*>(section));
    return alive;
}

void Player::SetEnabled(bool value) {
    for (PlayerStoredBase* section : Sections()) {
        Guarded(section, [&] { value ? section->OnActivated() : section->OnDeactivated(); });
        section->SetEnabled(value);
    }
}

void Player::SetLevel(int value) {
    // A rise over several levels, say from 3 to 5, raises the event once, with the new level
    // already set. ReadFacts writes the field directly, so loading raises none.
    if (std::exchange(level, value) < value) Raise("OnLevelUp", OnLevelUp, *this);
}

void Player::OnLevelUpAnimationCall(Player& player, int level) {
    Raise("OnLevelUpAnimation", OnLevelUpAnimation, player, level);
}

int Player::FBLevel() { return PlayerSettings::Get().SocialLevel; }
bool Player::FBAvailible() { return current && current->level >= FBLevel(); }

const std::string& Player::UserId() const { return !userID.empty() ? userID : !socialID.empty() ? socialID : IMEI(); }

const std::string& Player::IMEI() const {
    if (imei.empty()) imei = NativeTools::IMEI();
    return imei;
}

void Player::OnApplicationPause(bool paused) {
    if (!IsCurrent(this)) return;
    // By the wall clock: the other clocks stand still while the device sleeps.
    double now = Clock::UnixNow(), away = now - pausedAt.value_or(now);
    pausedAt = paused ? std::optional(now) : std::nullopt;
    if (!paused && away > sessionBreakSeconds) {
        // Paused at 1000 and resumed at 1200, the player was away for 200 seconds, more than the
        // 180 of a break, and a new session begins. Resuming without a known pause gives 0.
        ++sessionNumber;
        Raise("OnNewSession", OnNewSession, *this);
    }
    // On pausing too, because the system may end a paused app without further notice.
    Save();
}

// Loading

PlayerLoaderBase* Player::Loader() const { return loader; }

RoutineHandle Player::Load() {
    if (!loader) return {};
    StartRoutine(loading, FetchAndLoad());
    return loading;
}

RoutineHandle Player::Load(ProfileDictionary loaded) {
    StartRoutine(loading, RunLoad(std::move(loaded)));
    return loading;
}

Routine Player::FetchAndLoad() {
    // Kept in a local, since Present clears isFirstLoad before the last steps here need it.
    bool first = isFirstLoad;
    ProfileDictionary fetched;
    try {
        co_await loader->Load(*this, fetched);
    } catch (...) {
        lastLoadError = FailureText();
        loader->OnLoadFailed();
        // isFirstLoad stays set on this path, so the next attempt still counts as the first.
        FinishLoad(first);
        co_return;
    }
    // Read may run again for each older profile that the loader gives, but Present runs once, so
    // OnLoaded tells only of the profile that was settled on.
    co_await Read(std::move(fetched));
    // Nobody would repair it, and the next start would end the same way. One that fails in the middle of a run may well
    // load at the next start.
    while (first && !lastLoadError.empty() && loader->GiveOlder(lastLoadError, fetched))
        co_await Read(std::move(fetched));
    if (!lastLoadError.empty()) loader->OnLoadFailed();
    // Also after a failed read: Present leads to FinishLoad, which sets the final phase and tells
    // the listeners.
    co_await Present();
    if (first && Loaded()) loader->OnFirstLoadSucceeded();
    if (Loaded() && loader->GaveBackup()) Guarded(this, TellOfBackup);
}

Routine Player::RunLoad(ProfileDictionary loaded) {
    co_await Read(std::move(loaded));
    co_await Present();
}

Routine Player::Read(ProfileDictionary loaded) {
    BeginLoad(std::move(loaded));
    Raise("OnBeforeLoad", OnBeforeLoad, *this, isFirstLoad);
    // Only now: the listeners have tidied the farm that was shown.
    if (std::exchange(active, this).Id() != Id()) Raise("OnActiveChanged", OnActiveChanged, *this);

    co_await Enter(LoadPhase::BeforeDeserialize);
    // Before the sections, so that level, session and day are already those of the new profile
    // when they read.
    ReadFacts();
    std::vector<JsonObject> parsed = ParseSections();
    // Every section finishes this pass before any starts on Deserialize, so the second pass can
    // rely on what the first one set up elsewhere, such as the storage levels.
    ReadSections(&PlayerStoredBase::BeforeDeserialize, parsed);

    co_await Enter(LoadPhase::Deserialize);
    ReadSections(&PlayerStoredBase::Deserialize, parsed);
}

Routine Player::Present() {
    const bool first = isFirstLoad;
    // The sections are filled by now, and OnLoaded is still to come, so its listeners see the
    // result of any conversion made here.
    if (isVersionChanged) Raise("OnVersionChanged", OnVersionChanged, *this, savedVersion, RunningVersion());

    co_await Enter(LoadPhase::Load);
    RaiseLoaded();

    co_await Enter(LoadPhase::AfterLoad);
    Raise("OnAfterLoaded", OnAfterLoaded, *this, first);

    co_await NextFrame();
    isFirstLoad = false;
    FinishLoad(first);
}

Routine Player::Enter(LoadPhase next) {
    co_await NextFrame();
    SetPhase(next);
}

void Player::SetPhase(LoadPhase next) {
    // This is the duration of the phase that ends here, which is why it is logged before the new
    // one is set.
    double lasted = Clock::RealNow() - std::exchange(phaseBegan, Clock::RealNow());
    if (Statistics::IsFirstWaveLog() && phase > LoadPhase::NotLoaded && phase < LoadPhase::Success)
        Log::Info(Format("Load phase {0}: {1} ms", phase, RoundTo(lasted * 1000)), this);
    phase = next;
}

void Player::BeginLoad(ProfileDictionary loaded) {
    SetPhase(LoadPhase::BeforeLoad);
    // An autosave that is still writing must not finish as if it had stored the profile that
    // arrives now.
    ++saves;
    // Functions given to WhenLoaded from here on wait for this load.
    raisedLoaded = false;
    // Each attempt starts without the errors of the one before, or an older profile could never
    // succeed.
    lastLoadError.clear();
    profile = std::move(loaded);
    TryLoading("Version", [&] { SortOutVersion(); });
}

void Player::SortOutVersion() {
    savedVersion = GameVersion::Parse(ProfileText(profile, ProfileKey::Version));
    // With a reset version of 2.0, a profile from 1.9 is given up and counts as new.
    bool discarded = !profile.empty() && savedVersion < PlayerSettings::Get().ResetVersion;
    isNewProfile = isUnsavedProfile = profile.empty() || discarded;
    isVersionChanged = !isNewProfile && savedVersion != RunningVersion();
    // Only the current player's old profile is archived; another's is simply emptied. The
    // rewriters run for older profiles, not for one from a newer version, though both count as a
    // changed version.
    if (discarded) profile = IsCurrent(this) ? VaultOf(profile, savedVersion) : ProfileDictionary();
    else if (isVersionChanged && savedVersion < RunningVersion()) LegacyRewriters(profile, savedVersion);
    // After the vault is in place and before anything is parsed, so what listeners put into the
    // profile is read like saved data.
    if (isNewProfile && IsCurrent(this)) OnNewProfile(*this, profile);
}

void Player::ReadFacts() {
    // Unreadable text gives the least value, and numbers are held to the range: a level of "abc"
    // or "0" becomes 1, and "20000" becomes 9999.
    auto count = [&](std::string_view key, int least, int most) {
        return std::clamp(ParseNumber<int>(ProfileText(profile, key)).value_or(least), least, most);
    };
    level = count(ProfileKey::Level, 1, highestLevel);
    // The flag adds 1 on the first load of a run; loading again in the same run continues the
    // session.
    sessionNumber = count(ProfileKey::Session, 0, mostSessions) + isFirstLoad;
    // With 500 stored and the clock at 20, the offset is 480; a save when the clock shows 50 then
    // writes 530.
    playTimeOffset = count(ProfileKey::PlayTime, 0, INT_MAX) - Clock::Now();
    day.OnLoad(ProfileText(profile, ProfileKey::LastSave));
}

// A damaged text is an error, not "no data": the next save would replace it with a fresh section.
std::vector<JsonObject> Player::ParseSections() {
    std::vector<JsonObject> parsed;
    for (PlayerStoredBase* section : Sections()) {
        std::string_view text = ProfileText(profile, section->GetNameShort());
        std::string whyNot = "a value of another kind";
        // A damaged section still gets an empty entry, so that the list stays in step with the
        // sections.
        parsed.push_back(JsonValue::FromJson(text, &whyNot).value_or(JsonValue()).AsObject());
        if (!text.empty() && !parsed.back())
            AddLoadError(section->GetNameFull(), "Its text is no JSON object: " + whyNot);
    }
    return parsed;
}

void Player::ReadSections(void (PlayerStoredBase::*read)(const JsonObject&), std::span<const JsonObject> parsed) {
    // Sections and parsed objects are paired by position, so the sections must be the same as in
    // ParseSections. The index moves on before the read begins, so one that throws doesn't shift
    // those after it.
    for (size_t i = 0; PlayerStoredBase * section : Sections())
        TryLoading(section->GetNameFull(), [&] { (section->*read)(parsed[i++]); });
}

// One failing step doesn't keep the others from running, but its error makes the whole load fail,
// and with that saving is refused.
void Player::TryLoading(std::string_view what, const std::function<void()>& step) {
    try {
        step();
    } catch (...) {
        AddLoadError(what, FailureText());
    }
}

void Player::AddLoadError(std::string_view what, std::string_view message) {
    if (!lastLoadError.empty()) lastLoadError += '\n';
    lastLoadError += Format("{0} {1}: {2}", what, phase, message);
}

void Player::WhenLoaded(const Object* owner, std::function<void()> function) {
    if (raisedLoaded) function();
    else waitingForLoaded.emplace_back(owner, std::move(function));
}

void Player::RaiseLoaded() {
    // Set first, so that a waiting function which calls WhenLoaded again is served at once. The
    // list is emptied before the loop, so each function runs once and additions can't disturb it.
    raisedLoaded = true;
    for (const Callback<>& waiting : std::exchange(waitingForLoaded, {})) Guarded(this, waiting);
    Raise("OnLoaded", OnLoaded, *this, isFirstLoad);
}

void Player::FinishLoad(bool first) {
    // Only errors from fetching and reading count; failures of listeners are logged by Raise and
    // leave the load a success.
    SetPhase(lastLoadError.empty() ? LoadPhase::Success : LoadPhase::Failed);
    if (!Loaded()) Log::Error("The profile did not load:\n" + lastLoadError, this);
    Raise("OnLoadFinished", OnLoadFinished, *this, first);
    if (Statistics::IsFirstWaveLog())
        for (PlayerStoredBase* section : Sections()) Guarded(section, [&] { section->SelfTest(); });
}

// Saving

Routine Player::Autosave() {
    for (bool told = false;;) {
        co_await RealSeconds(autosaveSeconds);
        // It stays due: short lessons that keep meeting its moment would otherwise put it off for good.
        while (IsSavingBlocked()) co_await RealSeconds(blockedSaveRetrySeconds);
        bool stored = BeginSave(false);
        // Read after BeginSave, which has raised the counter itself; any difference after the wait
        // comes from someone else.
        if (const int begun = saves; stored) {
            co_await Preferences::SaveInBackground();
            // Whoever has saved meanwhile knows how that ended, and must not take this older state for his.
            if (begun != saves) continue;
            stored = FinishSave();
        }
        if (stored) told = false;
        else if (Loaded() && !std::exchange(told, true)) Guarded(this, TellOfFailedSave);
    }
}

// Or the player would go on for hours with a full disk.
void Player::TellOfFailedSave() {
    Messages::ShowDialogQueued(Language::Get("save_failed_title"), nullptr, Language::Get("save_failed"), {""});
}

bool Player::Save(bool forced) { return BeginSave(forced) && FinishSave(); }

bool Player::BeginSave(bool forced) {
    if (!IsCurrent(this)) return false;
    ++saves;
    if (HasFailedToLoad()) Log::Info("Can't save. There were errors during loading:\n" + lastLoadError);
    // Forcing passes over the blockers only; a failed load or a refusal from CanStore still
    // prevents the save.
    if (!Loaded() || !PlayerLoaderBase::CanStore.All(true) || (!forced && IsSavingBlocked())) return false;

    // In this order: sections ask whether the date has changed since the save before.
    WriteSections();
    WriteFacts();
    return loader && Guarded(this, [&] { loader->BeginSave(*this, profile); });
}

bool Player::FinishSave() {
    bool stored = false;
    Guarded(this, [&] { stored = loader->FinishSave(); });
    if (!stored) return false;
    isUnsavedProfile = false;
    Raise("OnSaved", OnSaved, *this);
    return true;
}

void Player::WriteSections() {
    for (PlayerStoredBase* section : Sections())
        Guarded(section, [&] {
            if (!section->CanSave()) return;
            // The profile entry is replaced after Serialize has returned, so a section that
            // throws, or that can't save now, keeps its earlier text. An empty object is written
            // as empty text, which ParseSections takes for no data and not for damage.
            JsonObject json = section->Serialize();
            profile[std::string(section->GetNameShort())] = json ? json.ToJson() : "";
        });
}

void Player::WriteFacts() {
    // While another player is shown, the save time stays as it was, so a day that began meanwhile
    // is still noticed when this profile is loaded again.
    if (Active() == this) profile[ProfileKey::LastSave] = day.OnSave();
    profile[ProfileKey::Level] = ToText(level);
    profile[ProfileKey::PlayTime] = ToText(int64_t(playTimeOffset + Clock::Now()));
    profile[ProfileKey::Device] = IMEI();
    profile[ProfileKey::Session] = ToText(sessionNumber);
    profile[ProfileKey::Version] = ToText(RunningVersion());
    profile[ProfileKey::Format] = "fix";
}

bool Player::IsSavingBlocked() {
    bool allowed = true;
    // The same walk over CanSave as in GetSaveBlockerList, with the names ignored and just the
    // answer kept.
    Guarded(nullptr, [&] { CanSave.ForEach([](const std::string&) {}, allowed); });
    return !allowed;
}

std::string Player::GetSaveBlockerList() {
    std::string blockers;
    bool allowed = true;
    CanSave.ForEach(
        [&](const std::string& blocker) {
            if (!blocker.empty()) blockers += '\n' + blocker;
        },
        allowed);
    return blockers.empty() ? "" : "Save Blockers: " + blockers;
}

const ProfileDictionary& Player::GetLastLoadedProfile() {
    // Callers get a reference, so there has to be a lasting empty profile for when no player
    // exists.
    static const ProfileDictionary none;
    return current ? current->profile : none;
}

void Player::DeleteFull() {
    if (current) {
        current->loading.Stop();
        // Without this, the next autosave or pause would write the deleted profile back; BeginSave
        // refuses as long as nothing is loaded.
        current->phase = LoadPhase::NotLoaded;
    }
    Preferences::DeleteAll();
    Preferences::Save();
}

std::string Player::Sole() { return PlayerProfile::Sole(); }
