#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"

class Player;
namespace Engine {
class Bar;
class Frame;
class Group;
class Text;
}

// The first thing that is shown. It brings in the game's scene behind itself, and fades away when the local player's
// profile has loaded.
class LoadingScreen : public Component {
    OBJECT(LoadingScreen, Component)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    Routine LoadGame();
    Routine ChangeTips();
    Routine FadeOut();
    float Progress() const;
    void ShowProgress(float share);
    void OnProfileLoaded(Player& player, bool first);
    void OnLoadFinished(Player& player, bool first);

    std::string gameScene;
    StringLocale title;
    std::vector<StringLocale> tips;
    float tipSeconds = 8, fadeSeconds = 0.45f;
    Ref<Text> titleLabel, tipLabel;
    Ref<Bar> bar;
    Ref<Frame> rider;  // it goes along the bar
    Ref<Group> group;

    double shownAt = 0;
    float sceneRead = 0;
    bool closing = false;
};
