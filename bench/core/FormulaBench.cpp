#include "core/formulas/Expression.h"

#include <benchmark/benchmark.h>
#include <muParser.h>

namespace bench {

static const char* const formulas[] = {"50 + 25*(R*3+L^1.3)", "min(9, 2 + L * 0.25)", "(L+2)*(R+1)"};

// As the game calls it: the arguments are named anew each time.
static void FormulaOurs(benchmark::State& state) {
    Expression formula = formulas[state.range()];
    int level = 0;
    for (auto _ : state) benchmark::DoNotOptimize(formula.Evaluate({{"L", ++level & 63}, {"R", 1}}));
    state.SetLabel(formula.Formula());
}
BENCHMARK(FormulaOurs)->DenseRange(0, std::size(formulas) - 1);

// The peer has its variables bound once, by address.
static void FormulaMuParser(benchmark::State& state) {
    double l = 0, r = 1;
    mu::Parser parser;
    parser.DefineVar("L", &l);
    parser.DefineVar("R", &r);
    parser.SetExpr(formulas[state.range()]);
    int level = 0;
    for (auto _ : state) {
        l = ++level & 63;
        benchmark::DoNotOptimize(parser.Eval());
    }
    state.SetLabel(formulas[state.range()]);
}
BENCHMARK(FormulaMuParser)->DenseRange(0, std::size(formulas) - 1);

}
