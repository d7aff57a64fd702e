#pragma once

class ISizeDefine {
public:
    virtual ~ISizeDefine() = default;
    // y is the height.
    virtual Vector3 Size() const = 0;
};
