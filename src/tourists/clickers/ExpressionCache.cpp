/*
 * Works a formula out for each level from 1 to the highest and keeps whole numbers, so that a
 * lookup is only an index into the table. Refresh has to run again when the text or the unlock
 * level changes.
 */
#include "tourists/clickers/ExpressionCache.h"

#include "core/collections/ExList.h"
#include "core/formulas/Expression.h"
#include "core/formulas/FormulaParser.h"
#include "economy/experience/PlayerExperience.h"

static constexpr int noValue = -1;

static std::optional<ParsedFormula> ParsedOrNone(std::string_view text) {
    if (text.empty()) return {};
    try {
        return FormulaParser::Parse(text);
    } catch (const FormulaError&) {
        return {};
    }
}

int ExpressionCache::Value() const { return ValueFor(Player::Current() ? Player::Current()->Level() : 1); }
// Level 1 is at index 0. Subtracting in 64 bits keeps even the lowest int from overflowing.
int ExpressionCache::ValueFor(int level) const { return ExList::GetClamped(values, int64_t(level) - 1, noValue); }

void ExpressionCache::Refresh(int unlockLevel) {
    values.resize(size_t(std::max(PlayerExperience::Maxlevel(), 0)));
    // Rounded down, so 2.7 is kept as 2.
    for (int level = 1; int& value : values) value = FloorTo(Evaluate(level++, unlockLevel));
}

double ExpressionCache::Evaluate(int level, int unlockLevel) {
    // The text is remembered even if it doesn't parse, so a bad formula is tried once and not for
    // each level.
    if (expressionPrevExp != Expression) {
        expressionPrevExp = Expression;
        exp = ParsedOrNone(Expression);
    }
    if (!exp) return noValue;
    exp->Set("L", level);
    exp->Set("U", unlockLevel);
    return exp->TryValue().value_or(noValue);
}

// Read as any formula is, so that the check of the data meets it.
void ExpressionCache::ReadData(const JsonValue& json, DataReader& reader) {
    ::Expression read;
    read.ReadData(json, reader);
    Expression = read.Formula();
}
