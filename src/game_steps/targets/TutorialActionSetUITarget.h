#pragma once

#include "quests/steps/TutorialStage.h"

// Makes objects of the scene the interface targets. A path that finds nothing leaves an empty entry.
class TutorialActionSetUITarget : public TutorialAction {
    OBJECT(TutorialActionSetUITarget, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/UISelect";

    // "scene/root/child", or without the scene. No step may be left out.
    std::vector<std::string> objectPath{""};

    // One for each path: looked up once, and again after the active scene has changed or the step was disabled.
    const UITargetList& Data();
    void SetData(UITargetList objects);
    static std::string GetPath(const SceneObject* object) { return object ? object->LogName() : ""; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    void Begin() override;

private:
    void UpdateSerialization();
    void ClearCache();

    UITargetList data;
    bool isInitialized = false;
};
