#pragma once

// Every clock of the program, in seconds.
namespace Engine::Clock {

inline constexpr float PhysicsStep = 0.02f;

uint64_t Frame();
// Game time: the sum of the frame times.
double Now();
// The frame's time, which may be 0. Inside a physics step it is the step's length.
float Delta();
float UnscaledDelta();
float SmoothDelta();
// Since the start, whether frames ran or not.
double RealNow();
// The wall clock since 1970, and what the local zone adds to it at that moment.
double UnixNow();
int UtcOffset(double unixTime);

void SetScale(float scale);
int TargetFrameRate();
void SetTargetFrameRate(int framesPerSecond);

// From now on the real time and the wall clock move only with frames and with Skip.
void SetManual(double unixTime, int utcOffset = 0);
bool IsManual();
// Time passes without a frame, as while the game is in the background. The wall clock alone can go back.
void Skip(double seconds);

// For the frame.
void BeginFrame(double seconds);
// True, as often as steps are due.
bool NextPhysicsStepDue();

}
