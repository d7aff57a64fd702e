#include "core/formulas/Expression.h"

#include "core/formulas/FormulaParser.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(Expression::Arg, Key, Value)

// One for each text, however many hold it: a text is parsed once, and complained about once.
class Expression::Compiled {
public:
    static Compiled& Of(const std::string& text) {
        static std::unordered_map<std::string, Compiled> known;
        return known.try_emplace(text, text).first->second;
    }

    explicit Compiled(const std::string& text) : text(text) {
        try {
            if (!text.empty()) parsed = FormulaParser::Parse(text);
        } catch (const FormulaError& error) {
            Report(error.what());
        }
    }

    double Evaluate(Args saved, std::span<const Args> lists) {
        if (!parsed) return 0;
        parsed->ResetParameters();
        Apply(saved);
        for (Args list : lists) Apply(list);
        if (auto value = parsed->TryValue()) return *value;
        Report(ParsedFormula::NotFinite);
        return 0;
    }

private:
    void Apply(Args args) {
        for (const Arg& arg : args) parsed->Set(arg.Key, arg.Value);
    }

    void Report(std::string_view reason) {
        if (!std::exchange(reported, true)) Log::Error(Format("Formula error in \"{0}\": {1}", text, reason));
    }

    std::string text;
    std::optional<ParsedFormula> parsed;
    bool reported = false;
};

void Expression::SetFormula(std::string_view text) {
    formula = text;
    compiled = nullptr;
}

double Expression::EvaluateLists(std::span<const Args> lists) const {
    if (!compiled) compiled = &Compiled::Of(formula);
    return compiled->Evaluate(SavedArguments, lists);
}

int Expression::EvaluateToInt(Args args, Args more) const { return RoundTo(Evaluate(args, more)); }

void Expression::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsText() || json.IsNumber() || json.IsNull(), json, "a formula")) return;
    SetFormula(json.As<std::string>().value_or(""));
    if (IsDefined()) OnAuthored(json);
}

void ExpressionSavedArgs::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsObject()) return Expression::ReadData(json, reader);
    for (const auto& [name, value] : json.AsObject()) {
        if (name == "Formula") Expression::ReadData(value, reader);
        else if (name == "SavedArguments") ReadInto(SavedArguments, value, reader);
        else reader.Error(value, Format("a formula has no member \"{0}\"", name));
    }
}
