#pragma once

#include "presentation/drops/IDropAnimation.h"

// The base of the drop animations that are no pooled props.
class DropAnimation : public Component, public IDropAnimation {
    OBJECT(DropAnimation, Component)
public:
    SceneObject& GameObject() const override { return GetObject(); }
    const DropAnimator::Settings* Settings() const override { return settings; }
    void SetSettings(const DropAnimator::Settings* rule) override { settings = rule; }

    void Despawn() { DropAnimator::DespawnParticleEffect(this); }

private:
    Ref<const DropAnimator::Settings> settings;
};
