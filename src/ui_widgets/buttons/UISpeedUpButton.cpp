/*
 * Keeps the enabled speed-up buttons in two lists, main and secondary, in the order in which they
 * appeared. OnEnable appends and OnDisable erases, so the back of a list is the newest, which
 * Current returns. GotTarget asks that button's windows for their targets and compares them with
 * the given entities.
 */
#include "ui_widgets/buttons/UISpeedUpButton.h"

#include "engine/object/Fields.h"
#include "state/entities/ComponentData.h"
#include "state/entities/EntityBase.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui/windows/WindowBase.h"

FIELDS(UISpeedUpButton, IsSecondary, TargetWindows)

static constexpr float ShowDelay = 0.1f;

UISpeedUpButton* UISpeedUpButton::Current(bool isMain) {
    // With main A, B and secondary C, Current(false) gives C and Current(true) gives B. Without C
    // both give B.
    const List& visible = isMain || SecondaryVisible.empty() ? MainVisible : SecondaryVisible;
    return visible.empty() ? nullptr : visible.back().Get();
}

bool UISpeedUpButton::GotTarget(bool isMain, std::span<const Ref<EntityBase>> entities) {
    const UISpeedUpButton* button = Current(isMain);
    if (!button) return false;
    const auto targets = button->GetTargets();
    return std::ranges::any_of(entities, [&](EntityBase* entity) {
        return entity && std::ranges::count(targets, entity, &Ref<EntityBase>::Get);
    });
}

bool UISpeedUpButton::GotTarget(bool isMain, std::span<const Ref<ComponentDataBase>> componentData) {
    std::vector<Ref<EntityBase>> entities;
    for (const ComponentDataBase* data : componentData)
        if (data) entities.push_back(data->Entity());
    return GotTarget(isMain, entities);
}

std::vector<Ref<EntityBase>> UISpeedUpButton::GetTargets() const {
    for (const WindowBase* window : TargetWindows | std::views::reverse) {
        const auto* targeted = dynamic_cast<const ITargetedWindow*>(window);
        if (!targeted || !window->IsOpened()) continue;
        if (auto targets = targeted->GetTargets(); !targets.empty()) return targets;
    }
    return {};
}

void UISpeedUpButton::OnWake() {
    if (!TargetWindows.empty()) return;
    // The walk goes upwards, so the innermost window is stored first. GetTargets reads from the
    // back and thus tries the outermost first.
    for (const SceneObject* object = &GetObject(); object; object = object->Parent())
        if (auto* window = object->GetComponent<WindowBase>()) TargetWindows.push_back(window);
}

void UISpeedUpButton::OnEnable() {
    OwnList().push_back(this);
    if (OnShow) CallTimeout(OnShow, ShowDelay);
}

void UISpeedUpButton::OnDisable() {
    // Erased before OnHide, so that a listener which asks for Current no longer gets this button.
    std::erase(OwnList(), this);
    OnHide();
}
