#pragma once

#include "game_steps/camera/TutorialActionCameraMove.h"

// Shows the targets to a player who may do as he likes: nothing that he sees well is flown to, nor anything while he
// has a window open, and a touch ends the flight. The script goes on at once.
class TutorialActionCameraHint : public TutorialActionCameraMove {
    OBJECT(TutorialActionCameraHint, TutorialActionCameraMove)
public:
    static constexpr std::string_view Name = "Camera/Hint";

protected:
    void Begin() override;
    // The flight goes on.
    void End() override {}

private:
    bool IsWellSeen(const GameCamera& camera);
    Routine Show(Ref<GameCamera> camera);

    RoutineHandle showing;
};
