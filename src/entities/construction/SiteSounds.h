#pragma once

#include "core/data/SoundId.h"

class EntityData;

// What is heard of a construction site. Authored with the behaviour; a blank name is no sound.
class SiteSounds {
public:
    SoundId soundOnUnpack = "pop_2";
    float soundOnUnpackDelay = 0.8f;

protected:
    // The kind's own sound follows the general one.
    void PlayPurchase(const EntityData& kind) const;
    void PlayUnpacking() const;
};
