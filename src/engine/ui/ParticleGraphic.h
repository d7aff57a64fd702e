#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

class ParticleSystem;

// Shows its object's particle system at its place among the widgets, so that masks and groups act on it and later
// windows cover it. The colour and the material are this part's.
class ParticleGraphic : public Graphic {
    OBJECT(ParticleGraphic, Graphic)
public:
    ParticleGraphic() { SetTouchable(false); }

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void Build(Geometry& geometry) override;
    Texture* GetTexture() const override;

    Ref<ParticleSystem> system;
    Ref<Texture> texture;
    bool hadParticles = false;
};

}
