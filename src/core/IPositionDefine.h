#pragma once

class IPositionDefine {
public:
    virtual ~IPositionDefine() = default;
    // In the world.
    virtual Vector3 Position() const = 0;
};
