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
    using Cell = ParsedFormula::Cell;
    using Operation = ParsedFormula::Operation;

    explicit FormulaParser(std::string_view text) : text(text) {}

    std::vector<Cell> List();
    std::vector<Cell> ListToBracket();
    Cell Sum();
    Cell Product();
    Cell Signed();
    Cell Power();
    Cell Primary();
    Cell Number();
    Cell Named();
    Cell Call(std::string_view function, const std::vector<Cell>& items);

    Cell Parameter(std::string_view name);
    Cell AddCell(double value);
    Cell AddStep(Operation operation, Cell left, Cell right);

    // Both skip blanks. At the end there is '\0'.
    char Peek();
    bool Take(char expected);
    [[noreturn]] void Fail(std::string_view what) const;

    std::string_view text;
    size_t position = 0;
    int depth = 0;
    ParsedFormula formula;
};
