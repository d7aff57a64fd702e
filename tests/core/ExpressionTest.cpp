/*
 * Evaluates formula texts at two levels: the bare FormulaParser throws FormulaError at what it
 * cannot read, while Expression turns a failure into 0 and a logged error. The tables of Case send
 * a text and its arguments through Evaluate and compare the outcome with a worked value. The later
 * tests look at what lives on between evaluations: saved arguments stay, those handed to a single
 * call do not.
 */
#include "core/formulas/Expression.h"
#include "core/formulas/FormulaParser.h"
#include "engine/object/Codec.h"
#include "support/GameTest.h"

using Formulas = GameTest;

struct Case {
    const char* formula;
    std::vector<Expression::Arg> args;
    double value;
};

TEST_F(Formulas, OfTheGameGiveTheirValues) {
    const Case cases[] = {
        {"i * 10", {{"i", 1}}, 10},
        {"0.2", {{"NUM", 7}}, 0.2},
        {"(l+2)*(l+1)", {{"l", 2}, {"L", 9}}, 12},
        {"3600/max(L,1)", {{"L", 0}}, 3600},
        {"i - ( C - 1 ) * 0.5", {{"i", 3}, {"C", 4}}, 1.5},
        {"sin(pos * PI/9) * 2", {{"pos", -0.5}}, -0.3473},
        {"(cos(pos * PI/9) - 1) * 2", {{"pos", 1.5}}, -0.2679},
        {"(S + T/50) * 180", {{"S", 100}, {"T", 0}}, 18000},
        {"50 + 25*(R*3+L^1.3)", {{"L", 16}, {"R", 1}}, 1043.9587},
        {"3 + 0.5*(L^0.5)", {{"L", 16}}, 5},
        {"PF * S / (SF * P)", {{"PF", 75}, {"S", 1}, {"SF", 3}, {"P", 5}}, 5},
        {"round(p / (1 + 0.1 * l)) * 30", {{"p", 100}, {"l", 10}}, 1500},
        {"round(p / (1 + 0.1 * l)) * 30", {{"p", 5}, {"l", 10}}, 60},
        {"clamp(5-(P-11)*0.1,1,5)", {{"P", 1}}, 5},
        {"clamp(5-(P-11)*0.1,1,5)", {{"P", 31}}, 3},
        {"clamp(5-(P-11)*0.1,1,5)", {{"P", 100}}, 1},
        {"min(9, 2 + L * 0.25)", {{"L", 40}}, 9},
        {"floor(3 + L*0.1)", {{"L", 9}}, 3},
        {"floor(3 + L*0.1)", {{"L", 10}}, 4},
        {"1 + Ceil(C/3)", {{"C", 3}}, 2},
        {"1 + Ceil(C/3)", {{"C", 4}}, 3},
        {"", {}, 0},
    };
    // The expected numbers are rounded to four decimals, such as -0.3473 for 2 * sin(-PI/18),
    // hence the tolerance.
    for (const Case& c : cases) EXPECT_NEAR(Expression(c.formula).Evaluate(c.args), c.value, 1e-4) << c.formula;
}

TEST_F(Formulas, FollowTheGrammar) {
    // Powers group from the right, 2^(3^2) = 512, and bind tighter than a leading minus. Adding 1
    // to 1e17 is lost in a double, so that row gives 3 only if terms are summed in written order.
    // A comma list yields its first value, and so does a call of an unknown function: foo(2, 3) *
    // 2 is 4.
    const Case cases[] = {
        {"2^3^2", {}, 512},
        {"-2^2", {}, -4},
        {"2^-1", {}, 0.5},
        {"2 * (3 * (L - 1) + 2) - 1 - (4 - L)", {{"L", 3}}, 14},
        {"(L + 1e17) - 1e17 + (1 + 2) * L", {{"L", 1}}, 3},
        {"8 - 3 - 2 + 12 / 3 / 2", {}, 5},
        {"2 * -+-3", {}, 6},
        {"1.5e2 + 1E-1", {}, 150.1},
        {"(1, 2) + 3, 9", {}, 4},
        {"foo(2, 3) * 2", {}, 4},
        {"MAX (1, 7, 3) + min(4) + floor(1.5, 9)", {}, 12},
        {"E + e + pi + sin + _x1", {{"E", 1}, {"e", 2}, {"pi", 4}, {"sin", 8}, {"_x1", 16}}, 31},
    };
    for (const Case& c : cases) EXPECT_DOUBLE_EQ(Expression(c.formula).Evaluate(c.args), c.value) << c.formula;
}

TEST_F(Formulas, RoundHalvesToEvenAndStayInRange) {
    // Level 2 gives 2.5 and level 10 gives 4.5, which go down to the even 2 and 4, while level 6
    // gives 3.5 and goes up to 4. A value beyond int stops at INT_MAX.
    Expression count = "2 + L * 0.25";
    for (auto [level, expected] : {std::pair{2., 2}, {6, 4}, {10, 4}, {11, 5}, {1e30, INT_MAX}})
        EXPECT_EQ(count.EvaluateToInt({{"L", level}}), expected) << level;
}

TEST_F(Formulas, TheBareParserThrowsAtWhatIsNoFormula) {
    for (const char* text :
         {"", " ", "1 +", "(1", "1)", "2 L", "2e", "1.", ".5", "5 % 2", "min()", "clamp(1, 2)", "1e999"})
        EXPECT_THROW(FormulaParser::Parse(text), FormulaError) << text;
    auto nested = [](size_t depth) { return std::string(depth, '(') + "1" + std::string(depth, ')'); };
    EXPECT_EQ(FormulaParser::Parse(nested(200)).Value(), 1);
    EXPECT_THROW(FormulaParser::Parse(nested(201)), FormulaError);
    // Signs nest without parentheses, so a very long run of them has to end in the exception as
    // well.
    EXPECT_THROW(FormulaParser::Parse(std::string(100'000, '-') + "1"), FormulaError);
}

TEST_F(Formulas, AParsedOneListsAndKeepsItsParameters) {
    // PI is a constant and L occurs twice, yet the list holds just L and LL.
    ParsedFormula formula = FormulaParser::Parse("L / LL + L * PI * 0");
    EXPECT_THAT(formula.Parameters(), testing::ElementsAre("L", "LL"));
    EXPECT_FALSE(formula.Has("PI") || formula.Has("l") || formula.Has(""));
    // One parameter alone is not enough for Value; with both set, 6 / 2 + 6 * PI * 0 is 3.
    formula.Set("L", 6);
    EXPECT_THROW(formula.Value(), FormulaError);
    formula.Set("LL", 2);
    EXPECT_EQ(formula.Value(), 3);
}

TEST_F(Formulas, AFailingOneGivesZeroAndIsLoggedOnceForItsText) {
    for (const char* text : {"1 +", "75 / P", "(-8)^0.5", "max(0/0, 1)", "max(1, 0/0)"}) {
        // Two objects with the same text fail here, yet one error is expected, so the log goes by
        // text and not by object. The two max rows put the undefined 0/0 on either side, because a
        // plain comparison could drop it.
        EXPECT_EQ(Expression(text).Evaluate() + Expression(text).Evaluate(), 0);
        EXPECT_TRUE(TookOneError(Format("Formula error in \"{0}\": ", text)));
    }
    EXPECT_EQ(Expression("75 / P").Evaluate({{"P", 5}}), 15);
}

TEST_F(Formulas, LaterArgumentsWinAndNoneIsLeftOver) {
    ExpressionSavedArgs formula;
    DataReader reader;
    ReadInto(formula, JsonObject::FromJson(R"({ "Formula": "A * 100 + B * 10 + C",
        "SavedArguments": [ { "Key": "A", "Value": 1 }, { "Key": "B", "Value": 2 } ] })"),
             reader);
    // Saved A = 1 stays, B = 3 replaces the saved 2, and C = 5 from the second list beats 4: 100 +
    // 30 + 5. The next call is back at B = 2 and counts the absent C as 0.
    EXPECT_EQ(formula.Evaluate({{"B", 3}, {"C", 4}}, {{"C", 5}}), 135);
    EXPECT_EQ(formula.Evaluate(), 120);
    formula.SetFormula("A + B");
    EXPECT_EQ(formula.Evaluate(), 3);
    // An argument that the formula does not use is passed over, and evaluation must not touch the
    // heap.
    EXPECT_EQ(AllocationsIn([&] { formula.EvaluateToInt({{"A", 1}, {"unused", 2}}); }), 0u);
}
