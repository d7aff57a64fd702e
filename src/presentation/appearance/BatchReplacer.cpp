/*
 * Replaces one set of children by another, following a list of steps that is planned on load by
 * comparing places unless data supplies it. Show walks the list, swapping pairs at once and
 * shrinking or revealing the others in groups with pauses between them. Each shrinking is recorded
 * with the scale before it, so that enabling can undo it and then put both sets back into the
 * starting arrangement.
 */
#include "presentation/appearance/BatchReplacer.h"

#include "engine/object/Fields.h"
#include "presentation/appearance/Pop.h"
#include "presentation/tweens/TweenScaleMulti.h"

FIELDS(BatchReplacer::Step, Kind, TargetA, TargetB)
FIELDS(BatchReplacer, Source, Target, Time, PausePer, Steps)

namespace {

constexpr float ShrinkTime = 0.5f;
constexpr Vector2 ShrinkSizes[] = {{1, 1}, {0.9f, 1.1f}, {0.7f, 1.2f}, {0, 0}};
// Compared with a squared distance, so two places count as the same up to about 0.14 units apart.
constexpr float SamePlaceSquared = 0.02f;

void Hide(SceneObject* object) { object->SetActive(false); }

void Arrange(SceneObject* parent, bool shown) {
    if (!parent) return;
    parent->SetActive(true);
    // Loops over a copy, so a change to the child list caused by SetActive can't invalidate the
    // iteration.
    for (SceneObject* child : std::vector(parent->Children())) {
        child->SetActive(shown);
        child->SetLocalScale(Vector3(1));
    }
}

}

void BatchReplacer::OnLoaded() {
    if (Steps.empty() && Source && Target) Plan();
}

void BatchReplacer::Plan() {
    std::vector<SceneObject*> newcomers = Target->Children();
    for (SceneObject* old : Source->Children()) {
        auto successor = std::ranges::find_if(newcomers, [&](SceneObject* newcomer) {
            Vector3 way = newcomer->Position() - old->Position();
            return glm::dot(way, way) < SamePlaceSquared;
        });
        if (successor == newcomers.end()) {
            Steps.push_back({StepKind::Disable, old});
        } else {
            Steps.push_back({StepKind::Replace, old, *successor});
            // A newcomer can succeed only one old object. Those never erased have no predecessor
            // and get the Enable steps at the end, after all the old ones.
            newcomers.erase(successor);
        }
    }
    for (SceneObject* newcomer : newcomers) Steps.push_back({StepKind::Enable, newcomer});
}

void BatchReplacer::OnEnable() {
    // Has to come before Arrange, which gives the children a scale of 1; afterwards, the recorded
    // scales would overwrite that.
    UndoShrinking();
    Arrange(Source, true);
    Arrange(Target, false);
}

Routine BatchReplacer::ReplaceAll() {
    int counted = 0;
    for (const Step& step : Steps) {
        if (step.Kind == StepKind::Replace) {
            if (step.TargetA) step.TargetA->SetActive(false);
            if (step.TargetB) step.TargetB->SetActive(true);
        } else if (step.TargetA) {
            step.Kind == StepKind::Enable ? Reveal(*step.TargetA) : ShrinkAway(*step.TargetA);
            // Swaps don't count towards a group. With PausePer at 5, the pause follows the 5th,
            // 10th and 15th counted step; the lower bound of 1 prevents a division by zero.
            if (++counted % std::max(PausePer, 1) == 0) co_await Seconds(Time);
        }
    }
}

void BatchReplacer::ShrinkAway(SceneObject& target) {
    if (!target.IsActive()) return;
    Pop pop(target);
    // The signs of the current scale are multiplied in, because a billboard can be mirrored by a
    // negative x.
    Vector3 scale = StageTween::RestScale(pop.Scaled()) * glm::sign(pop.Scaled().LocalScale());
    TweenScaleMulti* tween = pop.Begin(ShrinkTime, ShrinkSizes);
    // Hides what is scaled, which may be the billboard and not the target, so undoing has to
    // activate that same object.
    tween->onFinished.Add(EventDelegate::Of<&Hide>(&pop.Scaled()), true);
    shrunk.push_back({tween, scale});
}

// What shrank may be a billboard deep inside a child, where arranging the children doesn't reach.
void BatchReplacer::UndoShrinking() {
    // Emptying the list first means each record is undone once. Going backwards lets the earliest
    // scale win if an object was shrunk twice.
    for (const std::vector<Shrunk> all = std::exchange(shrunk, {}); auto [tween, scale] : all | std::views::reverse) {
        if (!tween) continue;
        SceneObject& object = tween->GetObject();
        tween->SetEnabled(false);
        // A tween stopped early still holds its hide call, which would otherwise fire when that
        // tween next finishes.
        tween->RemoveOnFinished(EventDelegate::Of<&Hide>(&object));
        object.SetLocalScale(scale);
        object.SetActive(true);
    }
}
