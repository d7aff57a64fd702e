#pragma once

#include "core/formulas/ParsedFormula.h"

// The language of formulas:
//
//   list    = sum { "," sum }                     its value is that of the first item
//   sum     = product { ("+" | "-") product }
//   product = sign { ("*" | "/") sign }
//   sign    = ("-" | "+") sign | power
//   power   = primary [ "^" sign ]
//   primary = number | name | name "(" list ")" | "(" list ")"
//
// A name is PI or a parameter. The functions, in any case: sin, cos, min, max, floor, ceil, round (halves to even) and
// clamp(value, low, high). Any other name before a bracket is dropped.
class FormulaParser {
public:
    // Throws FormulaError.
    static ParsedFormula Parse(std::string_view text);

private:
    using Term = ParsedFormula::Term;
    using Operation = ParsedFormula::Operation;

    explicit FormulaParser(std::string_view text) : text(text) {}

    std::vector<Term> List();
    std::vector<Term> ListToBracket();
    Term Sum();
    Term Product();
    Term Signed();
    Term Power();
    Term Primary();
    Term Number();
    Term Named();
    Term Call(std::string_view function, const std::vector<Term>& items);

    Term Parameter(std::string_view name);
    static Term Constant(double value) { return {ParsedFormula::One, value}; }
    ParsedFormula::Cell AddCell();
    // The term with the constant in it, where that rounds exactly as a step would.
    static std::optional<Term> Fold(Operation operation, Term term, Term constant);
    Term AddStep(Operation operation, Term left, Term right);

    // Both skip blanks. At the end there is '\0'.
    char Peek();
    bool Take(char expected);
    [[noreturn]] void Fail(std::string_view what) const;

    std::string_view text;
    size_t position = 0;
    int depth = 0;
    ParsedFormula formula;
};
