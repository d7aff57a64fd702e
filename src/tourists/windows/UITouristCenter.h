#pragma once

#include "engine/object/Listening.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class EntityTouristController;
class LocalizedText;
class PooledScrollPanel;
class UpgradeableValue;

// Everybody who is in town, and for how many there is room. It opens only where there is a tourist centre.
class UITouristCenter : public WindowBase {
    OBJECT(UITouristCenter, WindowBase)
public:
    void Upgrade(EntityTouristController& centre);
    // Offers the next level of one of the centre's values for its price.
    static void OfferUpgrade(EntityTouristController& centre, UpgradeableValue& value);

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void Refresh(bool fromTop);
    void OnUpgraded(int /*level*/) { Refresh(false); }
    void OnArrived() { Refresh(false); }

    Ref<PooledScrollPanel> list;  // of UITouristCenterItems
    Ref<Text> touristCount;
    Ref<Button> upgradeButton;
    Ref<SceneObject> emptyNote;  // while nobody is there
    Ref<LocalizedText> emptyLine;

    Ref<EntityTouristController> centre;  // while it is open
    Listening heard{this};
};
