#pragma once

#include "engine/object/Routine.h"

class AdBase;

// Starts the loads of all sources, one at a time, so that they never ask for ads at the same moment.
class AdLoadingQueue {
public:
    // Nothing for one that waits already.
    static void Enqueue(AdBase* source);

private:
    static Routine LoadOneByOne();

    static inline std::vector<Ref<AdBase>> LoadingQueue;
    static inline RoutineHandle ActiveRoutine;
};
