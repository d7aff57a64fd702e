#pragma once

#include "engine/scene/Component.h"

class Player;
class UnlockConditionPlayer;

// Keeps its object hidden until a condition holds for the local player, whoever's farm is shown. Each load decides
// anew. The object is authored active, or it would never wake to hear of one:
//     "conditionVisible": { "Conditions": { "is": "UnlockConditionLevel", "RequiredLevel": 7 }, "EffectOnEnable":
//     "Reveal" }
class ConditionVisible : public Component {
    OBJECT(ConditionVisible, Component)
public:
    void OnWake() override;
    void OnDestroy() override { Deinit(); }

protected:
    virtual void Init(Player& player, bool first);
    virtual void Activate();
    void Deactivate(Player& player, bool first);
    void Deinit();

    Owned<UnlockConditionPlayer> Conditions;  // without one, it is shown after every load
    std::string EffectOnEnable;               // of the pool "particles"; only widgets play it

private:
    void PlayEffect();
};
