/*
 * Keeps game time, physics time and real time apart. BeginFrame advances game time by the scaled
 * frame time, and NextPhysicsStepDue then lets physics time catch up in fixed steps. Real time and
 * the wall clock come from the system until SetManual puts stored values in their place.
 */
#include "engine/system/Clock.h"

#include "engine/system/Math.h"

#include <ctime>

namespace Engine::Clock {

namespace {

struct ManualTime {
    double real, unixTime;
    int utcOffset;
};

template <class SystemClock> double Read() {
    return std::chrono::duration<double>(SystemClock::now().time_since_epoch()).count();
}

const double start = Read<std::chrono::steady_clock>();
std::optional<ManualTime> manual;
uint64_t frame = 0;
double now = 0, physicsNow = 0;
float delta = 0, unscaledDelta = 0, smoothDelta = 0, scale = 1;
bool inPhysicsStep = false;
int targetFrameRate = 60;

}

uint64_t Frame() { return frame; }
double Now() { return now; }
float Delta() { return inPhysicsStep ? PhysicsStep : delta; }
float UnscaledDelta() { return inPhysicsStep ? PhysicsStep : unscaledDelta; }
float SmoothDelta() { return smoothDelta; }
double RealNow() { return manual ? manual->real : Read<std::chrono::steady_clock>() - start; }
double UnixNow() { return manual ? manual->unixTime : Read<std::chrono::system_clock>(); }

int UtcOffset(double unixTime) {
    if (manual) return manual->utcOffset;
    // Or a traveller's day would go on turning where he began to play.
    constexpr double glance = 10;
    // Starts one glance back, so that the first call reads the zone even at time 0.
    static double glanced = -glance;
    if (const double real = RealNow(); real - glanced >= glance) {
        glanced = real;
        tzset();
    }
    auto time = FloorTo<time_t>(unixTime);
    std::tm local{};
    return localtime_r(&time, &local) ? int(local.tm_gmtoff) : 0;
}

void SetScale(float value) { scale = value; }
int TargetFrameRate() { return targetFrameRate; }
void SetTargetFrameRate(int framesPerSecond) { targetFrameRate = framesPerSecond; }

// The first call starts real time at 0; a later one keeps it and replaces only the wall clock and
// offset.
void SetManual(double unixTime, int utcOffset) { manual = ManualTime{manual ? manual->real : 0, unixTime, utcOffset}; }
bool IsManual() { return bool(manual); }

void Skip(double seconds) {
    if (!manual) return;
    manual->real += std::max(seconds, 0.0);
    manual->unixTime += seconds;
}

void BeginFrame(double seconds) {
    Skip(seconds);
    unscaledDelta = float(seconds);
    delta = unscaledDelta * scale;
    now += seconds * scale;
    // The first frame time counts whole, later ones by a fifth: 0.02 followed by 0.03 gives 0.022.
    smoothDelta = smoothDelta == 0 ? delta : Lerp(smoothDelta, delta, 0.2f);
    ++frame;
}

// Call it until it gives false, which also turns Delta back to the frame's. With 0.05 seconds to
// catch up it gives two steps, and 0.01 waits for later frames.
bool NextPhysicsStepDue() {
    inPhysicsStep = physicsNow + PhysicsStep <= now;
    if (inPhysicsStep) physicsNow += PhysicsStep;
    return inPhysicsStep;
}

}
