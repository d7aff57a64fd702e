#pragma once

#include "engine/object/Listening.h"
#include "entities/producers/TableItem.h"
#include "entities/producers/TableMotion.h"

class ComponentJobQueueData;
class EntityJob;

// The row of small icons with which a building shows its waiting products, and perhaps its running job.
// An icon keeps its product as long as that lasts; what finds no free icon is shown later.
class ItemTableController : public Component {
    OBJECT(ItemTableController, Component)
public:
    using AnimationType = TableMotion::AnimationType;

    ComponentJobQueueData* Data() const;
    const std::vector<Ref<TableItem>>& Icons() const { return icons; }
    bool IsSplit() const { return SplitDrop; }
    bool IsClickable() const { return isClickable; }
    void SetClickable(bool value);
    bool DisableAutoScale() const { return disableAutoScale; }
    void SetDisableAutoScale(bool value);

    // Hides the icons, and takes this part off the view.
    void Destroy();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void FindIcons();
    void UpdateTable();
    void BeginGrowth();
    void UpdateGrowth();
    void EndGrowth(ComponentJobQueueData& queue, EntityJob& job);
    void UpdateIcons(const std::vector<EntityProduction*>& productions, Sprite* customSprite);

    void AnimStart();
    void AnimStop();
    Routine Animate();
    TableItem* NextFilledIcon();

    std::vector<Ref<TableItem>> icons;  // unless authored, all below it
    bool isClickable = false, disableAutoScale = false;
    bool SplitDrop = false;  // an icon for each piece of a product
    bool UseGrowthAnimation = false;
    std::vector<Ref<Sprite>> GrowthFrames;  // of the running job, from its start to its end
    Ref<Sprite> CustomProductionSprite;     // for every product, in place of its item's icon
    AnimationType Animation = AnimationType::None;

    Ref<ComponentJobQueueData> data;
    Listening heard{this};
    RoutineHandle animRoutine;
    TableMotion motion;
    size_t dropIndex = 0;  // the icon that moved last
};
