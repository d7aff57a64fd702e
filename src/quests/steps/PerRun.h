#pragma once

#include "quests/steps/TutorialBase.h"

// What the steps of one kind keep for a run of their script. The run's end, however it comes, takes it away, and hands
// it to the function, which puts back what it stands for.
template <class T> class PerRun {
public:
    using PutBack = void (*)(TutorialBase& root, T& kept);

    explicit PerRun(PutBack putBack = nullptr) : putBack(putBack) {}

    T& operator[](TutorialBase& root) {
        root.Undo().Add(*this, [this, &root] {
            auto entry = values.extract(root.Id());
            if (entry && putBack) putBack(root, entry.mapped());
        });
        return values[root.Id()];
    }
    void Drop(const TutorialBase& root) { values.erase(root.Id()); }
    // Of all runs, by their roots' Ids.
    const std::map<uint64_t, T>& All() const { return values; }

private:
    std::map<uint64_t, T> values;
    PutBack putBack;
};
