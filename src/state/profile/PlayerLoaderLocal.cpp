#include "state/profile/PlayerLoaderLocal.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "state/profile/PlayerProfile.h"

FIELDS(PlayerLoaderLocal)

Routine PlayerLoaderLocal::Load(Player&, ProfileDictionary& profile) {
    given = 0;
    loadedText.clear();
    failures.clear();
    holdsOtherFarm = false;
    if (std::ranges::none_of(Slots, Preferences::Has)) co_return;
    if (!Open(0, profile)) throw std::runtime_error("No stored profile can be read." + failures);
}

bool PlayerLoaderLocal::Open(size_t place, ProfileDictionary& profile) {
    for (; place < Slots.size(); ++place) {
        const std::string_view slot = Slots[place];
        try {
            if (!Preferences::Has(slot)) throw std::runtime_error("It is missing");
            profile = PlayerProfile::FromStoredText(Preferences::GetText(slot));
        } catch (...) {
            failures += Format("\n{0}: {1}", slot, FailureText());
            continue;
        }
        given = place;
        loadedText = place == 0 ? Preferences::GetText(slot) : "";
        if (GaveBackup()) {
            Log::Error(Format("The profile is loaded from its backup {0}.{1}", slot, failures));
            // The next save takes its slot, and it may be whole: saved under secrets that this build lacks.
            Preferences::MarkUnread(Slots[0]);
        }
        return true;
    }
    return false;
}

bool PlayerLoaderLocal::GiveOlder(std::string_view whyNot, ProfileDictionary& profile) {
    failures += Format("\n{0}: {1}", Slots[given], whyNot);
    return Open(given + 1, profile);
}

void PlayerLoaderLocal::OnLoadFailed() {
    holdsOtherFarm = true;
    for (std::string_view slot : Slots) Preferences::MarkUnread(slot);
}

// Only now: every return from a friend loads too, and a few of them would fill both backups with one state.
void PlayerLoaderLocal::OnFirstLoadSucceeded() {
    std::string text = std::move(loadedText), backup = Preferences::GetText(Slots[1]);
    if (text.empty() || text == backup) return;
    if (!backup.empty()) Preferences::SetText(Slots[2], backup);
    Preferences::SetText(Slots[1], text);
    Preferences::SaveInBackground();
}

void PlayerLoaderLocal::BeginSave(Player&, const ProfileDictionary& profile) {
    Preferences::SetText(Slots[0], PlayerProfile::ToStoredText(profile));
}

bool PlayerLoaderLocal::FinishSave() {
    if (!Preferences::IsSaved(Slots[0])) Preferences::Save();
    if (!Preferences::IsSaved(Slots[0])) return false;
    // Another farm has taken its place: its backups go too, and not before that is certain.
    if (std::exchange(holdsOtherFarm, false)) {
        for (std::string_view backup : Slots | std::views::drop(1)) Preferences::Delete(backup);
        Preferences::Save();
    }
    return true;
}

bool PlayerLoaderLocal::Replace(Player& player, const ProfileDictionary& farm) {
    const std::string former = Preferences::GetText(Slots[0]);
    holdsOtherFarm = true;
    if (Save(player, farm)) return true;
    if (former.empty()) Preferences::Delete(Slots[0]);
    else Preferences::SetText(Slots[0], former);
    return false;
}

void PlayerLoaderLocal::Delete(Player&) {
    // The backups first, or a crash in between would bring an older game back.
    for (std::string_view slot : Slots | std::views::reverse) Preferences::Delete(slot);
    Preferences::Save();
}
