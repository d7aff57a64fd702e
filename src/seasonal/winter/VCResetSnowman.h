#pragma once

#include "state/player/VCReactor.h"

class EntityBase;
class EntityData;
class EntityView;

// Takes the snowman away from older saves in which the building of the daily bonus has been repaired.
class VCResetSnowman : public VCReactor<VCPackBase> {
    OBJECT(VCResetSnowman, Component)
public:
    void OnDestroy() override;

private:
    void ApplyPack(Player& player, const VCPackBase& pack) override;
    void OnVisibility(EntityView& view, bool visible);
    void Check() const;

    Ref<EntityData> daily, snowman;
    Ref<EntityBase> entityDaily;
};
