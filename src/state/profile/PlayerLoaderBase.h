#pragma once

#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "engine/object/Type.h"
#include "state/profile/ProfileDictionary.h"

class Player;

// Where the local player's profile is kept. The settings choose the class.
class PlayerLoaderBase : public Object {
    OBJECT(PlayerLoaderBase, Object)
public:
    // Also asked before a forced save: what is loaded into the local player may not be the farm that he keeps.
    static inline Hook<bool()> CanStore;

    // The dictionary stays empty only when there is certainly no profile yet; in any doubt it throws, or the next
    // save would write a new game over the old one. Both arguments outlive the routine.
    virtual Routine Load(Player& player, ProfileDictionary& profile) = 0;
    // What it last gave is older than the last save, which could not be read.
    virtual bool GaveBackup() const { return false; }
    // What it last gave was refused when it was read, and nobody has been told of that farm yet. Whether it has put the
    // next older one in its place.
    virtual bool GiveOlder(std::string_view /*whyNot*/, ProfileDictionary&) { return false; }
    // The player has no farm now. All that is stored of it is kept, whatever is saved or deleted later.
    virtual void OnLoadFailed() {}
    // What it last gave has been loaded without an error, as the first profile of this run.
    virtual void OnFirstLoadSucceeded() {}
    // Complete when it returns. A failure is logged or thrown, and leaves what was stored before.
    bool Save(Player& player, const ProfileDictionary& profile) { return BeginSave(player, profile), FinishSave(); }
    // Another farm in place of the stored one, whose backups go with it. Where that fails, the stored one stays, also
    // for the next load and the next save.
    virtual bool Replace(Player& player, const ProfileDictionary& farm) { return Save(player, farm); }
    // The two halves of a save. The first only puts the profile into the preferences: whoever then saves those in the
    // background leaves the second one no disk to wait for.
    virtual void BeginSave(Player& player, const ProfileDictionary& profile) = 0;
    virtual bool FinishSave() = 0;
    virtual void Delete(Player& player) = 0;
};
