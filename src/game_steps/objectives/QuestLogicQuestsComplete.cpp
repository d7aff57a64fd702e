/*
 * Decides which quests count towards the number asked for, and names them for the player. OnLoaded
 * turns a generator or a category into the pair of filterType and Type; Accepts, Generator and
 * TypeName read only that pair, so they rely on OnLoaded having run. The shown text and icon fall
 * back to general ones when the filter has no name or icon.
 */
#include "game_steps/objectives/QuestLogicQuestsComplete.h"

#include "core/ExIcons.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "quests/orders/TaskDatabase.h"

FIELDS(QuestLogicQuestsComplete, filterType, Type, category, generator)
CONSTANTS(QuestLogicQuestsComplete, Name, Description)

void QuestLogicQuestsComplete::OnLoaded() {
    Base::OnLoaded();
    // A generator wins over a category when both are set. With neither, filterType and Type keep
    // the values they had.
    if (generator) {
        filterType = Kind::ById;
        Type = generator->id;
    } else if (category.IsSet()) {
        filterType = Kind::ByCategory;
        Type = category;
    }
}

bool QuestLogicQuestsComplete::Accepts(const TaskData* kind) const {
    // Type holds an id or a category, and filterType tells which of the two it is compared with. A
    // null kind is not accepted.
    return kind && (filterType == Kind::ById ? kind->id : int(kind->Category())) == Type;
}

const TaskData* QuestLogicQuestsComplete::Generator() const {
    // Null for a filter by category, which is how GetObjectivesInfo comes to show the citizen icon
    // for it.
    return filterType == Kind::ById ? TaskDatabase::Instance()[Type] : nullptr;
}

// Empty when there is none.
std::string QuestLogicQuestsComplete::TypeName() const {
    if (filterType == Kind::ById) return Generator() ? Generator()->Name() : "";
    return DatabaseCategory(Type).IsSet() ? TaskDatabase::Instance().GetCategoryName(Type) : "";
}

std::string QuestLogicQuestsComplete::Autoname() const { return Format("CompleteTasks: {0} x {1}", TypeName(), Count); }

std::optional<QuestActions::Objective> QuestLogicQuestsComplete::GetObjectivesInfo() {
    const std::string name = TypeName();
    const TaskData* kind = Generator();
    Sprite* icon = kind ? kind->icon.Get() : nullptr;
    return QuestActions::Objective(
        this, Language::Get("QuestCompleteQuests") + (name.empty() ? "" : ": " + ExLocalization::CapitalLocalize(name)),
        Language::Get("QuestCompleteQuests_hint"), icon ? icon : ExIcons::GetSprite(Icons::citizen), Progress, Count);
}
