#pragma once

class EntityProduction;

// A part of a building's view from which a harvesting drag takes products.
class ITableItem {
public:
    // The product or the job that it shows, or none.
    virtual EntityProduction* Drop() const = 0;
    virtual bool TryClaim() = 0;

protected:
    ~ITableItem() = default;
};
