#include "app/FullTown.h"
#include "app/RestlessPlayer.h"
#include "app/StoredProfileTest.h"
#include "engine/sound/AudioClip.h"
#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "state/items/PlayerItems.h"

#include <malloc.h>

namespace {

class SlowFullTown : public StoredProfileTest {
protected:
    struct Size {
        size_t memory = 0, save = 0;
    };

    // After a start, so that nothing of the session counts but what stays.
    static Size Measure() {
        const ProfileDictionary profile = Saved();
        RestartWith(profile);
        Size size{mallinfo2().uordblks};
        for (const auto& [key, text] : profile) size.save += text.size();
        return size;
    }

    // Each stays once it was heard, and some are first heard after days.
    static void KeepAllSounds() {
        for (const auto& file : std::filesystem::directory_iterator(Disk::ProgramFolder() / "sounds"))
            if (AudioClip* clip = AudioClip::FindAsset(file.path().stem().string())) clip->Data();
    }

    // Looks in every six hours. He has no money, or the town would grow.
    void PlayADay() {
        for (int session = 0; session < 4; ++session) {
            FrameLoop::Pause(true);
            Clock::Skip(6 * 3600);
            FrameLoop::Pause(false);
            Frames(100, 0.1);
            for (int currency : {Item::CoinID(), Item::GemID()})
                PlayerItems::Current()->RemoveItem(currency, PlayerItems::Current()->ItemCount(currency));
            for (int move = 0; move < 25; ++move) player.MakeMove();
            player.LiftFingers();
        }
    }

    Dice dice{1};
    RestlessPlayer player{dice, [](float seconds) { Frames(1, seconds); }};
};

}

TEST_F(SlowFullTown, AWeekLeavesItsMemoryAndItsSaveFlat) {
    StartEngine();
    FullTown::Set();
    Start();
    KeepAllSounds();
    // He settles in on the first days, and opens for the first time what he will open again.
    for (int day = 0; day < 2; ++day) PlayADay();
    const Size before = Measure();
    for (int day = 0; day < 7; ++day) PlayADay();
    const Size after = Measure();
    EXPECT_LT(after.memory, before.memory * 1.05);
    EXPECT_LT(after.save, before.save * 1.1);
}
