/*
 * Turns the JSON members of an animator controller into tables in which transitions and conditions
 * point at states and parameters by index. OnLoaded reads the parameters first and then gives each
 * layer to a LayerReader of its own, because names resolve only against what already stands in the
 * tables. Mistakes in the data are reported to one DataReader that serves the whole load, and
 * reading goes on after them.
 */
#include "engine/anim/AnimatorController.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

namespace Engine {

// Names, hashes and indexes aren't listed in these, since LayerReader fills them in itself.
FIELDS(AnimatorState, clip, speed, speedBy, timeBy, next)
FIELDS(AnimatorTransition, from, to, when, at, fade)
FIELDS(AnimatorController, parameters, states, transitions, layers)

namespace {

// The first match wins, so of two entries with equal hashes the later one is never found.
template <class Named> int PlaceOf(const std::vector<Named>& list, int32_t nameHash) {
    auto found = std::ranges::find(list, nameHash, &Named::nameHash);
    return found == list.end() ? -1 : int(found - list.begin());
}

AnimatorParameter ReadParameter(const std::string& name, const JsonValue& json, DataReader& reader) {
    using enum AnimatorParameter::Type;
    AnimatorParameter parameter{name, NameHash(name), Trigger};
    if (json.AsText() == "trigger") return parameter;
    reader.Expect(json.IsNumber() || json.IsBool(), json, "a number, a truth value or \"trigger\"");
    // So 0 makes an Int, 0.5 a Float and false a Bool. The initial value is kept as a float in
    // every case, with true as 1.
    parameter.type = json.IsBool() ? Bool : json.IsWholeNumber() ? Int : Float;
    parameter.initial = json.IsBool() ? float(*json.As<bool>()) : json.As<float>().value_or(0);
    return parameter;
}

// Turns names into places. A transition that names something unknown is left out.
class LayerReader {
public:
    LayerReader(const AnimatorController& controller, DataReader& reader) : controller(controller), reader(reader) {}

    AnimatorLayer Read(const JsonObject& states, const JsonValue& transitions) {
        // States come first, because transitions and `next` are looked up among them.
        for (const auto& [name, json] : states) AddState(name, json);
        reader.Expect(transitions.IsArray() || transitions.IsNull(), transitions, "a list");
        for (const JsonValue& json : transitions.AsArray()) {
            AnimatorTransition transition;
            ReadInto(transition, json, reader);
            AddTransition(std::move(transition), json);
        }
        // A `next` becomes an ordinary transition behind the written ones, so a written one that
        // holds at the same moment goes first. The JSON of the state is passed along only to place
        // an error.
        for (const AnimatorState& state : layer.states)
            if (!state.next.empty()) AddTransition({.from = state.name, .to = state.next}, states[state.name]);
        // The layer is moved out, so a reader is good for one Read.
        return std::move(layer);
    }

private:
    void AddState(const std::string& name, const JsonValue& json) {
        AnimatorState& state = layer.states.emplace_back(AnimatorState{.name = name, .nameHash = NameHash(name)});
        // An object is read as the members of a state, so a clip written in place has to stand
        // under "clip".
        if (json.IsObject()) ReadInto(state, json, reader);
        else ReadInto(state.clip, json, reader);
        // An unknown name is reported and leaves -1, the same as no parameter at all.
        if (!state.speedBy.empty()) state.speedParameter = Parameter(state.speedBy, json);
        if (!state.timeBy.empty()) state.timeParameter = Parameter(state.timeBy, json);
    }

    void AddTransition(AnimatorTransition transition, const JsonValue& where) {
        // An empty `from` keeps fromState at -1, which means any state. An unknown name also gives
        // -1, so that transition must be dropped here, or it would start from everywhere.
        if (!transition.from.empty() && (transition.fromState = State(transition.from, where)) < 0) return;
        if ((transition.toState = State(transition.to, where)) < 0) return;
        // "hit & stage >= 0.5" gives two conditions, and an empty `when` gives none.
        for (std::string_view text : Split(transition.when, '&')) {
            if (Trim(text).empty()) continue;
            auto condition = Condition(Trim(text), where);
            // One unreadable condition drops the whole transition; without that condition it would
            // be taken too easily.
            if (!condition) return;
            transition.conditions.push_back(*condition);
            transition.hasTrigger |=
                controller.Parameters()[condition->parameter].type == AnimatorParameter::Type::Trigger;
        }
        // With nothing to wait for it would hold at once, so it waits for one full round. A
        // written "at" of 0 counts as present and stays.
        if (transition.conditions.empty() && !transition.at) transition.at = 1;
        layer.transitions.push_back(std::move(transition));
    }

    // Reads one test. A bare "on" becomes on != 0 and "!on" becomes on == 0, while "stage >= 0.5"
    // is cut at the sign into a name and an operand.
    std::optional<AnimatorCondition> Condition(std::string_view text, const JsonValue& where) {
        using enum AnimatorCondition::Test;
        // The signs of two characters must come first: in "stage <= 2" a search for "<" would also
        // succeed and leave "= 2" as the operand.
        static constexpr std::pair<std::string_view, AnimatorCondition::Test> signs[] = {
            {"==", Equal}, {"!=", NotEqual}, {"<=", LessOrEqual}, {">=", GreaterOrEqual}, {"<", Less}, {">", Greater}};
        bool negated = text.starts_with('!');
        std::string_view name = text.substr(negated);
        AnimatorCondition condition{.test = negated ? Equal : NotEqual};
        for (auto [sign, test] : signs) {
            size_t place = text.find(sign);
            if (place == text.npos) continue;
            auto operand = ParseNumber<float>(text.substr(place + sign.size()));
            if (!reader.Expect(bool(operand), where, Format("a number after {0}", sign))) return {};
            condition = {.test = test, .operand = *operand};
            name = text.substr(0, place);
            break;
        }
        condition.parameter = Parameter(Trim(name), where);
        return condition.parameter < 0 ? std::nullopt : std::optional(condition);
    }

    int State(std::string_view name, const JsonValue& where) {
        int place = layer.FindState(NameHash(name));
        if (place < 0) reader.Error(where, Format("there is no state \"{0}\"", name));
        return place;
    }

    int Parameter(std::string_view name, const JsonValue& where) {
        int place = controller.FindParameter(NameHash(name));
        if (place < 0) reader.Error(where, Format("there is no parameter \"{0}\"", name));
        return place;
    }

    const AnimatorController& controller;
    DataReader& reader;
    AnimatorLayer layer;
};

}

// Equal and NotEqual compare floats exactly, so a fraction that was computed may miss its operand
// by a rounding error.
bool AnimatorCondition::Holds(float value) const {
    switch (test) {
    case Test::Equal: return value == operand;
    case Test::NotEqual: return value != operand;
    case Test::Less: return value < operand;
    case Test::LessOrEqual: return value <= operand;
    case Test::Greater: return value > operand;
    case Test::GreaterOrEqual: return value >= operand;
    }
    return false;
}

int AnimatorLayer::FindState(int32_t nameHash) const { return PlaceOf(states, nameHash); }

Object* AnimatorController::FindAsset(std::string_view name) {
    return Assets::Load<AnimatorController>("animators", name);
}

int AnimatorController::FindParameter(int32_t nameHash) const { return PlaceOf(parsedParameters, nameHash); }

void AnimatorController::OnLoaded() {
    DataReader reader;
    // Emptied first, so that loading again doesn't double the parameters.
    parsedParameters.clear();
    for (const auto& [name, json] : parameters) parsedParameters.push_back(ReadParameter(name, json, reader));
    // The base layer takes place 0 and the others follow in the order of the data. LayerReader
    // looks parameters up through this controller, so they must be complete by now.
    parsedLayers = {LayerReader(*this, reader).Read(states, transitions)};
    for (const JsonObject& layer : layers)
        parsedLayers.push_back(LayerReader(*this, reader).Read(layer.GetObject("states"), layer["transitions"]));
    reader.Finish();
}

}
