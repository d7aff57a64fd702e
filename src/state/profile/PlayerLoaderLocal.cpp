#include "state/profile/PlayerLoaderLocal.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "state/profile/PlayerProfile.h"

FIELDS(PlayerLoaderLocal)

Routine PlayerLoaderLocal::Load(Player&, ProfileDictionary& profile) {
    loadedText.clear();
    gaveBackup = false;
    if (std::ranges::none_of(Slots, Preferences::Has)) co_return;

    std::string failures;
    for (std::string_view slot : Slots) {
        try {
            if (!Preferences::Has(slot)) throw std::runtime_error("It is missing");
            profile = PlayerProfile::FromStoredText(Preferences::GetText(slot));
        } catch (...) {
            failures += Format("\n{0}: {1}", slot, FailureText());
            continue;
        }
        if (slot == Slots[0]) {
            loadedText = Preferences::GetText(slot);
        } else {
            Log::Error(Format("The profile is loaded from its backup {0}.{1}", slot, failures));
            gaveBackup = true;
            // The next save takes its slot, and it may be whole: saved under secrets that this build lacks.
            Preferences::MarkUnread(Slots[0]);
        }
        co_return;
    }
    throw std::runtime_error("No stored profile can be read." + failures);
}

// Only now: every return from a friend loads too, and a few of them would fill both backups with one state.
void PlayerLoaderLocal::OnFirstLoadSucceeded() {
    std::string text = std::move(loadedText), backup = Preferences::GetText(Slots[1]);
    if (text.empty() || text == backup) return;
    if (!backup.empty()) Preferences::SetText(Slots[2], backup);
    Preferences::SetText(Slots[1], text);
    Preferences::Save();
}

bool PlayerLoaderLocal::Save(Player&, const ProfileDictionary& profile) {
    Preferences::SetText(Slots[0], PlayerProfile::ToStoredText(profile));
    Preferences::Save();
    return Preferences::IsSaved(Slots[0]);
}

void PlayerLoaderLocal::Delete(Player&) {
    // The backups first, or a crash in between would bring an older game back.
    for (std::string_view slot : Slots | std::views::reverse) Preferences::Delete(slot);
    Preferences::Save();
}
