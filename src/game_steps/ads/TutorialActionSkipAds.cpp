/*
 * Lets running scripts permit skipping videos, through one static list of owners and tags that all
 * these steps share. Skip is hooked to AllowSkipVideos only while that list has entries.
 */
#include "game_steps/ads/TutorialActionSkipAds.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "services/ads/AdsVostek.h"

FIELDS(TutorialActionSkipAds, IsSkipped, AllowedTag)
CONSTANTS(TutorialActionSkipAds, Name)

void TutorialActionSkipAds::Begin() {
    if (IsSkipped) Allow(Root(), AllowedTag);
    else Disallow(Root());
    Complete();
}

void TutorialActionSkipAds::Allow(Ref<TutorialBase> owner, std::string tag) {
    // An owner is listed once, so a second call leaves its first tag in force.
    if (!owner || std::ranges::any_of(users, [&](const auto& user) { return user.first == owner; })) return;
    if (users.empty()) AdsVostek::AllowSkipVideos.Add<&Skip>();
    users.emplace_back(owner, std::move(tag));
    // Undoing the script takes the permission back even if no later step does.
    owner->Undo().Add(StaticType(), [owner] { Disallow(owner); });
}

void TutorialActionSkipAds::Disallow(Ref<TutorialBase> owner) {
    // The hook goes only when this call removed the last entry; an unlisted owner changes nothing.
    if (std::erase_if(users, [&](const auto& user) { return user.first == owner; }) && users.empty())
        AdsVostek::AllowSkipVideos.Remove<&Skip>();
}

void TutorialActionSkipAds::Skip(bool& allowed, std::string_view asked) {
    // It only ever sets true, so a permission given by another handler stays.
    for (const auto& [owner, tag] : users)
        if (tag.empty() || tag == asked) allowed = true;
}

std::string TutorialActionSkipAds::Autoname() const {
    return Base::Autoname() + ": " + (!IsSkipped ? "Disable" : AllowedTag.empty() ? "Any" : AllowedTag);
}
