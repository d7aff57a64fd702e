#pragma once

struct FormulaError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A formula as a row of steps over numbered cells, which hold its parameters and each step's result.
// One that no parser has made gives 0.
class ParsedFormula {
public:
    static constexpr const char* NotFinite = "the result is not a finite number";

    // In the order in which the text first names them.
    const std::vector<std::string>& Parameters() const { return parameters; }
    bool Has(std::string_view name) const { return CellOf(name) != Unused; }
    // A name that the formula doesn't use is ignored. A parameter is 0 until it is set.
    void Set(std::string_view name, double value) {
        if (name.size() == 1) [[likely]]
            cells[cellOfLetter[uint8_t(name[0])]] = value;
        else cells[CellOf(name)] = value;
    }
    void ResetParameters() {
        for (Cell cell : parameterCells) cells[cell] = 0;
    }

    // For a result that is not a finite number the first throws FormulaError, and the second gives nothing.
    double Value() const;
    std::optional<double> TryValue() const {
        double value = Run();
        return std::isfinite(value) ? std::optional(value) : std::nullopt;
    }

    // The names before a bracket that were dropped.
    const std::vector<std::string>& UnknownFunctions() const { return unknownFunctions; }

private:
    friend class FormulaParser;

    using Cell = uint32_t;
    enum class Operation { Add, Subtract, Multiply, Divide, Power, Negate, Min, Max, Sin, Cos, Floor, Ceil, Round };
    // The first cell takes the values of unknown names; the second holds 1, so that its multiples are the constants.
    static constexpr Cell Unused = 0, One = 1;

    // A constant factor and a constant summand take no step. Adding -0 changes nothing, not even the sign of a zero.
    struct Term {
        Cell cell;
        double factor = 1, summand = -0.0;

        double In(const double* cells) const { return cells[cell] * factor + summand; }
    };
    struct Step {
        Operation operation;
        Cell result;
        Term left, right;
    };

    static double Apply(Operation operation, double left, double right);
    Cell CellOf(std::string_view name) const;
    double Run() const {
        double* cell = cells.data();
        for (const Step& step : steps)
            cell[step.result] = Apply(step.operation, step.left.In(cell), step.right.In(cell));
        return result.In(cell);
    }

    std::vector<std::string> parameters;
    std::vector<Cell> parameterCells;
    std::array<Cell, 256> cellOfLetter{};  // most names are one letter, and need no search
    std::vector<Step> steps;
    mutable std::vector<double> cells{0, 1};
    Term result{One, 0};
    std::vector<std::string> unknownFunctions;
};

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
