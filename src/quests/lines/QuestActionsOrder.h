#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"

class QuestActions;
class QuestData;

// A quest's stages, played one after another: its template, or a running copy of that.
class QuestActionsOrder : public Component {
    OBJECT(QuestActionsOrder, Component)
public:
    // With the names of the sequence and the stage, and the stage's index between them.
    static inline Event<const std::string&, int, const std::string&> onGlobalActionBegin, onGlobalActionEnd;
    // Before its first stage begins; and whenever it has stopped, also for a load.
    static inline Event<QuestActionsOrder&> OnQuestBegin, OnQuestComplete;
    // After the stage has begun, so one that waits for nothing is over by then.
    Event<QuestActions&> OnStartEvent;
    Event<QuestActionsOrder&> OnStopEvent;

    Ref<QuestData> OwnerQuest;
    // Where data names none, the object's children.
    std::vector<Ref<QuestActions>> Acts;
    bool IsComplete = false;  // its reward was claimed, or it was abandoned: nothing more is paid
    bool IsLoaded = false;

    // Of the template. Fills the links that data has left out.
    void Link(QuestData& quest);
    // Has every objective choose anew.
    void InitObjectives();
    // The same, but only up to the first that can't be done.
    bool ShouldAbandon();
    // Its objectives are copies of those that the template has chosen.
    QuestActionsOrder& Instantiate(SceneObject* parent = nullptr) const;

    // The running stage.
    QuestActions* Active() const;
    // None outside the list.
    QuestActions* GetStage(int index) const;
    bool IsStarted() const { return isStarted; }

    void Begin();
    void Stop();
    // Stops without telling the subscribers of OnStopEvent, and destroys its object.
    void Destroy();

    // None while no stage runs.
    virtual JsonObject Serialize();
    virtual void Deserialize(const JsonObject& json);

private:
    void OnStageStopped();

    int stage = 0;
    Ref<QuestActions> active;
    bool isStarted = false, isStopping = false;
};
