/*
 * Builds a quest's template from its data. ReadData turns the stages into a tree of objects, and
 * OnLoaded then names its root, gives it a QuestActionsOrder and has that link the stages to the
 * quest. Until then order is null, for which Stages and GetStage give an empty list and null.
 */
#include "quests/lines/QuestData.h"

#include "engine/object/Fields.h"
#include "engine/scene/TemplateReader.h"
#include "quests/lines/QuestActions.h"
#include "quests/lines/QuestActionsOrder.h"

FIELDS(QuestData, Title, Description, GiverPrefab, RequiredQuests, Reward, Brings, Level, UsePending, LevelBinding,
       stages)

void QuestData::StageTree::ReadData(const JsonValue& json, DataReader&) {
    holder = &TemplateReader::CreateRoot("");
    // A bare array is wrapped as the "children" of an object, so both forms are read alike.
    TemplateReader().Read(*holder, json.IsArray() ? JsonValue(JsonObject{{"children", json}}) : json);
}

void QuestData::OnLoaded() {
    // A quest without stages in its data still gets a holder, and so an order.
    if (!stages.holder) stages.holder = &TemplateReader::CreateRoot("");
    stages.holder->SetName(Name());
    order = &stages.holder->GetOrAddComponent<QuestActionsOrder>();
    order->Link(*this);
}

SceneObject* QuestData::Holder() const { return stages.holder; }
QuestActionsOrder* QuestData::Order() const { return order; }

// Quests may name each other, so one can be asked before it has been read to its end.
const std::vector<Ref<QuestActions>>& QuestData::Stages() const {
    static const std::vector<Ref<QuestActions>> none;
    return order ? order->Acts : none;
}

QuestActions* QuestData::GetStage(int index) const { return order ? order->GetStage(index) : nullptr; }
