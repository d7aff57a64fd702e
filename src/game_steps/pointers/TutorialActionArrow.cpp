/*
 * Draws an arrow, a hand path or a frame at the step's targets, and completes at once. Begin first
 * hides what the script's root had on show, then has ShowPointer draw for the same owner.
 * ShowPointer leaves out targets that no longer exist and chooses by ArrowMode which of the rest
 * to use and how. Rub adds the back-and-forth path for SwapClear.
 */
#include "game_steps/pointers/TutorialActionArrow.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(TutorialActionArrow, ArrowMode, Side, Padding, handActive, arrowActive, ArrowRotation)
CONSTANTS(TutorialActionArrow, Name)

template <class T> static std::vector<T*> Existing(const std::vector<Ref<T>>& targets) {
    std::vector<T*> existing(targets.begin(), targets.end());
    // With the nulls gone and the order kept, the front and back of a list that isn't empty can be
    // used without a further test.
    std::erase(existing, nullptr);
    return existing;
}

TutorialActionArrow& TutorialActionArrow::Set(Mode mode, Vector3 side, float rotation) {
    ArrowMode = mode;
    Side = side;
    ArrowRotation = rotation;
    // Returning the step itself lets the caller chain further calls.
    return *this;
}

void TutorialActionArrow::Begin() {
    // For Mode::Hide this call is the whole effect, as ShowPointer then draws nothing.
    FloatingGUI::Hide(Root());
    ShowPointer(Root());
    Complete();
}

void TutorialActionArrow::ShowPointer(const Object* owner) {
    constexpr EaseType fromWidget = EaseType::EaseInOutBack, fromEntity = EaseType::EaseInOutCirc;
    const Vector3 halfUp = AxisUp * 0.5f;
    const std::vector<EntityBase*> entities = Existing(Targets());
    const std::vector<SceneObject*> widgets = Existing(UITargets());
    EntityBase* firstEntity = entities.empty() ? nullptr : entities.front();
    SceneObject* firstWidget = widgets.empty() ? nullptr : widgets.front();

    switch (ArrowMode) {
    case Mode::FirstEntity: return FloatingGUI::ArrowShow(owner, firstEntity, Side, ArrowRotation);
    case Mode::FirstUI: return FloatingGUI::ArrowShow(owner, firstWidget, Side, ArrowRotation);
    // The hand starts at the widget and goes on into the entity loop below: with entities A and B
    // its path is widget, A, B.
    case Mode::UI2Entity: FloatingGUI::HandBegin(owner, firstWidget, fromWidget); [[fallthrough]];
    case Mode::Entities:
        for (EntityBase* entity : entities) FloatingGUI::HandAppend(owner, entity, fromEntity, halfUp);
        return;
    case Mode::Entity2UI:
        // ViewGameObject is called on the entity, so it must exist; without one the path has only
        // the widgets.
        if (firstEntity) FloatingGUI::HandBegin(owner, firstEntity->ViewGameObject(), EaseType::EaseInOutBack);
        for (SceneObject* widget : widgets) FloatingGUI::HandAppend(owner, widget);
        return;
    case Mode::Hide: return;
    case Mode::UIs:
        for (SceneObject* widget : widgets) FloatingGUI::HandAppend(owner, widget, fromWidget);
        return;
    case Mode::SwapClear:
        FloatingGUI::HandBegin(owner, firstWidget, fromWidget);
        return Rub(owner, Targets().empty() ? nullptr : Targets().front().Get());
    case Mode::FrameUI: return FloatingGUI::FrameShow(owner, firstWidget, Side, Padding, ArrowRotation);
    case Mode::FrameEntity:
        return FloatingGUI::FrameShow(owner, firstEntity, Side, Padding, ArrowRotation, arrowActive, handActive);
    // The two hand modes take the last target, while the arrow and frame modes take the first.
    case Mode::HandUI: return FloatingGUI::HandBegin(owner, widgets.empty() ? nullptr : widgets.back(), fromWidget);
    case Mode::HandEntity:
        if (!entities.empty()) FloatingGUI::HandBegin(owner, entities.back()->ViewGameObject(), fromEntity, halfUp);
        return;
    }
}

// From side to side, and lower each time.
void TutorialActionArrow::Rub(const Object* owner, const EntityBase* entity) const {
    constexpr int points = 5;
    constexpr float pi = std::numbers::pi_v<float>;
    for (int point = 0; point < points; ++point) {
        float angle = float(point) * pi;
        // Each point turns by half a circle, so the first and third parts swap signs: about 0.71
        // and -0.71 at point 0, then -0.71 and 0.71 at point 1. The middle part falls from 1
        // through 0.81, 0.31 and -0.31 to -0.81.
        Vector3 place(std::cos(angle - pi / 4), std::cos(angle / points), std::sin(angle - pi / 4));
        // Side sets the size of the movement here, whereas the arrow modes pass it on unchanged.
        FloatingGUI::HandAppend(owner, entity, EaseType::EaseInOutCirc, place * Side);
    }
}
