#include "core/formulas/ParsedFormula.h"

std::vector<std::string> ParsedFormula::Parameters() const {
    std::vector<std::string> names;
    for (const Parameter& parameter : parameters) names.push_back(parameter.name);
    return names;
}

bool ParsedFormula::Has(std::string_view name) const {
    return std::ranges::any_of(parameters, [&](const Parameter& parameter) { return parameter.Is(name); });
}

double ParsedFormula::Value() const {
    if (auto value = TryValue()) return *value;
    throw FormulaError(NotFinite);
}

inline double ParsedFormula::Apply(Operation operation, double left, double right) {
    switch (operation) {
    case Operation::Add: return left + right;
    case Operation::Subtract: return left - right;
    case Operation::Multiply: return left * right;
    case Operation::Divide: return left / right;
    case Operation::Power: return std::pow(left, right);
    case Operation::Negate: return -left;
    // What is not a number stays so on whichever side it stands.
    case Operation::Min: return left < right || std::isnan(left) ? left : right;
    case Operation::Max: return left > right || std::isnan(left) ? left : right;
    case Operation::Sin: return std::sin(left);
    case Operation::Cos: return std::cos(left);
    case Operation::Floor: return std::floor(left);
    case Operation::Ceil: return std::ceil(left);
    case Operation::Round: return std::rint(left);
    }
    return 0;
}

double ParsedFormula::Run() const {
    double* cell = cells.data();
    for (const Step& step : steps) cell[step.result] = Apply(step.operation, cell[step.left], cell[step.right]);
    return cell[result];
}
