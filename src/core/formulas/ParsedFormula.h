#pragma once

struct FormulaError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A formula as a row of steps over numbered cells, which hold its parameters, its constants and each step's result.
class ParsedFormula {
public:
    static constexpr const char* NotFinite = "the result is not a finite number";

    // In the order in which the text first names them.
    std::vector<std::string> Parameters() const;
    bool Has(std::string_view name) const;
    // A name that the formula doesn't use is ignored. A parameter is 0 until it is set.
    void Set(std::string_view name, double value) {
        for (const Parameter& parameter : parameters)
            if (parameter.Is(name)) return void(cells[parameter.cell] = value);
    }
    void ResetParameters() {
        for (const Parameter& parameter : parameters) cells[parameter.cell] = 0;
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
    ParsedFormula() = default;

    using Cell = uint32_t;
    enum class Operation { Add, Subtract, Multiply, Divide, Power, Negate, Min, Max, Sin, Cos, Floor, Ceil, Round };
    struct Step {
        Operation operation;
        Cell left, right, result;
    };
    struct Parameter {
        std::string name;
        Cell cell;

        // Most names are one letter, and need no call to compare.
        bool Is(std::string_view other) const {
            return other.size() == name.size() && other[0] == name[0] && (other.size() == 1 || other == name);
        }
    };

    static double Apply(Operation operation, double left, double right);
    double Run() const;

    std::vector<Parameter> parameters;
    std::vector<Step> steps;
    mutable std::vector<double> cells;
    Cell result = 0;
    std::vector<std::string> unknownFunctions;
};
