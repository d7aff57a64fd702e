/*
 * Plays the scene of a business at work with three animators, for the box, the ufo and the floor.
 * A job's begin starts the routine Begin, which brings in the box and goes on into Work, a round
 * over four spots. A job's end starts End, which clears the scene away. The three animators are
 * shared, so each event stops the running routines before it starts its own.
 */
#include "entities/producers/UfoAnimatorManager.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityBusiness.h"

FIELDS(UfoAnimatorManager, boxAnimator, ufoAnimator, floorAnimator)

static constexpr float ArrivalSeconds = 4, LiftSeconds = 1.5f, CarrySeconds = 2, GlideSeconds = 0.4f;

// The floor's three states at one spot, and the ufo's flight that goes with them.
struct Spot {
    std::string_view start, on, end, flight;
};
static constexpr Spot Spots[] = {{"start_1", "on_1", "end_1", "right_down"},
                                 {"start_2", "on_2", "end_2", "left_up"},
                                 {"start_3", "on_3", "end_3", "right_up"},
                                 {"start_4", "on_4", "end_4", "left_down"}};

void UfoAnimatorManager::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityBusiness*>(entity);
    auto* queue = owner ? owner->GetData<ComponentJobQueueData>() : nullptr;
    if (!queue) return;
    queue->OnProduceBegin.AddOnce<&UfoAnimatorManager::OnProduceBegin>(this);
    queue->OnProduceFinish.AddOnce<&UfoAnimatorManager::OnProduceFinish>(this);
    // A job may already be running when the view is set up; otherwise the scene starts out hidden.
    if (queue->GotJob()) OnProduceBegin();
    else TurnOff();
}

bool UfoAnimatorManager::IsWorking() const {
    const auto* queue = owner ? owner->GetData<ComponentJobQueueData>() : nullptr;
    return queue && queue->GotJob();
}

// The queue also tells of a job when the view appears, and of the next one while the last is still being cleared away.
void UfoAnimatorManager::OnProduceBegin() {
    // Also cuts off a clearing still under way, whose TurnOff would else hide the box in the
    // middle of the new job.
    StopAllRoutines();
    StartRoutine(Begin());
}

void UfoAnimatorManager::OnProduceFinish() {
    StopAllRoutines();
    StartRoutine(End());
}

// From wherever it is: a job may end, and the next one begin, at any time.
void UfoAnimatorManager::Fly(std::string_view state) { ufoAnimator->CrossFadeInFixedTime(state, GlideSeconds); }

void UfoAnimatorManager::TurnOff() {
    boxAnimator->GetObject().SetActive(false);
    Fly("off");
}

Routine UfoAnimatorManager::Begin() {
    Fly("korob");
    co_await Seconds(ArrivalSeconds);
    // TurnOff leaves the box inactive, so it is switched on before its state is played.
    boxAnimator->GetObject().SetActive(true);
    boxAnimator->Play("start");
    co_await WaitForAnimationEnd(boxAnimator);
    co_await Work();
}

Routine UfoAnimatorManager::Work() {
    co_await NextFrame();
    // The job is checked only before each round of four spots; within a round it is
    // OnProduceFinish that breaks off the work.
    for (bool isFirst = true; IsWorking();) {
        for (const Spot& spot : Spots) {
            floorAnimator->Play(spot.start);
            co_await WaitForAnimationEnd(floorAnimator);
            floorAnimator->Play(spot.on);
            Fly(spot.flight);
            // The waits alone make 3.5 seconds for each spot, or 14 for a round, and the floor and
            // box animations come on top.
            co_await Seconds(LiftSeconds);
            floorAnimator->Play(spot.end);
            co_await Seconds(CarrySeconds);
            // Only the very first delivery of a run plays "in"; the flag lives outside the inner
            // loop, so later rounds go on with "in2".
            boxAnimator->Play(std::exchange(isFirst, false) ? "in" : "in2");
            co_await WaitForAnimationEnd(boxAnimator);
        }
    }
}

Routine UfoAnimatorManager::End() {
    floorAnimator->Play("off");
    // A flight under way is played out before the ufo goes to "stay"; if it is there already,
    // there is nothing to wait for.
    if (!ufoAnimator->CurrentState().IsName("stay")) co_await WaitForAnimationEnd(ufoAnimator);
    Fly("stay");
    boxAnimator->Play("end");
    co_await WaitForAnimationEnd(boxAnimator);
    // Comes last, since it hides the box, whose closing animation must be over by then.
    TurnOff();
}
