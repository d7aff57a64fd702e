#pragma once

#include "game_economy/mine/EntityMine.h"

namespace Engine {
class Animator;
class ParticleSystem;
}
class UIMine;

// A tool that strikes the ground of the mine's window, and leaves a burst on every tile that it hits.
class UIMineToolAnimation : public Component {
    OBJECT(UIMineToolAnimation, Component)
public:
    // Of that tool, dropped on that tile. Without targets they are the tool's own. Nothing for a tool that has none.
    static Routine PlayAnimation(Ref<UIMine> window, EntityMine::SharedTile target, Ref<Tool> tool,
                                 EntityMine::TileList targets);

    void OnLoaded() override;
    void OnDisable() override;

private:
    Routine PlayAnimation(EntityMine::TileList targets);
    Routine DoDestroy();

    Ref<Animator> Anim;  // the first one below, unless one is named
    Ref<ParticleSystem> BlockDestructionEffect;

    Ref<UIMine> Owner;
    bool isAnimated = false;
};
