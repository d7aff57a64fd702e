#pragma once

#include "engine/object/Listening.h"
#include "ui/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Frame;
class ParticleSystem;
}
class EntityDaily;
class GUIList;
class ItemData;
class ModeSwitcher;
class UIVideoButton;

// The days of a run and their rewards. Today's is taken when it closes, in whatever way.
class UIDailyBonus : public EntityWindowBase {
    OBJECT(UIDailyBonus, EntityWindowBase)
public:
    enum class DailyModes : uint8_t { Default, Subscribe };

    static UIDailyBonus* Instance() { return instance; }

    DailyModes Mode() const { return mode; }
    void SetMode(DailyModes value);
    EntityDaily* Entity() const;

    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    Routine ShowDays();
    void Shine(const Frame& day);

    static inline Ref<UIDailyBonus> instance;

    Ref<GUIList> daysList;  // of DayItemPrefabs
    Ref<Button> takeButton, closeButton;
    Ref<UIVideoButton> takeBonusButton;
    Ref<ParticleSystem> shineEffect;
    Ref<ModeSwitcher> modeSwitcher;
    std::vector<Ref<ItemData>> VIPList;    // whose days are special
    bool switchVIPListBySubscribe = true;  // a member always sees his club's rewards

    DailyModes mode = DailyModes::Default;
    Ref<EntityDaily> entityDaily;
    Listening heard{this};
};
ENUM(UIDailyBonus::DailyModes, Default, Subscribe)
