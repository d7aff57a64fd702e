#pragma once

#include "core/text/StringHashed.h"
#include "engine/scene/Component.h"
#include "presentation/behaviours/IDisableInGUI.h"

// Makes its object known under a name while it is shown, so that tutorial steps can point at it.
class DynamicTarget : public Component, public IDisableInGUI {
    OBJECT(DynamicTarget, Component)
public:
    using List = std::vector<Ref<DynamicTarget>>;

    StringHashed Name{"testTarget"};

    static inline Event<DynamicTarget&> OnEnabled, OnDisabled;
    Event<DynamicTarget&> OnThisEnabled, OnThisDisabled;

    // In the order in which they were shown.
    static const List& Existing() { return existing; }
    // Always the same list, which follows the targets as they come and go; null for a name that was never shown.
    static const List* Find(std::string_view name);

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline List existing;
    static inline NameMap<List> links;

    List* listedIn = nullptr;  // the name may change meanwhile
};
