#pragma once

#include "camera/InputRestrictions.h"

// What one caller permits. It has the restrictions recomputed whenever one of its getters changes its object.
class Permissions : public Object {
public:
    Permissions(InputRestrictions::Restrictions lifted, InputRestrictions::ObjectSource objects,
                InputRestrictions::GetterSource getters);

    InputRestrictions::Restrictions Perm() const { return lifted; }
    // Reads both sources anew, and from then on listens to the getters that it found.
    InputRestrictions::Objects Allowed();

private:
    void Subscribe();
    void Unsubscribe();
    void CallUpdate() { InputRestrictions::UpdateRestrictions(); }

    InputRestrictions::Restrictions lifted;
    InputRestrictions::ObjectSource allowedStatic;
    InputRestrictions::GetterSource allowedDynamic;
    InputRestrictions::Getters subscribeTargets;
};
