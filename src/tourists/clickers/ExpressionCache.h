#pragma once

#include "core/formulas/ParsedFormula.h"
#include "engine/object/Type.h"

// A formula of L, the player's level, and U, a group's unlock level, worked out once for every level: play only reads
// the table. In data a text or a number; null is no formula, and gives -1 as one that fails does.
class ExpressionCache {
public:
    ExpressionCache(std::string formula = "20") : Expression(std::move(formula)) {}

    std::string Expression;

    // For the local player.
    int Value() const;
    // The table's ends serve the levels beyond them.
    int ValueFor(int level) const;

    // Makes the table; until then every level has 0.
    void Refresh(int unlockLevel);
    double Evaluate(int level, int unlockLevel);

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    std::vector<int> values{0};
    std::optional<std::string> expressionPrevExp;
    std::optional<ParsedFormula> exp;  // none when that text doesn't parse
};
