/*
 * Turns a formula's text into steps over numbered cells, in one pass and without a tree. Each
 * grammar method calls the one that binds tighter and returns a Term: a cell with a constant
 * factor and summand. A step is added only after its operands are parsed, so running the steps in
 * order finds their inputs ready. The methods share the position, the depth and the growing
 * formula, and a failure leaves them all by an exception.
 */
#include "core/formulas/FormulaParser.h"

#include "engine/system/Strings.h"

static constexpr int deepestNesting = 200;

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
static bool BeginsName(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

ParsedFormula FormulaParser::Parse(std::string_view text) {
    FormulaParser parser(text);
    // Later items are parsed and keep their steps, but only the first one becomes the result: "1,
    // 2" gives 1.
    parser.formula.result = parser.List().front();
    // Moves past trailing blanks, so that only real leftover text is an error.
    parser.Peek();
    if (parser.position < text.size()) parser.Fail("an operator");
    return std::move(parser.formula);
}

std::vector<FormulaParser::Term> FormulaParser::List() {
    std::vector<Term> items{Sum()};
    while (Take(',')) items.push_back(Sum());
    return items;
}

std::vector<FormulaParser::Term> FormulaParser::ListToBracket() {
    std::vector<Term> items = List();
    if (!Take(')')) Fail("a closing bracket");
    return items;
}

FormulaParser::Term FormulaParser::Sum() {
    // The loop groups from the left: 8 - 3 - 2 is (8 - 3) - 2 = 3.
    for (Term left = Product();;) {
        if (Take('+')) left = AddStep(Operation::Add, left, Product());
        else if (Take('-')) left = AddStep(Operation::Subtract, left, Product());
        else return left;
    }
}

FormulaParser::Term FormulaParser::Product() {
    for (Term left = Signed();;) {
        if (Take('*')) left = AddStep(Operation::Multiply, left, Signed());
        else if (Take('/')) left = AddStep(Operation::Divide, left, Signed());
        else return left;
    }
}

// Every way of nesting passes through here.
FormulaParser::Term FormulaParser::Signed() {
    // Counts the calls of this method still open, which bounds the recursion: with 201 open, the
    // next one throws.
    if (depth++ > deepestNesting) throw FormulaError("nested too deeply");
    bool negative = Take('-');
    // A sign takes the whole power after it, so -2 ^ 2 is -(2 ^ 2) = -4.
    Term value = negative || Take('+') ? Signed() : Power();
    --depth;
    return negative ? AddStep(Operation::Negate, value, value) : value;
}

FormulaParser::Term FormulaParser::Power() {
    Term base = Primary();
    // The exponent may have a sign, and powers group from the right: 2 ^ 3 ^ 2 is 2 ^ 9 = 512.
    return Take('^') ? AddStep(Operation::Power, base, Signed()) : base;
}

FormulaParser::Term FormulaParser::Primary() {
    if (IsDigit(Peek())) return Number();
    if (BeginsName(Peek())) return Named();
    if (!Take('(')) Fail("a number, a name or a bracket");
    return ListToBracket().front();
}

FormulaParser::Term FormulaParser::Number() {
    double value = 0;
    const char* start = text.data() + position;
    auto [end, error] = std::from_chars(start, text.data() + text.size(), value);
    std::string_view digits(start, end);
    size_t point = digits.find('.');
    // from_chars accepts "2." and "2.e3"; here a point needs a digit behind it. The position has
    // not moved yet, so the error names the number's first character.
    bool barePoint = point != digits.npos && (point + 1 == digits.size() || !IsDigit(digits[point + 1]));
    if (error != std::errc{} || barePoint) Fail("a number");
    position += digits.size();
    return Constant(value);
}

FormulaParser::Term FormulaParser::Named() {
    size_t start = position;
    while (position < text.size() && (BeginsName(text[position]) || IsDigit(text[position]))) ++position;
    std::string_view name = text.substr(start, position - start);
    // The bracket decides first, and blanks before it don't matter. Unlike function names, PI
    // counts only in capitals; "pi" is a parameter.
    if (Take('(')) return Call(name, ListToBracket());
    return name == "PI" ? Constant(std::numbers::pi) : Parameter(name);
}

FormulaParser::Term FormulaParser::Call(std::string_view function, const std::vector<Term>& items) {
    using enum ParsedFormula::Operation;
    using Known = std::pair<std::string_view, Operation>;
    // These read only the left operand, so the first item fills both sides of the step and further
    // items have no effect.
    for (auto [name, operation] : {Known{"sin", Sin}, {"cos", Cos}, {"floor", Floor}, {"ceil", Ceil}, {"round", Round}})
        if (EqualIgnoringCase(function, name)) return AddStep(operation, items[0], items[0]);

    for (auto [name, operation] : {Known{"min", Min}, {"max", Max}})
        if (EqualIgnoringCase(function, name))
            return std::accumulate(items.begin() + 1, items.end(), items[0],
                                   [this, step = operation](Term a, Term b) { return AddStep(step, a, b); });

    // The upper bound is applied first, so the lower one wins when they cross: clamp(5, 8, 3)
    // takes min(5, 3) = 3, then max(3, 8) = 8.
    if (EqualIgnoringCase(function, "clamp")) {
        if (items.size() < 3) throw FormulaError("clamp takes a value and two bounds");
        return AddStep(Max, AddStep(Min, items[0], items[2]), items[1]);
    }
    // The name is kept for UnknownFunctions and the first item stands for the call, so an unknown
    // f(3) gives 3.
    formula.unknownFunctions.emplace_back(function);
    return items[0];
}

FormulaParser::Term FormulaParser::Parameter(std::string_view name) {
    // A name used again shares its cell, so setting it once reaches every place that uses it.
    if (formula.Has(name)) return {formula.CellOf(name)};
    ParsedFormula::Cell cell = AddCell();
    formula.parameters.emplace_back(name);
    formula.parameterCells.push_back(cell);
    // Set reads this table for names of one letter. Letters left out stay at 0, the Unused cell,
    // where their values do no harm to the formula.
    if (name.size() == 1) formula.cellOfLetter[uint8_t(name[0])] = cell;
    return {cell};
}

ParsedFormula::Cell FormulaParser::AddCell() {
    formula.cells.push_back(0);
    return ParsedFormula::Cell(formula.cells.size() - 1);
}

std::optional<FormulaParser::Term> FormulaParser::Fold(Operation operation, Term term, Term constant) {
    // Only a term whose summand is still -0 can take a constant. L * 2 + 3 becomes cell L with
    // factor 2 and summand 3, without a step; a further * 4 needs one.
    if (constant.cell != ParsedFormula::One || term.summand != 0 || !std::signbit(term.summand)) return {};
    double value = constant.factor + constant.summand;
    if (operation == Operation::Add) return Term{term.cell, term.factor, value};
    if (operation == Operation::Subtract) return Term{term.cell, term.factor, -value};
    if (operation == Operation::Multiply && term.factor == 1) return Term{term.cell, value};
    return {};
}

FormulaParser::Term FormulaParser::AddStep(Operation operation, Term left, Term right) {
    if (auto folded = Fold(operation, left, right)) return *folded;
    // Sums and products may swap sides, so 3 + L folds like L + 3, but 3 - L must stay a step.
    if (auto folded = Fold(operation, right, left); folded && operation != Operation::Subtract) return *folded;
    formula.steps.push_back({operation, AddCell(), left, right});
    return {formula.steps.back().result};
}

char FormulaParser::Peek() {
    // At the end the search finds nothing and returns npos, which min brings back to the text's
    // length.
    position = std::min(text.find_first_not_of(" \t\r\n", position), text.size());
    return position < text.size() ? text[position] : '\0';
}

bool FormulaParser::Take(char expected) {
    bool found = Peek() == expected;
    position += found;
    return found;
}

void FormulaParser::Fail(std::string_view what) const {
    // Positions count from 0 inside and from 1 in the message.
    throw FormulaError(Format("expected {0} at character {1}", what, position + 1));
}
