/*
 * Hands out entries by position or by condition, reusing hidden ones before it makes more. Both
 * ways end in ShowAt, which fills an empty or new place through MakeAt and activates the entry.
 * Clear hides entries but leaves them in their places, so a position keeps its object between
 * fillings. A slot can be null, and the code that walks the slots tests for that.
 */
#include "ui/lists/GUIList.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"

FIELDS(GUIList, entryTemplate, entries)

static bool IsShown(const GUIItem* entry) { return entry && entry->GetObject().IsActive(); }

// Here and not on waking, which would wipe a list that was filled before it was first shown.
void GUIList::OnLoaded() {
    if (entryTemplate && entryTemplate->IsChildOf(GetObject())) entryTemplate->SetActive(false);
    for (GUIItem* entry : entries)
        if (entry) entry->GetObject().SetActive(false);
}

void GUIList::Clear(int amount, bool addLacking) {
    // A negative amount counts as 0. With five entries, Clear(3) shows the first three and hides
    // two; Clear(7, true) shows five and makes two more.
    const size_t kept = size_t(std::max(amount, 0));
    for (size_t i = 0; i < entries.size(); ++i) {
        if (i < kept) {
            if (entries[i] || addLacking) ShowAt(i);
        } else if (GUIItem* entry = entries[i]) {
            // Resets the entry, so that its next Init plays the appear sound again.
            entry->Deinit();
            entry->GetObject().SetActive(false);
        }
    }
    while (addLacking && entries.size() < kept) ShowAt(entries.size());
}

GUIItem* GUIList::TakeAt(int index, bool create) {
    if (index < 0) throw std::out_of_range(Format("{0} has no entry {1}", LogName(), index));
    if (!create && !(*this)[index]) return nullptr;
    // Past the end, the entry goes in the next free place but keeps the number asked for: index 9
    // in a list of four makes a fifth entry whose index is 9.
    GUIItem& entry = ShowAt(std::min(size_t(index), entries.size()));
    entry.index = index;
    return &entry;
}

GUIItem* GUIList::TakeFirst(const Condition& condition, bool create) {
    auto fits = [&](const GUIItem* entry) {
        // An empty slot is a match only when an entry may be made and there is no condition to
        // test it with.
        if (!entry) return create && !condition;
        return condition ? condition(*entry) : !IsShown(entry);
    };
    const auto found = std::ranges::find_if(entries, fits);
    if (found == entries.end() && !create) return nullptr;
    // With no match, found is the end, and ShowAt makes a new entry there. The condition is not
    // tested on that one.
    GUIItem& entry = ShowAt(size_t(found - entries.begin()));
    entry.index = 0;
    return &entry;
}

GUIItem& GUIList::ShowAt(size_t position) {
    // The position may be at most the size of the list, since MakeAt adds a single slot.
    if (position == entries.size() || !entries[position]) MakeAt(position);
    GUIItem& entry = *entries[position];
    entry.GetObject().SetActive(true);
    return entry;
}

void GUIList::MakeAt(size_t position) {
    const GUIItem* original = entryTemplate ? entryTemplate->GetComponent<GUIItem>() : nullptr;
    if (!original) throw std::runtime_error(Format("{0} has no template with a GUIItem on its root", LogName()));
    // The copy is made inactive, so its scale and position are set before ShowAt activates it.
    GUIItem& entry = InstantiateInactive(*original, &GetObject());
    SceneObject& object = entry.GetObject();
    object.SetLocalScale(Vector3(1));
    object.SetLocalPosition(Vector3(0));

    if (position == entries.size()) entries.emplace_back();
    // The loop below looks for the next living entry under this object and takes its sibling
    // index, which puts the new one just before it.
    entries[position] = &entry;
    // One that replaces a destroyed entry takes its place in the layout too.
    for (GUIItem* later : std::span(entries).subspan(position + 1))
        if (later && later->GetObject().Parent() == &GetObject())
            return object.SetSiblingIndex(later->GetObject().SiblingIndex());
}

void GUIList::FailForType(std::string_view wanted) const {
    throw std::runtime_error(Format("The entries of {0} are no {1}", LogName(), wanted));
}

GUIItem* GUIList::operator[](int index) const {
    return index >= 0 && index < std::ssize(entries) ? entries[size_t(index)].Get() : nullptr;
}

int GUIList::Count() const { return int(std::ranges::count_if(entries, IsShown)); }

GUIList::Iterator& GUIList::Iterator::operator++() {
    // Steps by position rather than by vector iterator, since the vector may move its entries when
    // one is added during the walk.
    ++position;
    SkipUnused();
    return *this;
}

// Stops at the first entry that qualifies, or at the size, which is the end.
void GUIList::Iterator::SkipUnused() {
    for (; position < list->entries.size(); ++position)
        if (const GUIItem* entry = list->entries[position]; entry && (IsShown(entry) || entry->IsInitialized())) return;
}
