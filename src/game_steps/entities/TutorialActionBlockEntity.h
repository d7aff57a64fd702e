#pragma once

#include "quests/steps/TutorialStage.h"

class ComponentMapObjectData;

// Decides whether the entity targets can be tapped, over most other wishes, for the rest of the run or until a Clear.
class TutorialActionBlockEntity : public TutorialAction {
    OBJECT(TutorialActionBlockEntity, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/Block";

    enum class Mode { Block, Unblock, Clear };

    Mode BlockMode = Mode::Block;

protected:
    void Begin() override;

private:
    static void ClearOnEnd(Ref<TutorialBase> root);

    // What each root has decided on, by its Id.
    static inline std::map<uint64_t, std::vector<Ref<ComponentMapObjectData>>> Maps;
};
ENUM(TutorialActionBlockEntity::Mode, Block, Unblock, Clear)
