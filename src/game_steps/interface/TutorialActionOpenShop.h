#pragma once

#include "core/data/DatabaseCategory.h"
#include "quests/steps/TutorialStage.h"

class EntityData;

// Opens the shop, at the row of a kind or of the first one in a category. Data names either in place of the two
// numbers:
//     { "kind": "field" }        { "category": "factories" }
class TutorialActionOpenShop : public TutorialAction {
    OBJECT(TutorialActionOpenShop, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/OpenShop";

    enum class Type { Normal, Entity, Category };

    Type targetType = Type::Normal;
    int targetIndex = 0;

    void OnLoaded() override;

protected:
    void Begin() override;

private:
    Ref<EntityData> kind;
    DatabaseCategory category;
};
ENUM(TutorialActionOpenShop::Type, Normal, Entity, Category)
