/*
 * Checks that preferences saved beside the frames reach the disk in the right state. The tests set
 * "farm", start SaveInBackground and let Finish drive TaskLoop until the task is done, then
 * compare the file with the expected text.
 */
#include "engine/object/Task.h"
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"

#include <pthread.h>

namespace {

// By the real clock, as for a player: on a manual one nothing is written beside the frames.
class BackgroundSave : public testing::Test {
protected:
    BackgroundSave() { Disk::SetSaveFolder(folder.GetPath()); }

    static bool IsWritten(std::string_view farm) {
        return Disk::Read(Disk::SaveFolder() / "preferences/farm") == "text\n" + std::string(farm);
    }
    // Gives the task up to 5000 rounds of at least a millisecond. Resume is called in each, as
    // nothing else in the test runs the loop meanwhile. A failing ASSERT_TRUE leaves only this
    // function, not the test.
    static void Finish(const Task<>& saving) {
        for (int tries = 0; tries < 5000 && !saving.IsDone(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            TaskLoop::Resume();
        }
        ASSERT_TRUE(saving.IsDone());
    }

    const std::string farm = std::string(1'000'000, 'x');

private:
    Disk::TemporaryFolder folder;
};

TEST_F(BackgroundSave, WritesWhatHadChangedByThenAndLeavesTheRestToTheNext) {
    Preferences::SetText("farm", farm);
    const Task<> saving = Preferences::SaveInBackground();
    // Set while the save is under way: the file must still get the long text, and "later" stays
    // unsaved until the next save.
    Preferences::SetText("farm", "later");
    Finish(saving);
    EXPECT_TRUE(IsWritten(farm));
    EXPECT_FALSE(Preferences::IsSaved("farm"));
    Finish(Preferences::SaveInBackground());
    EXPECT_TRUE(IsWritten("later"));
}

TEST_F(BackgroundSave, AnOlderStateNeverReplacesOneThatWasSavedMeanwhile) {
    Preferences::SetText("farm", farm);
    const Task<> saving = Preferences::SaveInBackground();
    Preferences::SetText("farm", "later");
    EXPECT_TRUE(Preferences::Save());
    Finish(saving);
    EXPECT_TRUE(IsWritten("later"));
    EXPECT_TRUE(Preferences::IsSaved("farm"));
}

TEST_F(BackgroundSave, WithoutAThreadToBeHadTheFrameWrites) {
    pthread_attr_t unaffordable;
    pthread_attr_init(&unaffordable);
    // 2^46 bytes are 64 TiB of stack, so that starting a thread with the default attributes fails.
    pthread_attr_setstacksize(&unaffordable, size_t(1) << 46);
    pthread_setattr_default_np(&unaffordable);
    Preferences::SetText("farm", farm);
    Finish(Preferences::SaveInBackground());
    EXPECT_TRUE(IsWritten(farm));
}

}
