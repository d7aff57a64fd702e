#pragma once

#include "quests/steps/TutorialStage.h"

// Decides whether the entity targets can be tapped, over most other wishes, for the rest of the run or until a Clear.
class TutorialActionBlockEntity : public TutorialAction {
    OBJECT(TutorialActionBlockEntity, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/Block";

    enum class Mode { Block, Unblock, Clear };

    Mode BlockMode = Mode::Block;

protected:
    void Begin() override;
};
ENUM(TutorialActionBlockEntity::Mode, Block, Unblock, Clear)
