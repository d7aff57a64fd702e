#pragma once

#include "app/Startup.h"
#include "core/CoreServices.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"
#include "engine/system/Screen.h"
#include "state/entities/PlayerEntities.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "support/GameTest.h"

// The game as it is shipped, started on a profile that a test has written.
class StoredProfileTest : public GameTest {
protected:
    static constexpr std::string_view Slot = PlayerLoaderLocal::Slots[0];
    static Player& Me() { return *Player::Current(); }

    void Start() {
        Screen::SetSize({1600, 900});
        StartGame();
        AwaitFarm();
    }

    // Gives the processor's seconds from the scene's first frame to the finished farm.
    static double RestartWith(const ProfileDictionary& profile) {
        FrameLoop::Quit();
        Scenes::UnloadAll();
        Preferences::SetText(Slot, PlayerProfile::ToStoredText(profile));
        Preferences::Save();
        Preferences::Reload();
        CoreServices::Start();
        Scenes::Load(Startup::GameScene);
        const std::clock_t began = std::clock();
        AwaitFarm();
        return double(std::clock() - began) / CLOCKS_PER_SEC;
    }

    static void AwaitFarm() {
        auto isThere = [] {
            return Player::Current() && Me().LoadingPhase() >= Player::LoadPhase::Success &&
                   !PlayerEntities::Current()->IsLoading();
        };
        if (!RunUntil(isThere)) throw std::runtime_error("The load does not end");
    }

    // As a visit does it. Whether it loaded.
    static bool Visit(const ProfileDictionary& profile, const std::function<void()>& look) {
        Player& host = Player::Create();
        Me().SetEnabled(false);
        const RoutineHandle load = host.Load(profile);
        if (!RunUntil([&] { return !load && !PlayerEntities::Active()->IsLoading(); }))
            throw std::runtime_error("The friend's load does not end");
        const bool loaded = host.Loaded();
        look();
        Me().SetEnabled(true);
        host.SetEnabled(false);
        Destroy(&host.GetObject());
        Me().Load();
        Frames();
        AwaitFarm();
        return loaded;
    }

    static ProfileDictionary Saved() {
        Me().Save(true);
        return PlayerProfile::FromStoredText(Preferences::GetText(Slot));
    }
    // What was started on gave way to a backup, or to nothing. It must be kept whatever is saved next.
    static bool IsRefused() { return !Me().Loaded() || Me().Loader()->GaveBackup(); }
    static bool IsKept(const ProfileDictionary& profile) {
        Me().Save(true);
        for (const auto& file : std::filesystem::directory_iterator(Disk::SaveFolder() / "preferences"))
            if (const std::string text = *Disk::Read(file.path()); file.path().stem() == Slot)
                if (PlayerProfile::FromStoredText(text.substr(text.find('\n') + 1)) == profile) return true;
        return false;
    }
};
