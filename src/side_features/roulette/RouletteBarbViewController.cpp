/*
 * Spins a physical wheel and reads the prize from where it stops. SetRewards lines the prizes up
 * with the sectors, Run starts the Roll routine, and Roll drives the motor, lets the wheel slow
 * down and reports through OnStart, OnChangeReward and OnFinish. The sector under the pointer is
 * worked out from the world positions of the wheel, the first sector and the pointer, so it holds
 * for any turn of the wheel. GetReward also stores that sector, and Roll compares with it to
 * notice the next one.
 */
#include "side_features/roulette/RouletteBarbViewController.h"

#include "camera/sound/Sound.h"
#include "engine/object/Fields.h"
#include "engine/physics/HingedBody.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "engine/ui/Frame.h"
#include "side_features/roulette/UIRouletteSector.h"

FIELDS(RouletteBarbViewController, sectors, rouletteBody, rouletteDetector, soundTick)

namespace {

// Speeds are degrees a second.
constexpr float SlowestMotor = 600, FastestMotor = 1300, MotorSeconds = 1, LeastStep = 0.01f;
constexpr float RestartSpeed = 100;  // above which a running spin may be begun anew
constexpr float BrakingSpeed = 5, BrakeFactor = 0.9f, StandingSpeed = 0.05f;

// From above 0 up to 360.
float FullTurn(float degrees) {
    // A turn of exactly 0 becomes 360, so that SectorAt never rounds up from 0 and returns -1.
    const float turned = Repeat(degrees, 360);
    return turned == 0 ? 360 : turned;
}

}

RouletteBarbViewController::RouletteState RouletteBarbViewController::State() const {
    if (currentReward) return RouletteState::getprize;
    return rollRoutine ? RouletteState::rolling : RouletteState::roll;
}

// The prizes

void RouletteBarbViewController::SetRewards(const ItemList& newRewards) {
    rewards = newRewards;
    // Prizes and sectors share an index: a short list is filled up with empty items, and a long
    // one is cut.
    rewards.resize(sectors.size());
    if (newRewards.empty()) return;
    for (size_t i = 0; i < sectors.size(); ++i) sectors[i]->Init(rewards[i]);
}

Item RouletteBarbViewController::GetReward() {
    _currentSector = SectorUnderPointer();
    // With no sectors the index is -1, which turns into a huge unsigned number, fails the range
    // test and gives no prize.
    const size_t sector = size_t(_currentSector);
    return currentReward = sector < rewards.size() ? rewards[sector] : nullptr;
}

// The sectors

float RouletteBarbViewController::DirectionTo(Vector3 point) const {
    const Vector3 way = point - rouletteBody->GetObject().Position();
    return Repeat(glm::degrees(std::atan2(way.y, way.x)), 360);
}

int RouletteBarbViewController::SectorAt(float degrees, float sectorSize) {
    // With sectors of 45 degrees, 10 gives 0, 45 still gives 0, and 46 gives 1. An angle of 0
    // counts as 360 and gives 7, the last of eight.
    return CeilTo(FullTurn(degrees) / sectorSize) - 1;
}

// The first sector's rotation is taken on the wheel: its place tells of the wheel's turn already.
int RouletteBarbViewController::SectorUnderPointer() const {
    if (sectors.empty()) return -1;
    const Quaternion wheel = rouletteBody->GetObject().Rotation(), first = sectors[0]->GetObject().Rotation();
    const float onWheel = ToEuler(glm::inverse(wheel) * first).z;
    const float pointer = DirectionTo(rouletteDetector->GetObject().Position());
    const float past = DirectionTo(sectors[0]->Center()) + SectorSize() / 2 - (360 - onWheel) - pointer;
    // The cap keeps a rounding error at the very end of the turn from giving a sector that doesn't
    // exist.
    return std::min(SectorAt(past, SectorSize()), GetPrizesCount() - 1);
}

float RouletteBarbViewController::GetSectorAngle(int sector) const {
    // The second remainder brings negative numbers into range: of eight sectors, -1 becomes 7.
    const int count = GetPrizesCount(), place = (sector % count + count) % count;
    return Repeat(rouletteBody->Rotation() - (DirectionTo(sectors[size_t(place)]->Center()) + SectorSize() / 2), 360);
}

void RouletteBarbViewController::SetPosition(float number) { rouletteBody->MoveRotation(number); }

void RouletteBarbViewController::SetCurrentSector(int sector) {
    if (sectors.empty()) return;
    _currentSector = sector;
    const float pointer = DirectionTo(rouletteDetector->GetObject().Position());
    // The half sector added here cancels the one in GetSectorAngle, so the sector's middle comes
    // under the pointer, not its edge. With the wheel at 30, the middle at 100 and the pointer at
    // 90, the result is 380, the same as 20: ten degrees back.
    SetPosition(pointer + GetSectorAngle(sector) + SectorSize() / 2);
}

// The spin

void RouletteBarbViewController::Run() {
    if (!rollRoutine || std::abs(rouletteBody->AngularSpeed()) > RestartSpeed) StartRoutine(rollRoutine, Roll());
}

Routine RouletteBarbViewController::Roll() {
    IBarbViewController::OnStart();
    rolling = true;
    rouletteBody->StartMotor(Random::Range(SlowestMotor, FastestMotor));
    for (float motorTime = MotorSeconds; rolling; co_await NextPhysicsStep()) {
        if (SectorUnderPointer() != _currentSector) {
            OnChangeReward(GetReward());
            Tick();
        }
        if (motorTime > 0) {
            // The least step makes the countdown end even if the physics step is 0.
            motorTime -= std::max(Clock::PhysicsStep, LeastStep);
            if (motorTime <= 0) rouletteBody->StopMotor();
            continue;
        }
        const float speed = std::abs(rouletteBody->AngularSpeed());
        // Near the end each step takes away a tenth of the speed, so that the wheel doesn't creep
        // on: from 5 to 0.05 takes about 44 steps at most.
        if (speed < BrakingSpeed) rouletteBody->SetAngularSpeed(rouletteBody->AngularSpeed() * BrakeFactor);
        if (speed > StandingSpeed) continue;
        rolling = false;
        rouletteBody->SetAngularSpeed(0);
        // Whoever hears of it finds the wheel at rest, and may spin it again.
        rollRoutine = {};
        OnFinish(GetReward());
        co_return;
    }
}

// Lower with each, as it slows down.
void RouletteBarbViewController::Tick() const {
    Sound* tick = Sound::GetAudioItem(soundTick);
    const Sound::Playing playing = tick ? tick->Play() : Sound::Playing();
    if (!playing) return;
    constexpr float lowest = 0.9f, highest = 1.3f;
    // The pitch follows the speed between 500 and 900 degrees a second: 600 gives a factor of 1,
    // while slower than 500 stays at 0.9 and faster than 900 at 1.3.
    playing->SetPitch(playing->Pitch() * Clamp((std::abs(rouletteBody->AngularSpeed()) + 400) / 1000, lowest, highest));
}

void RouletteBarbViewController::OnDisable() {
    rollRoutine.Stop();
    rolling = false;
    rouletteBody->SetAngularSpeed(0);
    rouletteBody->StopMotor();
}
