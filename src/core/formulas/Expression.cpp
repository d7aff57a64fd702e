/*
 * Evaluates formulas through a shared table of parsed texts. An expression looks its text up on
 * first use and keeps the pointer until SetFormula. Each evaluation clears the shared parameters,
 * applies the saved arguments, then the caller's, and runs the steps, so the last value set for a
 * name wins.
 */
#include "core/formulas/Expression.h"

#include "core/formulas/FormulaParser.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(Expression::Arg, Key, Value)

// One for each text, however many hold it: a text is parsed once, and complained about once.
class Expression::Compiled {
public:
    [[gnu::cold, gnu::noinline]] static Compiled& Of(const std::string& text) {
        static std::unordered_map<std::string, Compiled> known;
        // The map never moves its entries as it grows, so the pointers that expressions keep stay
        // valid.
        return known.try_emplace(text, text).first->second;
    }

    explicit Compiled(const std::string& text) : text(text) {
        try {
            // A text that is empty or fails to parse leaves the default formula, whose value is 0.
            if (!text.empty()) parsed = FormulaParser::Parse(text);
        } catch (const FormulaError& error) {
            Report(error.what());
        }
    }

    void Reset() { parsed.ResetParameters(); }

    void Apply(Args args) {
        for (const Arg& arg : args) parsed.Set(arg.Key, arg.Value);
    }

    double Value() {
        if (auto value = parsed.TryValue()) return *value;
        Report(ParsedFormula::NotFinite);
        return 0;
    }

private:
    [[gnu::cold, gnu::noinline]] void Report(std::string_view reason) {
        if (!std::exchange(reported, true)) Log::Error(Format("Formula error in \"{0}\": {1}", text, reason));
    }

    std::string text;
    ParsedFormula parsed;
    bool reported = false;
};

void Expression::SetFormula(std::string_view text) {
    formula = text;
    // The kept entry belongs to the old text; the next evaluation looks up the new one.
    compiled = nullptr;
}

inline Expression::Compiled& Expression::Prepared() const {
    Compiled& ready = *(compiled ? compiled : compiled = &Compiled::Of(formula));
    // Expressions with the same text share these cells, so values left by another one must go
    // before ours are set.
    ready.Reset();
    ready.Apply(SavedArguments);
    return ready;
}

[[gnu::flatten]] double Expression::Evaluate(Args args) const {
    Compiled& ready = Prepared();
    ready.Apply(args);
    return ready.Value();
}

double Expression::EvaluateLists(std::span<const Args> lists) const {
    Compiled& ready = Prepared();
    for (Args list : lists) ready.Apply(list);
    return ready.Value();
}

int Expression::EvaluateToInt(Args args, Args more) const { return RoundTo(Evaluate(args, more)); }

void Expression::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsText() || json.IsNumber() || json.IsNull(), json, "a formula")) return;
    SetFormula(json.As<std::string>().value_or(""));
    if (IsDefined()) OnAuthored(json);
}

void ExpressionSavedArgs::ReadData(const JsonValue& json, DataReader& reader) {
    // Anything but an object is the plain form, and the base class reads or refuses it.
    if (!json.IsObject()) return Expression::ReadData(json, reader);
    for (const auto& [name, value] : json.AsObject()) {
        if (name == "Formula") Expression::ReadData(value, reader);
        else if (name == "SavedArguments") ReadInto(SavedArguments, value, reader);
        else reader.Error(value, Format("a formula has no member \"{0}\"", name));
    }
}
