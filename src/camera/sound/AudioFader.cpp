/*
 * Works out a volume factor from 0 to 1 as the product of two ramps, a fade-in and a fade-out.
 * Nothing runs by itself: the owner moves the clock, and Get reads both ramps at that time. A
 * negative total time means that a ramp isn't set.
 */
#include "camera/sound/AudioFader.h"

#include "engine/system/Math.h"

void AudioFader::FadeIn(float fadeInTime, double startToFadeTime, bool stopCurrentFadeOut) {
    if (IsFadingOutOrScheduled() && stopCurrentFadeOut) {
        // Moves the start back so that the fade-in begins at the present level. With a fade-out a
        // quarter done and a fade-in of 4 seconds, it starts 0.75 * 4 = 3 seconds earlier.
        startToFadeTime -= (1 - FadeOutProgress()) * fadeInTime;
        fadeOutTotalTime = fadeOutStartTime = -1;
    }
    fadeInStartTime = startToFadeTime;
    fadeInTotalTime = fadeInTime;
}

void AudioFader::FadeOut(float fadeOutLength, float startToFadeTime) {
    if (!IsFadingOutOrScheduled()) {
        fadeOutTotalTime = fadeOutLength;
        fadeOutStartTime = time + startToFadeTime;
        return;
    }
    double wanted = double(fadeOutLength) + startToFadeTime, left = fadeOutStartTime + fadeOutTotalTime - time;
    if (wanted > left || left == 0) return;
    // Shortens the rest but keeps the progress. A fade of 4 seconds, 1 second in and now wanted in
    // 1, gets 0.33 behind it and a total of 1.33: still a quarter done.
    double behind = (time - fadeOutStartTime) * wanted / left;
    fadeOutStartTime = time - behind;
    fadeOutTotalTime = float(behind + wanted);
}

float AudioFader::FadeOutProgress() const {
    // Without a length the fade is a step, which also avoids dividing by zero.
    if (fadeOutTotalTime <= 0) return time > fadeOutStartTime ? 1 : 0;
    return Clamp01(float((time - fadeOutStartTime) / fadeOutTotalTime));
}

float AudioFader::Get(bool& finishedFadeOut) const {
    float out = IsFadingOutOrScheduled() ? 1 - FadeOutProgress() : 1;
    finishedFadeOut = out == 0;
    return IsFadingIn() ? out * Clamp01(float((time - fadeInStartTime) / fadeInTotalTime)) : out;
}

bool AudioFader::IsFadingOut() const {
    return IsFadingOutOrScheduled() && time < FadeOutEnd() && (fadeOutStartTime <= 0 || time >= fadeOutStartTime);
}

bool AudioFader::IsFadingIn() const {
    if (fadeInTotalTime <= 0) return false;
    return fadeInStartTime > 0 ? time >= fadeInStartTime && time - fadeInStartTime < fadeInTotalTime
                               : time < fadeInTotalTime;
}
