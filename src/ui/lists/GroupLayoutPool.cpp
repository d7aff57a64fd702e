/*
 * Lends out elements and takes them back, keeping the lent ones in activeElements and the idle
 * ones in pool. InstantiateElement prefers an idle element and copies the template only when none
 * is left. DestroyElement hides an element and returns it to the pool without destroying it.
 */
#include "ui/lists/GroupLayoutPool.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "ui/lists/GUIItem.h"

FIELDS(GroupLayoutPool, elementPrefab)

// Here and not on waking, which would take back what was shown before the pool was first seen.
void GroupLayoutPool::OnLoaded() {
    if (!elementPrefab || !elementPrefab->IsChildOf(GetObject())) return;
    elementPrefab->SetActive(false);
    // A template that sits inside the pool is itself the first element to be lent out.
    pool = {elementPrefab};
}

SceneObject* GroupLayoutPool::getElement(int index, bool recreate, bool active) {
    if (SceneObject* element = ExList::Get(activeElements, index)) return element;
    return recreate ? &InstantiateElement(active) : nullptr;
}

SceneObject& GroupLayoutPool::TakeOrMake() {
    // Takes from the back, so the element returned last goes out first. Null ones are dropped on
    // the way.
    while (!pool.empty()) {
        SceneObject* pooled = pool.back();
        pool.pop_back();
        if (pooled) return *pooled;
    }
    if (!elementPrefab) throw std::runtime_error(Format("{0} has no template", LogName()));
    SceneObject& made = InstantiateInactive(*elementPrefab, &GetObject());
    made.SetPosition(elementPrefab->Position());
    return made;
}

SceneObject& GroupLayoutPool::InstantiateElement(bool active) {
    SceneObject& element = TakeOrMake();
    element.SetActive(active);
    activeElements.push_back(&element);
    // Keeps the order in the layout the same as in activeElements, also for an element that sat
    // elsewhere before.
    element.SetAsLastSibling();
    element.SetLocalScale(Vector3(1));
    element.SetLocalRotation({});
    // The number is the place at the time of adding: the third element gets 2.
    if (auto* item = element.GetComponent<GUIItem>()) item->index = int(activeElements.size()) - 1;
    return element;
}

// A tile that another finger still holds gets its picture back.
void GroupLayoutPool::DestroyElement(SceneObject& element) {
    pool.push_back(&element);
    std::erase(activeElements, &element);
    if (auto* item = element.GetComponent<GUIItem>()) item->Deinit();
    element.SetActive(false);
}

void GroupLayoutPool::Clear() {
    // Nulls go first because the loop dereferences the front. Each DestroyElement removes that
    // front, which ends the loop. Clearing A, B and C leaves C at the back of the pool, to be lent
    // next.
    std::erase(activeElements, nullptr);
    while (!activeElements.empty()) DestroyElement(*activeElements.front());
}
