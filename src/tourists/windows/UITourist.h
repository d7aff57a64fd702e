#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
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

protected:
    void OnOpen() override;
    void OnClose() override { heard.Stop(); }
    void OnAnimatorFinish() override;

private:
    Ref<GUIList> requestList;  // of UITouristRequests
    Ref<MobPrefabPool> mobModel;
    Ref<Text> mobName, mobMessage;
    std::vector<StringLocale> messageTags;

    Ref<EntityTourist> target;
    Listening heard{this};
};
