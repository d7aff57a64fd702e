#pragma once

#include "ui/counters/ResourceIndicator.h"

class ItemStorage;
class ModeSwitcher;
class Player;

// How full one of the local player's storages is, whatever value it is told. It is seen only while something flies to
// or from it, and a little longer. A colour tween on its icon would hide it at the end of every pulse.
class StorageIndicator : public ResourceIndicator {
    OBJECT(StorageIndicator, ResourceIndicator)
public:
    enum class StorageMode : uint8_t { Normal, Unlimited };

    using ResourceIndicator::FinalPulse;
    using ResourceIndicator::Init;
    using ResourceIndicator::SetValue;

    // The first storage stands in for an unknown name.
    void Init(std::string_view storageTag);
    StorageMode Mode() const;
    void SetMode(StorageMode mode);

    void SetValue(double) override;
    void AnimationStart(const Object& key, double, int stepCount) override;
    void Pulse() override;
    void FinalPulse() override;
    // The bar comes and goes with it.
    void IconEnable(bool enable) override;

    void OnWake() override;

protected:
    void OnAnimationStart() override;
    void OnAnimationEnd() override;
    void ColorTweenerOnFinished() override;

private:
    void BindWhenLoaded();
    void OnPlayerLoaded(Player& player, bool isFirstLoad);
    void OnStorageUpdate(ItemStorage& storage, SceneObject* source);
    void OnBoosterUpdate();
    double StoredAmount() const;
    Routine CloseTimeout();

    std::string StorageTag;
    Ref<ModeSwitcher> modeSwitcher;

    Ref<ItemStorage> targetStorage;
    RoutineHandle closeTimeoutRoutine;
};
