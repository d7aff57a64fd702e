#include "engine/ui/Layout.h"

#include "engine/system/Log.h"
#include "engine/ui/Fitter.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"

namespace Engine::Layout {

namespace {

// Layouts that resize each other for ever are cut off after so many rounds.
constexpr int maxRounds = 16;

std::vector<Ref<SceneObject>> marked, due;
const SceneObject* inWork = nullptr;

template <class T> T* Running(const SceneObject& object) {
    for (Component* component : object.Components())
        if (T* found = dynamic_cast<T*>(component); found && found->IsActiveAndEnabled()) return found;
    return nullptr;
}

// By index, since a pass may add parts.
template <class Visit> void ForEachWidget(const SceneObject& object, Visit visit) {
    for (size_t i = 0; i < object.Components().size(); ++i)
        if (auto* widget = dynamic_cast<Widget*>(object.Components()[i]); widget && widget->IsEnabled()) visit(*widget);
}

template <class Visit> void ForEachMember(const SceneObject& object, Visit visit) {
    if (!Running<LayoutGroup>(object)) return;
    for (size_t i = 0; i < object.Children().size(); ++i)
        if (object.Children()[i]->IsActive()) visit(*object.Children()[i]);
}

void MeasureTree(SceneObject& object, Axis axis) {
    ForEachMember(object, [&](SceneObject& child) { MeasureTree(child, axis); });
    ForEachWidget(object, [&](Widget& widget) { widget.Measure(axis); });
}

void ArrangeTree(SceneObject& object, Axis axis) {
    if (Fitter* fitter = Running<Fitter>(object)) fitter->Fit(axis);
    ForEachWidget(object, [&](Widget& widget) { widget.Arrange(axis); });
    ForEachMember(object, [&](SceneObject& child) { ArrangeTree(child, axis); });
}

void Rebuild(SceneObject& root) {
    inWork = &root;
    Guarded(&root, [&] {
        for (Axis axis : BothAxes) {
            MeasureTree(root, axis);
            ArrangeTree(root, axis);
        }
    });
    inWork = nullptr;
}

LayoutSize OfWidgets(const Frame& frame, Axis axis) {
    LayoutSize size;
    ForEachWidget(frame.GetObject(), [&](Widget& widget) {
        if (auto asked = widget.ContentSize(axis))
            size = {std::max(size.min, asked->min), std::max(size.preferred, asked->preferred),
                    std::max(size.flexible, asked->flexible)};
    });
    return size;
}

LayoutSize Overruled(const Frame& frame, Axis axis, LayoutSize size) {
    if (auto* element = Running<LayoutElement>(frame.GetObject())) size = element->Overrule(axis, size);
    size.preferred = std::max(size.preferred, size.min);
    return size;
}

}

void Mark(SceneObject& object) {
    if (!object.IsActiveInScene()) return;
    SceneObject* root = &object;
    while (root->Parent() && Running<LayoutGroup>(*root->Parent())) root = root->Parent();
    if (root == inWork || (root == &object && !Running<LayoutGroup>(object) && !Running<Fitter>(object))) return;
    if (std::ranges::find(marked, root->Id(), &Ref<SceneObject>::Id) == marked.end()) marked.push_back(root);
}

void MarkGroup(SceneObject& object) {
    if (Running<LayoutGroup>(object)) Mark(object);
}

void Update() {
    if (inWork) return;
    for (int round = 0; !marked.empty(); ++round) {
        if (round == maxRounds) {
            Log::Error("The layout does not come to rest", marked.front());
            return marked.clear();
        }
        due.swap(marked);
        for (Ref<SceneObject> root : due)
            if (root && root->IsActiveInScene()) Rebuild(*root);
        due.clear();
    }
}

LayoutSize ContentSize(const Frame& frame, Axis axis) { return Overruled(frame, axis, OfWidgets(frame, axis)); }

LayoutSize Wish(const Frame& frame, Axis axis) {
    float own = frame.OwnSize(axis);
    return own > 0 ? Overruled(frame, axis, {own, own}) : ContentSize(frame, axis);
}

}
