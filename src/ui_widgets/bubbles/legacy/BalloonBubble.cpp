/*
 * Gives the bubble a random picture and starts a routine that lifts it from local height 0 and has
 * no end of its own.
 */
#include "ui_widgets/bubbles/legacy/BalloonBubble.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"

FIELDS(BalloonBubble, sprite, image)

static constexpr float RiseSpeed = 3;

void BalloonBubble::Reset() {
    // Without sprites the picture stays as it is.
    if (!sprite.empty()) image->SetSprite(sprite[size_t(Random::Range(0, int(sprite.size())))]);
    StartRoutine(rising, Rise());
}

Routine BalloonBubble::Rise() {
    // Scaled by the frame's time: a frame of 0.02 seconds lifts it by 0.06.
    for (float height = 0;; height += RiseSpeed * Clock::Delta()) {
        GetObject().SetLocalPosition(AxisUp * height);
        co_await NextFrame();
    }
}
