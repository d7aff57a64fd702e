#pragma once

namespace Engine {
class Sprite;
}

class ILabeledIcon {
public:
    virtual ~ILabeledIcon() = default;
    virtual Sprite* Icon() const = 0;
    virtual std::string Label() const = 0;
};

// Shared, since a queued dialog shows them long after it was asked for.
using LabeledIcons = std::vector<std::shared_ptr<const ILabeledIcon>>;

// From a list of values that are labeled icons, such as item stacks.
template <class List> LabeledIcons ToLabeledIcons(const List& list) {
    LabeledIcons icons;
    for (const auto& icon : list) icons.push_back(std::make_shared<std::decay_t<decltype(icon)>>(icon));
    return icons;
}
