/*
 * Measures the samples of each sound's clips for length, loudest value and a smooth start and end,
 * with limits of their own for music.
 */
#include "camera/sound/SoundDatabase.h"
#include "engine/sound/AudioClip.h"
#include "support/GameTest.h"

using MadeSounds = GameTest;

TEST_F(MadeSounds, EachHasAFittingLengthAndPeakAndNoClick) {
    ASSERT_GT(SoundDatabase::Instance().Count(), 0u);
    for (const Sound* sound : SoundDatabase::Instance()) {
        EXPECT_FALSE(sound->SubItems.empty()) << sound->Name();
        for (const AudioSubItem& subItem : sound->SubItems) {
            // Without samples there is nothing to measure, and the lines below follow both
            // pointers.
            if (!subItem.Clip || !subItem.Clip->Data()) continue;
            SCOPED_TRACE(subItem.Clip->Name());
            const std::vector<int16_t>& values = subItem.Clip->Data()->values;
            const bool isMusic = sound->Settings().Name == "Music";
            EXPECT_GE(subItem.Clip->Length(), isMusic ? 30 : 0.03);
            EXPECT_LE(subItem.Clip->Length(), isMusic ? 120 : 6);

            int peak = 0, steepest = 0;
            for (const int16_t *value = values.data(), *last = &values.back(); value < last; ++value) {
                peak = std::max(peak, std::abs(*value));
                // The largest step between neighbours is the yardstick for the join of a loop. The
                // walk stops before the last sample because value[1] reads ahead.
                steepest = std::max(steepest, std::abs(value[1] - *value));
            }
            EXPECT_GT(peak / 32768.0, 0.05);
            EXPECT_LT(peak / 32768.0, isMusic ? 0.25 : 0.7);
            if (sound->Loop == Sound::LoopMode::LoopSubitem) {
                // The join goes on as the wave before it does.
                int expected = 2 * values.back() - values.end()[-2];
                // After 100 and 120 the wave would go on to 140; the first sample must miss that
                // by less than half the steepest step.
                EXPECT_LT(std::abs(values.front() - expected), steepest / 2);
            } else {
                EXPECT_LT(std::max(std::abs(values.front()), std::abs(values.back())), 30);
            }
        }
    }
}
