/*
 * Lays marks along the bar at its inner stages and tells them the bar's fraction when a count
 * ends. New stages and enabling both rebuild the marks from the list, which also links their
 * clicks to OnDelimiterClick.
 */
#include "ui/bars/UIMultistageSlider.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Frame.h"
#include "ui/bars/UIMultistageItem.h"
#include "ui/lists/GUIList.h"

FIELDS(UIMultistageSlider, isSliderInverted, delimiterList, stages)

void UIMultistageSlider::SetStages(std::vector<float> fractions) {
    stages = std::move(fractions);
    RebuildMarks();
}

// Uses the target and not the shown value, so marks built during a count already have the state at
// its end.
float UIMultistageSlider::TargetFraction() const { return maxValue > 0 ? float(RealValue() / maxValue) : 1; }

void UIMultistageSlider::RebuildMarks() {
    if (!delimiterList) return;
    delimiterList->Clear();
    delimiterItems.clear();
    int count = 0;
    for (float stage : stages) {
        // A skipped stage takes no index, so the list fills without gaps.
        if (stage <= 0 || stage >= 1) continue;
        GUIItem* mark = delimiterList->GetItem(count++);
        Place(mark->GetObject(), stage);
        if (auto* item = dynamic_cast<UIMultistageItem*>(mark)) {
            item->Init(stage, TargetFraction());
            item->OnClick.AddOnce<&UIMultistageSlider::OnMarkClick>(this);
            delimiterItems.push_back(item);
        }
    }
}

// The mark keeps its width, and its near edge lies at the stage.
void UIMultistageSlider::Place(SceneObject& mark, float stage) {
    // The width is measured once and kept for later marks; while it is zero, the next mark
    // measures it again.
    if (parentWidth <= 0) {
        auto* parent = mark.Parent() ? mark.Parent()->GetComponent<Frame>() : nullptr;
        if (!parent) return Log::Error("Parent of object must be UI element", &mark);
        parentWidth = parent->Size().x;
    }
    auto* frame = mark.GetComponent<Frame>();
    if (!frame) return Log::Error("Object must be UI element", &mark);

    // The width is read before the anchors change, because a stretched frame gets its width from
    // them.
    const float width = frame->Size().x, inset = parentWidth * stage;
    Anchors anchors = frame->GetAnchors();
    anchors.min.x = anchors.max.x = isSliderInverted ? 1 : 0;
    frame->SetAnchors(anchors);
    frame->SetSize(AxisX, width);
    const float left = isSliderInverted ? -inset - width : inset;
    // With a parent of 200, a stage of 0.25, a width of 10 and a pivot of 0.5, x is 55, or -55
    // when inverted.
    frame->SetAnchoredPosition({left + width * frame->Pivot().x, frame->AnchoredPosition().y});
}

// The count reports its end before it draws it, so the bar itself is still one step short here.
void UIMultistageSlider::UpdateMarks() {
    const float fraction = maxValue > 0 ? Clamp01(float(Value() / maxValue)) : 1;
    // The loop runs over a copy, since a listener of OnStageCompleted may rebuild the marks
    // meanwhile.
    for (UIMultistageItem* item : std::vector(delimiterItems))
        if (item) item->SetSliderValue(fraction);
}

void UIMultistageSlider::OnEnable() {
    UIValueSlider::OnEnable();
    OnAnimationFinish.AddOnce<&UIMultistageSlider::UpdateMarks>(this);
    RebuildMarks();
}

void UIMultistageSlider::OnDisable() {
    // The base goes first: a count that it cuts off raises OnAnimationFinish, which still has to
    // reach UpdateMarks.
    UIValueSlider::OnDisable();
    OnAnimationFinish.Remove<&UIMultistageSlider::UpdateMarks>(this);
}
