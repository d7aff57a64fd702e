#pragma once

#include "core/collections/IntPair.h"
#include "engine/scene/Component.h"
#include "state/items/DisplayType.h"

class GUIList;
class IDropAnimation;
class ItemData;
class Player;
class ResourceIndicator;

// Shows each change of the local player's items: the first rule that accepts it names an animation, which moves the
// item's indicator. Nothing else moves one, so every change that isn't Hidden needs a rule.
class DropAnimator : public Component {
    OBJECT(DropAnimator, Component)
public:
    enum class SpawnPosition { Cursor, Target, Indicator };
    enum class ModifyMode { Add = 1, Remove = 2, Both = 3 };
    enum class PoolingMode { DoNotInstantiate, Pooled, NotPooled };

    // A bit for each display type; a negative mask has them all. In data a list of their names.
    struct TypeMask {
        void ReadData(const JsonValue& json, DataReader& reader);

        int bits = -1;
    };

    // One rule.
    class Settings : public Object {
        OBJECT(Settings, Object)
    public:
        std::string Name = "Default";
        Ref<SceneObject> Prefab;  // with an IDropAnimation
        PoolingMode Pooling = PoolingMode::Pooled;
        SpawnPosition From = SpawnPosition::Target, To = SpawnPosition::Indicator;
        ModifyMode Mode = ModifyMode::Both;
        TypeMask Types;
        std::vector<Ref<ItemData>> Items;
        IntPair CountRange{-1, -1};  // of gains and losses alike, both ends included

        bool GotItemCondition() const { return !Items.empty(); }
        bool GotCountCondition() const { return CountRange.Left > 0 || CountRange.Right > 0; }
        bool IsCountValid(double count) const;
        bool IsTypeValid(DisplayType type) const { return Types.bits < 0 || (Types.bits >> int(type) & 1); }
        bool IsItemValid(int id) const;

        // None stands for the finger.
        static SceneObject* GetTarget(SpawnPosition position, SceneObject* source, const ResourceIndicator* indicator);
        // The start and the end.
        std::pair<SceneObject*, SceneObject*> GetTargets(SceneObject* source, const ResourceIndicator* indicator) const;
    };

    struct IndicatorLink {
        RECORD(IndicatorLink)
        int ItemID() const;

        Ref<ItemData> Item;
        Ref<ResourceIndicator> Indicator;
    };

    // Each subscriber may replace the indicator that was chosen for an item.
    using IndicatorOverrideDelegate = Event<int, ResourceIndicator*&>;
    static inline IndicatorOverrideDelegate OverrideIndicator;

    static DropAnimator* Instance() { return instance; }

    // These give the animation that was started, or none.
    static IDropAnimation* PlayParticleEffect(int id, double count, SceneObject* source, DisplayType type);
    static IDropAnimation* PlayParticleEffect(int id, double count, SceneObject* from, SceneObject* to,
                                              DisplayType type);
    static IDropAnimation* PlayParticleEffect(const Settings& rule, int id, double count, DisplayType type,
                                              SceneObject* from, SceneObject* to, ResourceIndicator* indicator);
    // Tells of each step that the item's indicator takes for it, and of its end there. The alternative is the fountain.
    static void PlayParticleEffect(int id, double count, SceneObject* from, SceneObject* to, Callback<> onHit,
                                   Callback<> onFinalHit, bool alternativeParticles);
    static void DespawnParticleEffect(IDropAnimation* animation);

    ResourceIndicator* GetIndicator(int id) const;
    const Settings* GetRule(int id, double count, DisplayType type) const;

    void OnItemUpdate(int id, double count, SceneObject* source, DisplayType type, bool isFirst);
    void RefreshIndicators(Player& player, bool isFirstLoad);

    void OnWake() override;
    void OnStart() override;

private:
    class StepWatcher;

    void Route(int id, ResourceIndicator* indicator);
    SceneObject* BringOn(const Settings& rule, const SceneObject* from) const;

    static inline Ref<DropAnimator> instance;

    // Pieces fly to an item's first link; its further ones jump.
    std::vector<IndicatorLink> Links;
    Ref<GUIList> StorageIndicatorList;
    Ref<ResourceIndicator> DefaultIndicator;
    std::string poolName = "particles";
    std::vector<Owned<Settings>> rules;

    std::vector<Ref<ResourceIndicator>> storageIndicators;  // by item id
    std::vector<Owned<Object>> watchers;
};
ENUM(DropAnimator::SpawnPosition, Cursor, Target, Indicator)
ENUM(DropAnimator::ModifyMode, Add, Remove, Both)
ENUM(DropAnimator::PoolingMode, DoNotInstantiate, Pooled, NotPooled)
FLAGS(DropAnimator::ModifyMode)
