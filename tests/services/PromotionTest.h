#pragma once

#include "engine/scene/FrameLoop.h"
#include "services/promotion/BannerRouter.h"
#include "services/promotion/LoadedGif.h"
#include "services/promotion/LoadedPromo.h"
#include "support/PlayerTest.h"

// A player of level 1 with the router, which gives 10 coins for an installed game.
class PromotionTest : public PlayerTest {
protected:
    void Start(std::string_view moreInScene = "") {
        StartPlayer(R"({ "parts": ["PluginManager"], "children": [
            { "name": "router", "parts": [{ "is": "BannerRouter", "InstallRewards": { "coins": 10 } }] }] },)" +
                    std::string(moreInScene));
        Frames(2);
    }
    static BannerRouter& Router() { return *BannerRouter::Instance(); }
    static void Merge(std::string_view json) { Router().Deserialize(JsonObject::FromJson(json)); }
    // "ID[FILE FILE …]" of each game, a file with its first letter for its type and a star when it is a GIF object.
    static std::string Known() {
        std::string known;
        for (const GamePromo* game : Router().Games()) {
            known += ToText(game->GameID) + '[';
            for (const LoadedBase* file : game->_files)
                known +=
                    (known.ends_with('[') ? "" : " ") + file->Name + (dynamic_cast<const LoadedGif*>(file) ? "*" : "");
            known += game->Clicked ? "]c" : "]";
        }
        return known;
    }
    static LoadedBase& File(int game, size_t index = 0) { return *Router().GetGame(game)->_files.at(index); }
    static Disk::Path CacheFile(std::string_view name) { return LoadedBase::BasePath() / name; }
    static bool IsCached(std::string_view name) { return std::filesystem::exists(CacheFile(name)); }
    // As a download would have left it.
    static void Cache(std::string_view name) { Disk::Write(CacheFile(name), std::string(40'000, 'x')); }
    template <class T> static T Finish(const Task<T>& task) {
        EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
        return task.Result();
    }
};
