#pragma once

#include "engine/scene/Component.h"

// One entry of a ModeSwitcher's mode. An entry whose target is missing does nothing.
class SwitchData : public Object {
    OBJECT(SwitchData, Object)
public:
    using List = std::vector<Owned<SwitchData>>;

    virtual void Apply(const Component& switcher, bool isDefault) = 0;
    // Whether it is applied again when the same mode is set again.
    virtual bool AlwaysUpdate() const { return false; }
    // From all entries of this one's class: those that bring their targets back to how they look now.
    virtual List GetDefaults(std::span<const SwitchData* const> /*allData*/) const { return {}; }

protected:
    // One for each target, from the first entry that names it.
    template <class Kind, class Generate>
    static List GenerateDefaults(std::span<const SwitchData* const> allData, Ref<Object> Kind::*target,
                                 Generate fillFromTarget) {
        List defaults;
        std::set<uint64_t> seen;
        for (const SwitchData* data : allData) {
            Ref<Object> aimedAt = static_cast<const Kind*>(data)->*target;
            if (!seen.insert(aimedAt.Id()).second) continue;
            Owned<Kind> entry = Make<Kind>();
            entry.Get()->*target = aimedAt;
            fillFromTarget(*entry);
            defaults.emplace_back(std::move(entry));
        }
        return defaults;
    }
};
