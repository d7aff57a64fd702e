/*
 * Turns a job's timer, which counts down, into a stage or a picture index, multiplying in 64 bits
 * before dividing.
 */
#include "entities/producers/JobStages.h"

#include "economy/production/EntityJob.h"

int JobStages::Reached(const EntityJob& job, int count) {
    if (job.Length() <= 0) return count;
    int64_t passed = int64_t(job.Length()) - (job.Timer() - 1);
    return int(std::max<int64_t>(0, std::min<int64_t>(passed * count / job.Length(), count)));
}

int JobStages::Frame(const EntityJob& job, int count) {
    // For length 60 and 3 pictures, timer 60 gives 2 ahead and picture 0; timer 20 gives 0 ahead
    // and picture 2.
    int64_t ahead = job.Length() > 0 ? int64_t(job.Timer() - 1) * count / job.Length() : 0;
    return int(std::clamp<int64_t>(count - 1 - ahead, 0, count - 1));
}
