/*
 * Gives each section class typed lookups of its own object in a player.
 */
#pragma once

#include "state/player/Player.h"
#include "state/player/PlayerStoredBase.h"

// class Tasks : public PlayerStored<Tasks> { OBJECT(Tasks, PlayerStoredBase) …
template <class T> class PlayerStored : public PlayerStoredBase {
public:
    // None without that player.
    static T* Current() { return Get(Player::Current()); }
    static T* Active() { return Get(Player::Active()); }
    static T* Get(const Player* player) {
        // One memory per section class, shared by all callers; asking for another player, or after
        // the section has gone, searches again.
        static Ref<T> lastFound;
        if (!player) return nullptr;
        if (!lastFound || lastFound->GetPlayer() != player) lastFound = player->GetComponent<T>();
        return lastFound;
    }
};
