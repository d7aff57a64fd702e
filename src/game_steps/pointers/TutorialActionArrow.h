#pragma once

#include "quests/steps/TutorialStage.h"

// Puts a pointer on its owner's targets, in place of the script's last one, and completes whatever it has found.
class TutorialActionArrow : public TutorialAction {
    OBJECT(TutorialActionArrow, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/Arrow";

    enum class Mode : uint8_t {
        FirstEntity,  // an arrow
        FirstUI,
        UI2Entity,  // a hand that drags from the first of the one kind over all of the other
        Entity2UI,
        Hide,
        UIs,  // a hand that drags over all
        Entities,
        SwapClear,  // a hand that drags from the first widget and rubs the first entity, as far as Side says
        FrameUI,    // around the first
        FrameEntity,
        HandUI,  // a hand that presses the last
        HandEntity
    };

    Mode ArrowMode = Mode::FirstEntity;
    Vector3 Side{};                               // the offset of an arrow or a frame
    Vector4 Padding{};                            // of a frame: left, bottom, right, top
    bool handActive = false, arrowActive = true;  // of FrameEntity only
    float ArrowRotation = 0;

    TutorialActionArrow& Set(Mode mode, Vector3 side = {}, float rotation = 0);

protected:
    void Begin() override;

private:
    void ShowPointer(const Object* owner);
    void Rub(const Object* owner, const EntityBase* entity) const;
};
ENUM(TutorialActionArrow::Mode, FirstEntity, FirstUI, UI2Entity, Entity2UI, Hide, UIs, Entities, SwapClear, FrameUI,
     FrameEntity, HandUI, HandEntity)
