/*
 * Moves an object in legs, with one routine for each movement. Each way to move that finds
 * something to walk to ends in Begin, which stops the old movement, raises a counter and starts a
 * routine: over given points, along a curve or between waypoints. They act through the virtual
 * MoveStart, MoveStep and MoveStop, so that a derived class can change how a leg is walked.
 * Subscribers of the events may stop or replace the movement in the middle of a call; the routines
 * that walk in legs notice this by the counter.
 */
#include "town/units/Unit.h"

#include "core/collections/ExList.h"
#include "core/geometry/ExVectors.h"
#include "engine/anim/Spline.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/effects/Effects.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityView.h"
#include "town/units/UnitAppearance2D.h"
#include "world/areas/AreaManager.h"

FIELDS(Unit, appearance, Speed, Size, WaitMin, WaitMax)

void Unit::InitEarly(EntityBase* entity, EntityData&) {
    if (!entity) return;
    view = entity->ViewObject();
    InitEarly();
}

void Unit::Init(EntityBase* entity, EntityData&) {
    if (!entity) return;
    view = entity->ViewObject();
    Init();
}

void Unit::Init() {
    if (!appearance) appearance = GetComponent<UnitAppearance>();
    if (!appearance) appearance = &GetObject().AddComponent<UnitAppearance2D>();
    isInitialized = true;
}

// One that is switched off, as on a copy in a window, leaves its object alone.
void Unit::InitIfNeeded() {
    // Both OnWake and OnEnable come here, so a unit that woke switched off is set up once it is
    // switched on. The flag keeps that from happening twice.
    if (isInitialized || !IsEnabled()) return;
    InitEarly();
    Init();
}

void Unit::OnWake() {
    authoredSpeed = Speed;
    InitIfNeeded();
}

void Unit::OnEnable() { InitIfNeeded(); }

void Unit::OnDisable() {
    // Stop comes first, while the subscribers of OnStop can still reach the view. It does nothing
    // without a movement, so the waypoint, which can also be set from outside, is given up
    // separately.
    Stop();
    pauseRoutine.Stop();
    SetUsedPoint(nullptr);
    view = nullptr;
    isMoving = false;
}

void Unit::OnDespawned() {
    Speed = authoredSpeed;
    SetIsPaused(false);
    if (appearance) appearance->SetReverted(false);
}

UnitAppearance* Unit::Appearance() const { return appearance; }
EntityView* Unit::View() const { return view; }

void Unit::SetUsedPoint(UnitPathPosition* point) {
    // Every waypoint counts its users. The old one is released before the new one is taken, so
    // setting the same one again leaves its count as it was.
    if (usedPoint) --usedPoint->Users;
    usedPoint = point;
    if (usedPoint) ++usedPoint->Users;
}

void Unit::Pause(float seconds) {
    SetIsPaused(true);
    StartRoutine(pauseRoutine, EndPauseAfter(seconds));
}

Routine Unit::EndPauseAfter(float seconds) {
    co_await Seconds(seconds);
    SetIsPaused(false);
}

bool Unit::Move(DestinationSource getDestination) {
    return getDestination ? Begin(WalkLegs(std::move(getDestination))) : Refuse();
}

bool Unit::Move(Vector3 point) {
    // A source that gives its point once: the exchange leaves nothing for the second question.
    return Move([left = std::optional(point)]() mutable { return std::exchange(left, std::nullopt); });
}

bool Unit::Move(std::span<const Vector3> points) {
    if (points.empty()) return Refuse();
    // The points are copied, because the routine reads them in later frames, when the caller's
    // span may be gone. With two points the third question gets nothing, which ends the movement.
    return Move([points = std::vector(points.begin(), points.end()), next = size_t(0)]() mutable {
        return next < points.size() ? std::optional(points[next++]) : std::nullopt;
    });
}

bool Unit::Move(const BezierPath& path) { return path.Count() > 0 ? Begin(WalkCurve(&path)) : Refuse(); }

bool Unit::MoveAround(Vector3 center, Vector2 area, bool isLocal) {
    return Move([=, this] {
        Vector3 point = center + ExVectors::RandomXZ({area.x, 0, area.y}, -0.5f, 0.5f);
        return isLocal && GetObject().Parent() ? GetObject().Parent()->ToLocal(point) : point;
    });
}

static Area* DrawAreaToRoam() {
    const AreaManager* manager = AreaManager::Instance();
    if (!manager) return nullptr;
    return ExList::GetRandom(manager->AreasUnlocked.empty() ? manager->AllAreas() : manager->AreasUnlocked);
}

bool Unit::MoveAround(Area* area) {
    return Move([given = Ref(area)] {
        Area* chosen = given ? given.Get() : DrawAreaToRoam();
        return chosen ? std::optional(AreaManager::GetVisiblePoint(chosen)) : std::nullopt;
    });
}

bool Unit::MoveAround(const UnitPath* pathData, UnitPathPosition* firstPoint) {
    if (!pathData && firstPoint) return MoveAround(firstPoint->Center(), firstPoint->Size, false);
    if (!pathData) return MoveAround(Position(), Vector2(1), false);
    return Begin(Wander(*pathData, firstPoint));
}

bool Unit::Begin(Routine routine) {
    // Set before Stop, so that the subscribers hear Replaced and not Over.
    if (hasMovement) comingStop = StopCause::Replaced;
    Stop();
    // Asked only after Stop: the old movement ends even if no new one can begin, and a subscriber
    // may just have hidden the object.
    if (!IsActiveAndEnabled()) return false;
    ++movement;
    hasMovement = true;
    isMoving = false;
    StartRoutine(moveRoutine, std::move(routine));
    return true;
}

void Unit::Stop() {
    if (!hasMovement) return;
    uint32_t ending = movement;
    if (comingStop != StopCause::Replaced) comingStop = StopCause::Over;
    MoveStop();
    // A subscriber of OnStop may have begun another movement, which must not be stopped here. With
    // the counter at 5, the Stop inside that Begin makes it 6 and the Begin itself 7, so this call
    // leaves.
    if (movement != ending) return;
    ++movement;
    hasMovement = false;
    // Last, since the routine may be the very one that called Stop at the end of its walk.
    moveRoutine.Stop();
}

void Unit::MoveStart(Vector3 destination) {
    moveVector = Normalized(destination - Position());
    isMoving = true;
    if (appearance) appearance->OnMove(destination, 1);
    // Raised when all is set, as a subscriber may stop or replace the movement from here. The
    // caller has to compare the counter afterwards.
    OnStartEvent(*this, destination);
}

bool Unit::MoveStep(Vector3 destination, float speed) {
    if (!isMoving) return true;
    // The appearance gets the pace in relation to the unit's own: 3 units a second at a Speed of 2
    // make 1.5.
    if (appearance) appearance->OnMove(destination, Speed != 0 ? speed / Speed : 0);
    Vector3 position = MoveTowards(Position(), destination, Clock::Delta() * speed);
    GetObject().SetPosition(position);
    moveVector = Normalized(destination - position);
    // The leg may end up to 0.2 units short, and the unit isn't put on the exact point.
    return glm::distance(position, destination) <= MoveStopThreshold;
}

void Unit::MoveStop() {
    isMoving = false;
    moveVector = {};
    SetUsedPoint(nullptr);
    if (appearance) appearance->OnStop();
    // Taken and reset in one go, so that a cause set by Begin or Stop holds for one announcement;
    // the plain end of a leg needs to set none.
    StopCause cause = std::exchange(comingStop, StopCause::LegEnded);
    // A subscriber that stops or begins a movement leads back here. The unit is then reset once
    // more, but the event isn't raised within itself, and LastStop keeps the cause being
    // announced.
    if (std::exchange(isAnnouncingStop, true)) return;
    lastStop = cause;
    Guarded(this, [this] { OnStop(*this); });
    isAnnouncingStop = false;
}

Routine Unit::WalkLegs(DestinationSource getDestination) {
    uint32_t mine = movement;
    isMoving = true;
    co_await NextFrame();
    std::optional<Vector3> destination = getDestination();
    while (destination && movement == mine) {
        MoveStart(*destination);
        if (movement != mine) co_return;
        while (isPaused || !MoveStep(*destination, Speed)) co_await NextFrame();
        MoveStop();
        // Asked before the pause, so that the movement is over right at the last arrival instead
        // of one wait later.
        destination = getDestination();
        if (!destination) break;

        co_await NextFrame();
        co_await Seconds(GetRandomWaitTime());
        while (isPaused) co_await NextFrame();
    }
    if (!destination) Stop();
}

Routine Unit::WalkCurve(Ref<const BezierPath> path) {
    constexpr float groundHeight = 0.1f, pull = 0.8f, paceInTheAir = 2;
    isMoving = true;
    co_await NextFrame();

    std::vector<Vector3> points;
    float length = 0;
    for (int i = 0; path && i < path->Count(); ++i) {
        if (!path->Nodes[size_t(i)]) continue;
        if (!points.empty()) length += glm::distance(points.back(), (*path)[i]);
        points.push_back((*path)[i]);
    }
    if (!points.empty()) GetObject().SetPosition(points.front());
    // A single node, or several in one place, have no length to divide by. The unit is only put
    // there.
    if (length <= 0) co_return Stop();
    bool grounded = Position().y < groundHeight;
    // The share of the path done in a second: 10 units at a Speed of 2 give 0.2, so 5 seconds on
    // the ground and half of that in the air.
    float rate = Speed / length;
    co_await NextFrame();

    std::vector<Vector3> curve = Spline::ControlPoints(points);
    for (float progress = 0; progress < 1; co_await NextFrame()) {
        // The frame is awaited in the head of the loop, which continue still reaches, so a paused
        // unit doesn't spin.
        if (isPaused) continue;
        Vector3 from = Position(), target = Spline::PointAt(curve, progress), to = Lerp(from, target, pull);
        GetObject().SetPosition(to);
        bool onGround = target.y < groundHeight;
        // Dust rises at each change between ground and air, at take-off as well as at landing.
        if (std::exchange(grounded, onGround) != onGround) Effects::Play({to.x, 0, to.z}, "DustSmall");
        // The shift above covers 0.8 of the gap. Its speed is handed on, so that the animation
        // fits it and the step can close the rest.
        MoveStep(target, Clock::SmoothDelta() > 0 ? glm::distance(from, to) / Clock::SmoothDelta() : Speed);
        progress += Clock::Delta() * rate * (onGround ? 1 : paceInTheAir);
    }
    Stop();
}

bool Unit::Patience::RunsOut(std::optional<float> distance) {
    // Blocked time counts by half and free time in full: somebody who doesn't get farther away for
    // 2 seconds ends the leg, and one free second makes up for that. The first distance counts as
    // blocked, as it is compared with infinity.
    if (distance && (*distance < 0 || *distance <= previous)) failTimer += Clock::Delta() * 0.5f;
    else failTimer = std::max(0.f, failTimer - Clock::Delta());
    previous = distance.value_or(INFINITY);
    return failTimer >= 1;
}

Routine Unit::Wander(UnitPath graph, Ref<UnitPathPosition> firstPoint) {
    constexpr float timeAllowance = 3;
    uint32_t mine = movement;
    const UnitList* others = GetOthers();
    // Its owner may still put it somewhere else in this frame.
    co_await NextFrame();

    Ref<UnitPathPosition> under = graph.GetOverlapping(Position()), previous;
    Ref<UnitPathPosition> current = firstPoint ? firstPoint : under ? under : Ref(graph.GetNearest(Position()));
    // A unit that already stands in its waypoint gets its own place as destination. Its time
    // allowance is then zero, so this leg ends without a step and the waypoint's state follows at
    // once.
    Vector3 destination = current && current != under ? current->GetRandomPoint() : Position();
    SetUsedPoint(current);

    while (current) {
        // Kept from the waypoint, which may be moved meanwhile.
        Vector3 offset = destination - current->Center();
        MoveStart(destination);
        if (movement != mine) co_return;

        // Three times what the straight way takes: 6 units at a Speed of 2 give 9 seconds. Paused
        // frames aren't counted.
        float timeLeft = timeAllowance * glm::distance(Position(), destination) / Speed;
        Patience patience;
        bool failed = false;
        for (; current && timeLeft > 0; co_await NextFrame()) {
            if (isPaused) continue;
            if (MoveStep(current->Center() + offset, Speed)) break;
            // Only a blocked way is a failure. When the time runs out, the unit goes on as if it
            // had arrived.
            if ((failed = patience.RunsOut(DoLocalAvoidance(others)))) break;
            timeLeft -= Clock::Delta();
        }
        MoveStop();
        if (movement != mine) co_return;
        if (!current) break;

        float extraWait = PlayStateOf(*current);
        // After a failure the unit goes on from the waypoint nearest to it, and the one it didn't
        // reach is passed on as the previous one.
        if (failed) previous = std::exchange(current, graph.GetNearest(Position()));
        Ref<UnitPathPosition> next = graph.GetNext(current, previous);
        // MoveStop has released the old waypoint. The next one is taken before the pause, so it
        // counts this user during the whole wait.
        SetUsedPoint(next);
        if (!next) break;

        co_await NextFrame();
        co_await Seconds(current ? current->Wait.GetRandom() : 0);
        co_await Seconds((appearance ? appearance->CurrentAnimationTimeLeft() : 0) + extraWait);
        while (isPaused) co_await NextFrame();

        previous = std::exchange(current, next);
        if (current) destination = DrawFreePoint(*current, others);
    }
    // Without Stop, as each leg has already announced its end. A later Stop then stays silent.
    hasMovement = false;
}

float Unit::PlayStateOf(const UnitPathPosition& waypoint) {
    if (waypoint.States.empty() || Random::Range(0, 99) >= waypoint.StateChance) return 0;
    const auto& state = waypoint.States[size_t(Random::Range(0, int(waypoint.States.size())))];
    if (appearance && state.FlipState != FlipState::Unchanged)
        appearance->SetReverted(state.FlipState == FlipState::Right);
    if (appearance && state.AnimationName.IsDefined()) appearance->TriggerState(state.Hash(), false);
    return state.DurationOffset;
}

Vector3 Unit::DrawFreePoint(const UnitPathPosition& waypoint, const UnitList* others) const {
    Vector3 point = waypoint.GetRandomPoint();
    // Up to five more draws. The last one is taken unchecked, so a crowded waypoint can't hold the
    // unit up.
    for (int retries = 5; retries > 0 && !IsPositionFree(point, others); --retries) point = waypoint.GetRandomPoint();
    return point;
}

bool Unit::IsPositionFree(Vector3 destination, const UnitList* others) const {
    return !others || std::ranges::none_of(*others, [&](const Unit* other) {
        // The list may hold the unit itself, which must not block its own destination.
        if (!other || (view && &other->GetObject() == &view->GetObject())) return false;
        Vector3 offset = other->Position() - destination;
        // The squares are compared: a Size of 0.5 gives 0.05, so others must be about 0.22 units
        // away.
        return glm::dot(offset, offset) < Size * Size * 0.2f;
    });
}

float Unit::GetRandomWaitTime() const { return GetRandomWaitTime(Random::Range(WaitMin, WaitMax)); }

float Unit::GetRandomWaitTime(float waitTime) const {
    float loop = appearance ? appearance->CurrentAnimationTime() : 0;
    if (loop <= 0) return waitTime;
    float left = appearance->CurrentAnimationTimeLeft();
    // With a loop of 2 seconds, 0.5 of them left and a wait of 2.5, two whole loops follow the
    // rest: 4.5 seconds.
    return left + loop * float(RoundTo(std::max(0.f, waitTime - left)));
}
