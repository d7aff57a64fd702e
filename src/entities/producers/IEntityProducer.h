#pragma once

#include "economy/production/EntityDrop.h"

// An entity that makes items, as windows, bubbles and visitors see it. Working and ready can hold together.
class IEntityProducer {
public:
    // A product waits.
    virtual bool IsReady() const = 0;
    // It would take a job.
    virtual bool IsIdle() const = 0;
    virtual bool IsWorking() const = 0;
    // Products wait, and together with the jobs they take up every place.
    virtual bool DropIsFull() const = 0;
    virtual EntityDrops GetDrop() const = 0;
    // That product with all others of its kind; without one, all products.
    virtual bool TryCollect(EntityDrop* drop) = 0;

protected:
    ~IEntityProducer() = default;
};
