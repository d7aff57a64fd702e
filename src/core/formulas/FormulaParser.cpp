#include "core/formulas/FormulaParser.h"

#include "engine/system/Strings.h"

static constexpr int deepestNesting = 200;

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
static bool BeginsName(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

ParsedFormula FormulaParser::Parse(std::string_view text) {
    FormulaParser parser(text);
    parser.formula.result = parser.List().front();
    parser.Peek();
    if (parser.position < text.size()) parser.Fail("an operator");
    return std::move(parser.formula);
}

std::vector<FormulaParser::Cell> FormulaParser::List() {
    std::vector<Cell> items{Sum()};
    while (Take(',')) items.push_back(Sum());
    return items;
}

std::vector<FormulaParser::Cell> FormulaParser::ListToBracket() {
    std::vector<Cell> items = List();
    if (!Take(')')) Fail("a closing bracket");
    return items;
}

FormulaParser::Cell FormulaParser::Sum() {
    for (Cell left = Product();;) {
        if (Take('+')) left = AddStep(Operation::Add, left, Product());
        else if (Take('-')) left = AddStep(Operation::Subtract, left, Product());
        else return left;
    }
}

FormulaParser::Cell FormulaParser::Product() {
    for (Cell left = Signed();;) {
        if (Take('*')) left = AddStep(Operation::Multiply, left, Signed());
        else if (Take('/')) left = AddStep(Operation::Divide, left, Signed());
        else return left;
    }
}

// Every way of nesting passes through here.
FormulaParser::Cell FormulaParser::Signed() {
    if (depth++ > deepestNesting) throw FormulaError("nested too deeply");
    bool negative = Take('-');
    Cell value = negative || Take('+') ? Signed() : Power();
    --depth;
    return negative ? AddStep(Operation::Negate, value, value) : value;
}

FormulaParser::Cell FormulaParser::Power() {
    Cell base = Primary();
    return Take('^') ? AddStep(Operation::Power, base, Signed()) : base;
}

FormulaParser::Cell FormulaParser::Primary() {
    if (IsDigit(Peek())) return Number();
    if (BeginsName(Peek())) return Named();
    if (!Take('(')) Fail("a number, a name or a bracket");
    return ListToBracket().front();
}

FormulaParser::Cell FormulaParser::Number() {
    double value = 0;
    const char* start = text.data() + position;
    auto [end, error] = std::from_chars(start, text.data() + text.size(), value);
    std::string_view digits(start, end);
    size_t point = digits.find('.');
    bool barePoint = point != digits.npos && (point + 1 == digits.size() || !IsDigit(digits[point + 1]));
    if (error != std::errc{} || barePoint) Fail("a number");
    position += digits.size();
    return AddCell(value);
}

FormulaParser::Cell FormulaParser::Named() {
    size_t start = position;
    while (position < text.size() && (BeginsName(text[position]) || IsDigit(text[position]))) ++position;
    std::string_view name = text.substr(start, position - start);
    if (Take('(')) return Call(name, ListToBracket());
    return name == "PI" ? AddCell(std::numbers::pi) : Parameter(name);
}

FormulaParser::Cell FormulaParser::Call(std::string_view function, const std::vector<Cell>& items) {
    using enum ParsedFormula::Operation;
    using Known = std::pair<std::string_view, Operation>;
    for (auto [name, operation] : {Known{"sin", Sin}, {"cos", Cos}, {"floor", Floor}, {"ceil", Ceil}, {"round", Round}})
        if (EqualIgnoringCase(function, name)) return AddStep(operation, items[0], items[0]);

    for (auto [name, operation] : {Known{"min", Min}, {"max", Max}})
        if (EqualIgnoringCase(function, name))
            return std::accumulate(items.begin() + 1, items.end(), items[0],
                                   [this, step = operation](Cell a, Cell b) { return AddStep(step, a, b); });

    if (EqualIgnoringCase(function, "clamp")) {
        if (items.size() < 3) throw FormulaError("clamp takes a value and two bounds");
        return AddStep(Max, AddStep(Min, items[0], items[2]), items[1]);
    }
    formula.unknownFunctions.emplace_back(function);
    return items[0];
}

FormulaParser::Cell FormulaParser::Parameter(std::string_view name) {
    for (const auto& known : formula.parameters)
        if (known.Is(name)) return known.cell;
    formula.parameters.push_back({std::string(name), AddCell(0)});
    return formula.parameters.back().cell;
}

FormulaParser::Cell FormulaParser::AddCell(double value) {
    formula.cells.push_back(value);
    return Cell(formula.cells.size() - 1);
}

FormulaParser::Cell FormulaParser::AddStep(Operation operation, Cell left, Cell right) {
    formula.steps.push_back({operation, left, right, AddCell(0)});
    return formula.steps.back().result;
}

char FormulaParser::Peek() {
    position = std::min(text.find_first_not_of(" \t\r\n", position), text.size());
    return position < text.size() ? text[position] : '\0';
}

bool FormulaParser::Take(char expected) {
    bool found = Peek() == expected;
    position += found;
    return found;
}

void FormulaParser::Fail(std::string_view what) const {
    throw FormulaError(Format("expected {0} at character {1}", what, position + 1));
}
