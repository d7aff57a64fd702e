#pragma once

class EntityJob;

// How far a job has come, for its pictures. One whose length is not above 0 is at its end.
namespace JobStages {

// From 0 up to the count, which it reaches in its last second.
int Reached(const EntityJob& job, int count);
// Which of so many pictures, each shown for the same time. There is at least one.
int Frame(const EntityJob& job, int count);

}
