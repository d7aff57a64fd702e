/*
 * Sets up a small map with three named buildings and turns lists of step texts into running
 * scripts, for the tests built on it. Action() and Condition() make such texts, Write() wraps each
 * in braces and builds the script, and Run() begins it. The script member points to the one built
 * last, which Chosen() reads.
 */
#include "ScriptTest.h"

#include "economy/production/ComponentJobQueueData.h"

void ScriptTest::SetUp() {
    // The kinds are written before the map starts, so that place() can create them below.
    Data("tables/entities/homes/_folder.json", "{}");
    Building("homes/hut", R"("Size": [2, 2, 2])");
    Building("kiosk", R"("Size": [2, 4, 2])");
    EntityKind("spirit", "{}");
    StartOnMap(
        R"({ "use": "services/Bubbles" }, )" +
        TestInterface::Alone(R"({ "use": "windows/Guide" }, { "use": "widgets/Window", "parts": ["WindowBase"] })",
                             R"({ "name": "knob", "frame": { "anchors": "bottom-left", "size": 80 } })"));
    TestInterface::Settle();
    WorldTouches::LookAt({});
    auto place = [](std::string_view kind, Vector3 position, std::string_view name) {
        EntityBase& entity = Create(kind, position);
        entity.ViewGameObject()->SetName(name);
        return &entity;
    };
    a = place("hut", {4, 0, 0}, "A");
    b = place("hut", {-6, 0, -3}, "B");
    c = place("kiosk", {-1, 0, 8}, "C");
}

// The name also becomes the savegame key, so two scripts with one name share it.
Tutorial& ScriptTest::Write(const std::vector<std::string>& steps, std::string_view name) {
    std::string children;
    for (const std::string& step : steps) children += "{ " + step + " },";
    script = &Build<Tutorial>(R"({ "tutorial": {}, "children": [)" + children + "] }");
    script->GetObject().SetName(name);
    script->SavegameKey = name;
    return *script;
}

Tutorial& ScriptTest::Run(const std::vector<std::string>& steps, std::string_view name) {
    Write(steps, name).Begin();
    return *script;
}

// The first pause holds the script while its targets are set, the last keeps it open for the
// checks. A single step X thus becomes number 1, counted from zero, of Pause, X, Pause.
void ScriptTest::Try(std::vector<std::string> steps, const TargetList& targets, const UITargetList& objects) {
    steps.insert(steps.begin(), Pause);
    steps.push_back(Pause);
    Run(steps);
    script->Targets() = targets;
    script->UITargets() = objects;
    GoOn();
}

// Targets follow each other without a gap, and a bar comes before each UI object: A, an empty
// target and an object named knob give "A-|knob".
std::string ScriptTest::Chosen() const {
    std::string told;
    for (const EntityBase* entity : script->Targets())
        told += !entity ? "-" : entity->ViewObject() ? entity->ViewGameObject()->Name() : entity->Name();
    for (const SceneObject* object : script->UITargets()) told += "|" + (object ? object->Name() : "-");
    return told;
}

bool ScriptTest::MayTap(const EntityBase& entity) {
    SceneObject* view = entity.ViewGameObject();
    return GameCamera::CheckClickAllowed(view, false);
}

ComponentJobQueueData& ScriptTest::Jobs(const EntityBase& entity) { return *entity.GetData<ComponentJobQueueData>(); }

static std::string Step(std::string_view kind, std::string_view members) {
    return Format(R"("tutorial{0}": { {1} })", kind, members);
}

std::string ScriptTest::Action(std::string_view kind, std::string_view members) {
    return Step(Format("Action{0}", kind), members);
}

std::string ScriptTest::Condition(std::string_view kind, std::string_view members) {
    return Step(Format("Condition{0}", kind), members);
}

// Looks the widget up at the call, so it works only once SetUp() has built the interface.
std::string ScriptTest::Knob() {
    return Action("SetUITarget", Format(R"("objectPath": ["{0}"])", WidgetAt("knob").LogName()));
}
