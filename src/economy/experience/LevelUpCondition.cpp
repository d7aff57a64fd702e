/*
 * Runs a condition between Init and Deinit and reports each progress value that is set.
 */
#include "economy/experience/LevelUpCondition.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"

FIELDS(LevelUpCondition, required)

void LevelUpCondition::Init(Expression::Args levelArguments) {
    Deinit();
    isInitialized = true;
    arguments.assign(levelArguments.begin(), levelArguments.end());
    Begin();
}

void LevelUpCondition::Deinit() {
    // The flag drops before End runs, so a second Deinit, even from within End, does nothing.
    if (std::exchange(isInitialized, false)) End();
}

void LevelUpCondition::SetProgress(double value) {
    progress = value;
    OnUpdate(*this);
}

std::string LevelUpCondition::GetHint(std::span<const std::string> values) const {
    return Language::GetWith(Format("{0}_info", DynamicType().name), values);
}
