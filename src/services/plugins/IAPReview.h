#pragma once

#include "engine/scene/Component.h"

// The place for a store's own request for a review, inside the game. No store that we build for has one.
class IAPReview : public Component {
    OBJECT(IAPReview, Component)
public:
    static IAPReview* Instance() { return instance; }

    // Answers whether the player was asked.
    void Review(const Callback<bool>& onComplete) { onComplete(false); }

    void OnWake() override { instance = this; }

private:
    static inline Ref<IAPReview> instance;
};
