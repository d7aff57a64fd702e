#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

class UIQuestBox;

// Shows the social quest in a box, where there is a social network. It lies on an object that shows with the window.
class FaceBookViewController : public Component {
    OBJECT(FaceBookViewController, Component)
public:
    void OnUpdateData();

    void OnWake() override;
    void OnEnable() override { OnUpdateData(); }

private:
    void OnTap();

    Ref<UIQuestBox> questBox;
    int needFriends = 10;
    Item reward;
    std::string titleText = "facebook_quest_title";
    std::vector<std::string> descriptionText{"facebook_quest_stage1", "facebook_quest_stage2", "facebook_quest_stage3"};
};
