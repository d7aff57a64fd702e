/*
 * Finds a parameter's cell by searching the names, with Unused for an absent one, and throws for a
 * result that isn't finite.
 */
#include "core/formulas/ParsedFormula.h"

ParsedFormula::Cell ParsedFormula::CellOf(std::string_view name) const {
    auto found = std::ranges::find(parameters, name);
    return found == parameters.end() ? Unused : parameterCells[size_t(found - parameters.begin())];
}

double ParsedFormula::Value() const {
    if (auto value = TryValue()) return *value;
    throw FormulaError(NotFinite);
}
