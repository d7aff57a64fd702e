#pragma once

#include "play/simulated/Diary.h"
#include "play/simulated/Needs.h"

namespace Simulated {

// One side of the simulated player's life: through the game's own classes he does whatever can be done there now.
class Occupation {
public:
    Occupation(Diary& diary, Needs& needs) : diary(diary), needs(needs) {}

protected:
    bool Do(std::string_view what, double seconds, const std::function<bool()>& deed) {
        return diary.Do(what, seconds, deed);
    }

    Diary& diary;
    Needs& needs;
};

}
