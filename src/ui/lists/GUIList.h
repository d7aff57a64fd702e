#pragma once

#include "ui/lists/GUIItem.h"

// Makes entries from one template, and hides them instead of destroying them. A row, column or grid on its object
// places them.
//
//     rewards->Clear();
//     for (int i = 0; i < count; ++i) rewards->GetItem<IconPrefab>(i)->ShowPlain(&items[i]);
class GUIList : public Component {
    OBJECT(GUIList, Component)
public:
    using Condition = std::function<bool(const GUIItem&)>;

    // Walks the entries that are shown or still initialised, those made meanwhile too.
    class Iterator {
    public:
        explicit Iterator(const GUIList& list) : list(&list) { SkipUnused(); }
        GUIItem& operator*() const { return *list->entries[position]; }
        Iterator& operator++();
        bool operator==(std::default_sentinel_t) const { return position >= list->entries.size(); }

    private:
        void SkipUnused();

        const GUIList* list;
        size_t position = 0;
    };

    // Shows the first `amount` entries as they are, and hides the rest.
    void Clear(int amount = 0, bool addLacking = false);

    // The entry at that position, shown. Past the end it is one new entry, however far past, or null.
    // Throws for a negative index, and for an entry that is no T.
    template <class T = GUIItem> T* GetItem(int index, bool createIfNotExists = true) {
        return As<T>(TakeAt(index, createIfNotExists));
    }
    // The first entry that meets the condition, shown; without a condition the first hidden one.
    template <class T = GUIItem> T* GetItem(const Condition& customCondition = nullptr, bool createIfNotExists = true) {
        return As<T>(TakeFirst(customCondition, createIfNotExists));
    }
    GUIItem* getElement(int index) { return TakeAt(index, true); }

    // Shown or not, and left so. Null outside the list.
    GUIItem* operator[](int index) const;
    const std::vector<Ref<GUIItem>>& Entries() const { return entries; }
    // Of the shown entries, also while the list itself is hidden.
    int Count() const;
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

    void OnLoaded() override;

private:
    template <class T> T* As(GUIItem* entry) const {
        T* typed = dynamic_cast<T*>(entry);
        if (entry && !typed) FailForType(TypeName<T>());
        return typed;
    }
    [[noreturn]] void FailForType(std::string_view wanted) const;

    GUIItem* TakeAt(int index, bool create);
    GUIItem* TakeFirst(const Condition& condition, bool create);
    // Makes the entry when it is the next new one, or was destroyed.
    GUIItem& ShowAt(size_t position);
    void MakeAt(size_t position);

    Ref<SceneObject> entryTemplate;  // a template's name, or a child of the list
    std::vector<Ref<GUIItem>> entries;
};
