#pragma once

#include "quests/steps/TutorialStage.h"

// Takes or gives back its script's one lock on saving, which never outlives the run.
class TutorialActionSaveAllow : public TutorialAction {
    OBJECT(TutorialActionSaveAllow, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SaveAllow";

    bool IsAllowed = false;

protected:
    void Begin() override;

private:
    static void Lock(Ref<TutorialBase> root);
    static void Unlock(Ref<TutorialBase> root);
    // Names the holders of a lock; empty without any.
    static std::string BlockTag();
    static std::string Veto(bool& allowed);

    // In the order in which they took it.
    static inline std::vector<Ref<TutorialBase>> users;
};
