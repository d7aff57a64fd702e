/*
 * Opens a building by itself once its player's level and both quest lists allow it. Init
 * subscribes only to the kinds of event whose condition is still missing; they lead to TryUnlock,
 * which asks IsRepaired again, stops listening and announces the opening. The answer is kept in
 * isRepaired and saved, so conditions that change later don't lock it again.
 */
#include "entities/repair/EntityUnlockable.h"

#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"
#include "entities/repair/Repairs.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "quests/lines/UnlockConditionQuests.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityUnlockable, RequiredLevel, QuestsComplete, QuestsCompleteTag, QuestsStarted, QuestsStartedeTag,
       HideIfUnavailable)

bool EntityUnlockable::IsLevelReached() const { return GetPlayer() && GetPlayer()->Level() >= RequiredLevel; }

const Ref<QuestData>* EntityUnlockable::FirstIncomplete() const {
    return UnlockConditionQuests::FirstIncomplete(QuestsComplete, GetPlayer());
}

const Ref<QuestData>* EntityUnlockable::FirstUnstarted() const {
    return UnlockConditionQuests::FirstUnstarted(QuestsStarted, GetPlayer());
}

// Asks the conditions only until they hold once. Merely asking can set the flag, but the events
// come from TryUnlock alone.
bool EntityUnlockable::IsRepaired() const {
    if (!isRepaired) isRepaired = IsLevelReached() && !FirstIncomplete() && !FirstUnstarted();
    return isRepaired;
}

void EntityUnlockable::Init() {
    Base::Init();
    map = GetData<ComponentMapObjectData>();
    if (IsRepaired()) return;
    // With level 5 of a required 7 and all quests in order, this is the only one of the three
    // unlocking events it listens to.
    if (!IsLevelReached()) heard.To<&Self::TryUnlock>(Player::OnLevelUp);
    if (FirstIncomplete()) heard.To<&Self::TryUnlock>(QuestManager::OnQuestComplete);
    if (FirstUnstarted()) heard.To<&Self::OnQuestBegin>(QuestManager::OnQuestBegin);
    if (map) heard.To<&Self::LockedMessage>(map->OnSelectFirst);
}

void EntityUnlockable::OnQuestBegin(QuestActionsOrder&, bool isNew) {
    if (isNew) TryUnlock();
}

void EntityUnlockable::TryUnlock() {
    // Away from home the listeners stay, so a later event can still open it.
    if (!Repairs::IsAtHome(*this) || !IsRepaired()) return;
    // Comes before the events, so that whatever they set off can't lead back here and open it
    // twice. It also ends the locked message.
    heard.Stop();
    // It got no view while locked; IsRepaired holds by now, so ViewObjectInstantiate no longer
    // refuses one.
    if (HideIfUnavailable) ViewObjectCreate();
    OnUnlocked();
    OnRepaired(*this);
    OnEntityRepaired(*this);
}

bool EntityUnlockable::LockedMessage(bool isSelf) {
    auto tell = [](const StringLocale& text, const QuestData* quest) {
        SoaringText::Show(text.Get(quest ? quest->Title.Text() : "?"));
    };
    if (!isSelf) return true;
    // Tested first, since a level beyond the highest one can't be asked of the player.
    if (PlayerExperience::Maxlevel() < RequiredLevel) SoaringText::ShowTag("coming_soon");
    else if (!IsLevelReached()) SoaringText::ShowLocked(Name(), RequiredLevel);
    else if (auto* incomplete = FirstIncomplete()) tell(QuestsCompleteTag, *incomplete);
    else if (auto* unstarted = FirstUnstarted()) tell(QuestsStartedeTag, *unstarted);
    else return false;
    return true;
}

SceneObject* EntityUnlockable::ViewObjectInstantiate(EntityData& kind) {
    return HideIfUnavailable && !IsRepaired() ? nullptr : Base::ViewObjectInstantiate(kind);
}

JsonObject EntityUnlockable::Serialize() {
    JsonObject json = Base::Serialize();
    if (IsRepaired()) json.Set("_rp", true);
    return json;
}

void EntityUnlockable::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    if (!json.Get("_rp", false)) return;
    isRepaired = true;
    // Its quests may be read after it, so Init took it for locked; the next one to end must not open it again.
    heard.Stop();
}
