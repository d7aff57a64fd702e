#pragma once

#include "core/language/StringLocale.h"
#include "ui/windows/EntityWindowBase.h"

namespace Engine {
class Text;
}
class EntityTourist;
class GUIList;
class MobPrefabPool;

// A strolling tourist with a greeting, and what he still wishes to see.
class UITourist : public EntityWindowBase {
    OBJECT(UITourist, EntityWindowBase)
public:
    // Not for one who walks home.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnAnimatorFinish() override;

private:
    void OnEntityDestroyed(EntityBase& entity, bool isClearing);

    Ref<GUIList> requestList;  // of UITouristRequests
    Ref<MobPrefabPool> mobModel;
    Ref<Text> mobName, mobMessage;
    std::vector<StringLocale> messageTags;

    Ref<EntityTourist> target;
};
