#pragma once

// EACH(macro, a, b, …) applies a macro to each argument; four levels of four expansions reach 256 of them.
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) __VA_ARGS__
#define EACH(macro, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(macro, __VA_ARGS__)))
#define EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(EACH_AGAIN EACH_PARENS(macro, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP

// The same with one fixed first argument: macro(fixed, a) macro(fixed, b) …
#define EACH_OF(macro, fixed, ...) __VA_OPT__(EACH_EXPAND(EACH_OF_STEP(macro, fixed, __VA_ARGS__)))
#define EACH_OF_STEP(macro, fixed, first, ...)                                                                         \
    macro(fixed, first) __VA_OPT__(EACH_OF_AGAIN EACH_PARENS(macro, fixed, __VA_ARGS__))
#define EACH_OF_AGAIN() EACH_OF_STEP
