#pragma once

namespace Engine {

class Object;

// Both speak of the exception being handled.
std::string FailureText();
void LogFailure(const Object* context);

// Runs one of many independent pieces: its failure is logged, and the caller goes on.
template <class Function> bool Guarded(const Object* context, Function&& function) {
    try {
        function();
        return true;
    } catch (...) {
        LogFailure(context);
        return false;
    }
}

// Runs a function however the scope is left, also when a routine is stopped in the middle.
template <class Function> class Finally {
public:
    explicit Finally(Function function) : function(std::move(function)) {}
    Finally(const Finally&) = delete;
    ~Finally() { function(); }

private:
    Function function;
};

}
