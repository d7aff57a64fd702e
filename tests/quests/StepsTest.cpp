/*
 * Builds runnable scripts from short outlines and records what their steps do. Steps turns an
 * outline into JSON, Runner builds it under a fresh runner and starts a player if there is none,
 * and Begin is left to the test. Probes add to the shared list that Heard empties.
 */
#include "StepsTest.h"

#include "engine/object/Fields.h"
#include "engine/scene/TreePath.h"

FIELDS(Probe, instant)
FIELDS(OpenBranch)

void Probe::Begin() {
    StepsTest::heard.push_back("+" + GetName());
    // The hook comes before the instant completion, so it sees the step still open.
    if (onBegin) onBegin();
    if (instant) Complete();
}

void Probe::End() {
    StepsTest::heard.push_back("-" + GetName());
    if (onEnd) onEnd();
}

std::string StepsTest::Steps(std::string_view outline) {
    std::string json, name;
    for (size_t i = 0; i < outline.size(); ++i) {
        char sign = outline[i], next = i + 1 < outline.size() ? outline[i + 1] : ' ';
        // A letter before a bracket is held back as the name of that branch, so "L(b)" gives a
        // branch L around probe b. Other signs, such as spaces, are passed over.
        if (std::isalpha(sign) && (next == '(' || next == '[')) name = sign;
        else if (std::isalpha(sign))
            json += R"({ "name": ")" + std::string(1, sign) + R"(", "probe": { "customName": ")" + sign +
                    R"(", "instant": )" + (next == '!' ? "true" : "false") + " } },";
        else if (sign == '(' || sign == '[')
            json += R"({ "name": ")" + std::exchange(name, "") + R"(", "parts": [")" +
                    (sign == '(' ? "OpenBranch" : "TutorialParallel") + R"("], "children": [)";
        else if (sign == ')' || sign == ']') json += "] },";
    }
    return json;
}

TutorialBase& StepsTest::Runner(std::string_view outline, std::string_view more) {
    if (!Player::Current()) StartPlayer();
    runner = &Build<TutorialBase>(R"({ "parts": ["TutorialBase"], "children": [)" + Steps(outline) + std::string(more) +
                                  "] }");
    return *runner;
}

SceneObject& StepsTest::TreeChild(std::string_view name) { return *TreePath::Walk(&runner->GetObject(), name); }

std::string StepsTest::Heard() {
    std::string all;
    for (const std::string& entry : std::exchange(heard, {})) all += (all.empty() ? "" : " ") + entry;
    return all;
}
