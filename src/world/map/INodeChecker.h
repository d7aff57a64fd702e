#pragma once

class IMapObject;
class Node;

// A rule of placement.
class INodeChecker {
public:
    virtual ~INodeChecker() = default;
    virtual bool IsAvailable(IMapObject& mapObject, Node& node) const = 0;
};
