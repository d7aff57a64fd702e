/*
 * Gives each caller a node in a shared list: its When holds once the node is first, and dropping
 * the last Permit erases it.
 */
#include "engine/object/TaskGate.h"

namespace Engine {

TaskGate::Entry TaskGate::Enter() {
    auto place = line->emplace(line->end());
    return {When([line = line, place] { return line->begin() == place; }),
            Permit(&*place, [line = line, place](const void*) { line->erase(place); })};
}

}
