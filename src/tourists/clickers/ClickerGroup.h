#pragma once

#include "core/data/SoundId.h"
#include "core/language/StringLocale.h"
#include "state/items/Item.h"
#include "tourists/clickers/ExpressionCache.h"

class ClickerManager;
class QuestData;

// Collectables that pay the same, and share their limits.
class ClickerGroup : public Object {
    OBJECT(ClickerGroup, Object)
public:
    Ref<ClickerManager> Owner;  // known once that has woken
    int Usages = 0;             // spawned and not collected

    SoundId CollectSound;
    ItemList Drop;      // for each collect; lost when it doesn't fit
    int MaxCount = 10;  // at once
    int UnlockLevel = 1;
    bool NeedUnlockArea = false;   // an object on locked land can't be collected
    Ref<QuestData> QuestRequired;  // running or complete
    StringLocale NotFoundMessage;  // for who looks for its drop while none is there
    // The collects that may be outstanding, and the minutes after which one of them comes back.
    ExpressionCache CollectCount{"15 + L * 2"}, RestoreSpeed{"2"};

    // Saves and quests know it by this, from 1 on. One that has none takes a free one.
    int Index();
    std::string Name() const { return name.empty() ? Autoname() : name; }
    void SetName(std::string_view value) { name = value == Autoname() ? "" : value; }
    virtual std::string Autoname() const { return "New Group"; }
    std::string LogName() const override { return Name(); }

    // How many there may be now, and how many more may be spawned.
    int AllowedCount() const;
    int AvailableCount() const;

private:
    friend class ClickerCatalogue;

    int index = -1;
    std::string name;
};

template <class Member> class ClickerGroupOf : public ClickerGroup {
public:
    std::vector<Member> Clickers;
};
