#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"

// A number that designers tune: a formula (see FormulaParser.h) with named arguments. In data it is a text or a number.
//     price.EvaluateToInt({{"L", level}, {"C", count}})
// An empty formula gives 0; one that fails gives 0 and is logged, once. Evaluating allocates nothing.
class Expression {
public:
    struct Arg {
        RECORD(Arg)
        Arg() = default;
        template <class Number> Arg(std::string key, Number value) : Key(std::move(key)), Value(double(value)) {}

        std::string Key;
        double Value = 0;
    };
    // Only for passing: a list in braces, a vector or an array.
    struct Args : std::span<const Arg> {
        Args() = default;
        Args(std::initializer_list<Arg> list) : span(list.begin(), list.size()) {}
        template <std::convertible_to<std::span<const Arg>> List> Args(const List& list) : span(list) {}
    };

    Expression() = default;
    Expression(const char* formula) : formula(formula) {}
    explicit Expression(std::string formula) : formula(std::move(formula)) {}

    const std::string& Formula() const { return formula; }
    void SetFormula(std::string_view text);
    bool IsDefined() const { return !formula.empty(); }

    // A later value for a name overrides an earlier one; a name without a value counts 0.
    double Evaluate(Args args = {}) const;
    double Evaluate(Args args, Args more) const { return EvaluateLists(std::array{args, more}); }
    double EvaluateLists(std::span<const Args> lists) const;
    int EvaluateToInt(Args args = {}, Args more = {}) const;

    void ReadData(const JsonValue& json, DataReader& reader);
    // For the check of the data: the formula, as it stands in its file.
    static inline Event<const JsonValue&> OnAuthored;

protected:
    std::vector<Arg> SavedArguments;

private:
    class Compiled;
    // With no argument set but the saved ones.
    Compiled& Prepared() const;

    std::string formula;
    mutable Compiled* compiled = nullptr;
};

// A formula with arguments of its own, which are applied before the caller's. In data like any other, or
// { "Formula": "A * L", "SavedArguments": [ { "Key": "A", "Value": 2 } ] }.
class ExpressionSavedArgs : public Expression {
public:
    using Expression::Expression;
    using Expression::SavedArguments;

    void ReadData(const JsonValue& json, DataReader& reader);
};
