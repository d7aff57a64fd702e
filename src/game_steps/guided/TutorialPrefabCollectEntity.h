#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialPrefab.h"

class EntityCollectable;
class EntityData;
class ItemData;

// Has one of the entity targets tapped, and cleared away with a tool out of the window that this opens.
class TutorialPrefabCollectEntity : public TutorialPrefab {
    OBJECT(TutorialPrefabCollectEntity, TutorialPrefab)
public:
    static constexpr std::string_view Name = "Entities/EntityCollectable_Collect";

    Ref<ItemData> DragItem;
    StringLocale TextTap, TextSwap;
    Ref<EntityData> SpeakerObject;

protected:
    void OnBegin() override;
    void OnEnd() override;

private:
    void CheckComplete(EntityCollectable& collected);
};
