#pragma once

// A fade-in and a fade-out, in seconds of its owner's clock.
class AudioFader {
public:
    double time = 0;  // its owner sets it in every frame

    void Set0() { *this = {}; }
    void FadeIn(float fadeInTime, bool stopCurrentFadeOut = false) { FadeIn(fadeInTime, time, stopCurrentFadeOut); }
    // From that time on. After a fade-out that it stops, it goes on from the level reached.
    void FadeIn(float fadeInTime, double startToFadeTime, bool stopCurrentFadeOut = false);
    // After that wait. One that is set already can only be hurried, and keeps its present level.
    void FadeOut(float fadeOutLength, float startToFadeTime);
    float Get(bool& finishedFadeOut) const;

    bool IsFadingOutOrScheduled() const { return fadeOutTotalTime >= 0; }
    bool IsFadingOut() const;
    bool IsFadeOutComplete() const { return IsFadingOutOrScheduled() && time >= FadeOutEnd(); }
    bool IsFadingIn() const;

private:
    double FadeOutEnd() const { return std::max(fadeOutStartTime, 0.0) + fadeOutTotalTime; }
    float FadeOutProgress() const;

    float fadeOutTotalTime = -1, fadeInTotalTime = -1;
    double fadeOutStartTime = -1, fadeInStartTime = -1;
};
