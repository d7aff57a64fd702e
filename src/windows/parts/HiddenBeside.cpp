#include "windows/parts/HiddenBeside.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Group.h"
#include "ui/windows/WindowBackground.h"
#include "ui/windows/WindowBase.h"
#include "ui/windows/WindowBody.h"

FIELDS(HiddenBeside)

void HiddenBeside::OnLateFrame() {
    constexpr float speed = 6;
    const bool isCovered = IsCovered();
    auto* group = GetComponent<Group>();
    group->SetTouchable(!isCovered);
    group->SetAlpha(MoveTowards(group->Alpha(), isCovered ? 0 : 1, Clock::Delta() * speed));
}

// What has no body of its own, like a guide, lies over the whole screen and shows only parts of it.
bool HiddenBeside::IsCovered() const {
    return std::ranges::any_of(WindowBase::Opened(), [this](const WindowBase* window) {
        return window && window->GetComponent<WindowBody>() && !WindowBackground::Dims(*window) &&
               Frame::Of(window->GetObject()).ScreenRect().Overlaps(Frame::Of(GetObject()).ScreenRect());
    });
}
