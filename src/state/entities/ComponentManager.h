#pragma once

#include "state/entities/ComponentController.h"

// Holds the one controller of every component kind that the program has.
class ComponentManager : public Object {
public:
    static ComponentManager& Instance();

    template <class T> T& GetComponent() const { return static_cast<T&>(GetComponent(T::StaticType())); }
    ComponentController& GetComponent(const TypeInfo& type) const;
    ComponentController* FindByKey(std::string_view nameShort) const;

private:
    void CreateControllers();
    void ReadAuthored();

    std::vector<Owned<ComponentController>> controllers;
};
