#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "state/items/Item.h"

class UIQuestBox;

// Shows the quest of one tag's videos in a box.
class VideoOfferViewController : public Component {
    OBJECT(VideoOfferViewController, Component)
public:
    void OnUpdateData();
    void OnTap();
    // For a button that data binds to it: promises the reward, and then leads to the window of the quests.
    void OnPressed();
    void Run();

    void OnWake() override;
    void OnEnable() override { OnUpdateData(); }

private:
    Ref<UIQuestBox> questBox;
    Item reward;
    std::string ActionID;  // the tag
    std::string titleText = "video_quest_title", descriptionText = "video_quest_description";
    StringLocale dialogTitleTag = "award_text", dialogTextTag = "daily_text";
};
