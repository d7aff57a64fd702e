/*
 * Declares a component that redraws its offerwall quest box when it is enabled and whenever
 * OnUpdateData is called.
 */
#pragma once

#include "engine/scene/Component.h"

class UIQuestBox;

// Shows the offerwall's quest in a box.
class TapjoyViewController : public Component {
    OBJECT(TapjoyViewController, Component)
public:
    void OnUpdateData();

    void OnWake() override;
    void OnEnable() override { OnUpdateData(); }

private:
    Ref<UIQuestBox> questBox;
    std::string titleText = "tapjoy_quest_title", descriptionText = "tapjoy_quest_description";
};
