#pragma once

#include "state/player/Player.h"

// A change to profiles that were saved before a version.
struct VCPackBase {
    RECORD(VCPackBase)
    GameVersion UpdateTo;
};

// Applies its packs, in their order, to the local player's profile when that has crossed their versions. The
// sections have been read by then, and entities have no views yet. A derived class lists Packs in its FIELDS.
template <std::derived_from<VCPackBase> TPack> class VCReactor : public Component {
public:
    void OnEnable() override { Player::OnVersionChanged.AddOnce<&VCReactor::OnVersionChanged>(this); }
    void OnDisable() override { Player::OnVersionChanged.Remove<&VCReactor::OnVersionChanged>(this); }

protected:
    virtual void ApplyPack(Player& player, const TPack& pack) = 0;

    std::vector<TPack> Packs;

private:
    void OnVersionChanged(Player& player, GameVersion saved, GameVersion running) {
        if (!Player::IsCurrent(&player)) return;
        for (const TPack& pack : Packs)
            if (saved < pack.UpdateTo && pack.UpdateTo <= running) ApplyPack(player, pack);
    }
};
