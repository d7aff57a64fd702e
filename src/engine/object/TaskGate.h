#pragma once

#include "engine/object/Task.h"

namespace Engine {

// Lets one task or routine through at a time, in the order of asking: auto permit = co_await gate.Enter();
class TaskGate {
    using Line = std::list<std::monostate>;

public:
    // A place in the line. It is given up with this object, however its holder ends; it may outlive the gate.
    using Permit = std::shared_ptr<const void>;

    struct Entry : When {
        Permit permit;
        [[nodiscard]] Permit await_resume() { return std::move(permit); }
    };

    Entry Enter();
    bool IsFree() const { return line->empty(); }

private:
    std::shared_ptr<Line> line = std::make_shared<Line>();
};

}
