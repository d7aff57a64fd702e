#pragma once

#include "core/formulas/Expression.h"
#include "engine/object/Callback.h"

namespace Engine {
class Sprite;
}

// The base of what a level may ask for besides experience. It measures while that level is the player's.
class LevelUpCondition : public Object {
    OBJECT(LevelUpCondition, Object)
public:
    struct Hint {
        Ref<Sprite> Icon;
        std::string Description;
        Callback<> ShowMeAction;
    };

    // Whenever the progress is set.
    Event<LevelUpCondition&> OnUpdate;

    // With the formula arguments of the level. One that is running ends first.
    void Init(Expression::Args levelArguments);
    void Deinit();

    double Required() const { return required.Evaluate(GetArguments()); }
    double Progress() const { return progress; }
    void SetProgress(double value);
    bool IsReady() const { return progress >= Required(); }

    virtual std::string ToString() const { return std::string(DynamicType().name); }
    virtual Expression::Args GetArguments() const { return arguments; }
    // The text of the key "CLASS_info".
    virtual std::string GetHint(std::span<const std::string> values) const;
    virtual std::vector<Hint> GetHelp() const = 0;

protected:
    virtual void Begin() = 0;
    virtual void End() = 0;

private:
    Expression required = "1";

    std::vector<Expression::Arg> arguments;
    double progress = 0;
    bool isInitialized = false;
};
