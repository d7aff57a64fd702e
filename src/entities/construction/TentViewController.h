#pragma once

#include "core/data/TypeSerialized.h"
#include "entities/construction/TentShape.h"

class TentPrefabController;

// On the root of the view of something that is being built or repaired. It puts up the tent that fits a footprint,
// opens it at its entity's final click, and tells the entity when the building is to appear.
class TentViewController : public Component {
    OBJECT(TentViewController, Component)
public:
    // An entity that stands under a tent.
    class ITent {
    public:
        // Whether its placement was confirmed.
        Event<bool> OnConfirm;
        // The player has unpacked it.
        Event<> OnFinalClick;
        // The tent has opened. The view is to stay: it plays to its end, and then destroys itself.
        virtual void Build() = 0;

    protected:
        ~ITent() = default;
    };

    // The tent of all kinds with that behaviour, whatever their footprint.
    class SpecialTent {
    public:
        RECORD(SpecialTent)
        const std::string& Name() const { return key.Name(); }
        const TypeSerialized& Key() const { return key; }
        TentPrefabController* TentPrefab() const;

    private:
        TypeSerialized key;
        Ref<TentPrefabController> tentPrefab;
    };

    bool IsComplete() const { return isComplete; }
    void SetIsComplete(bool value);

    // Both put up a new tent, which has to be told anew that it is complete. Special tents are known only once the
    // view is enabled.
    Vector3 Size() const { return size; }
    void SetSize(Vector3 value);
    void Resize();
    // How high it rises from the footprint's far corner, behind which it hides the ground.
    static float RoofOver(Vector3 footprint) { return 0.3f * TentShape::MeanSide(TentShape::Normalized(footprint)); }

    // Only the first call of these two counts. After the second, the view stays.
    void AnimateOpen();
    void AnimateOpenReward(Callback<> onOpen);
    // Destroys the view, once an opening has had the time to play.
    void Build();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class TentPrefabController;

    TentPrefabController* ChoosePrefab() const;
    bool BeginOpening();
    void OnTentOpened();

    // By ascending footprint; the first also serves what is smaller than itself.
    std::vector<Ref<TentPrefabController>> tentPrefabs;
    std::vector<SpecialTent> specTentPrefabs;
    Ref<SceneObject> container;  // holds nothing but the tent
    // A flat drawing's height follows from its footprint, not from the building's. This is put at its top.
    Ref<SceneObject> bubbleNode;
    float heightPerCell = 0.7f;

    Ref<ITent> owner;
    TypeSerialized tentType;
    Ref<TentPrefabController> currentPrefabClone;
    Vector3 size;
    bool isComplete = false, buildComplete = false;
};
