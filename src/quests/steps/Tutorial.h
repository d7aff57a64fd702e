#pragma once

#include "quests/steps/TutorialBase.h"

class Player;

// A runner that stands in the scene, whose starts are counted in the profile. Unless it is weak, saving waits for it.
class Tutorial : public TutorialBase {
    OBJECT(Tutorial, TutorialBase)
public:
    // After a load of the local player; Once, while it has never been played.
    enum class AutoStartType { None, EveryTime, Once };

    // With the SavegameKey.
    static inline Event<const std::string&> OnGlobalTutorialBegin, OnGlobalTutorialEnd;
    // Those that are enabled.
    static const std::vector<Ref<Tutorial>>& Existing() { return existing; }

    std::string SavegameKey;
    AutoStartType AutoStart = AutoStartType::None;
    // At which a player meets it: a farm that a developer begins at a higher one has it behind it. 0 for none.
    int level = 0;

    // Applies AutoStart now.
    void TryBegin();
    // Also after a break, until it is stopped.
    bool IsPlaying() const override;
    // While it is weak, this start doesn't count.
    void SetIsWeak(bool value) override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnBegin() override;
    void OnStop() override;

private:
    void OnLoad(Player& player, bool isFirstLoad);

    static inline std::vector<Ref<Tutorial>> existing;
};
ENUM(Tutorial::AutoStartType, None, EveryTime, Once)
