/*
 * Keeps two shared registries of enabled targets, one of all and one by name, and raises its
 * events after each change, so that listeners find the lists up to date.
 */
#include "presentation/behaviours/DynamicTarget.h"

#include "engine/object/Fields.h"

FIELDS(DynamicTarget, Name)

const DynamicTarget::List* DynamicTarget::Find(std::string_view name) {
    auto found = links.find(name);
    return found == links.end() ? nullptr : &found->second;
}

void DynamicTarget::OnEnable() {
    existing.push_back(this);
    listedIn = &links[Name.Text()];
    listedIn->push_back(this);
    OnEnabled(*this);
    OnThisEnabled(*this);
}

void DynamicTarget::OnDisable() {
    std::erase(existing, this);
    std::erase(*listedIn, this);
    OnDisabled(*this);
    OnThisDisabled(*this);
}
