/*
 * Takes one pool through its whole cycle: template first, then copies, then return and reuse.
 */
#include "ui/lists/GroupLayoutPool.h"
#include "support/GameTest.h"
#include "ui/lists/GUIItem.h"

using GroupLayoutPools = GameTest;

TEST_F(GroupLayoutPools, ElementsComeAtTheEndAndAreUsedAgain) {
    auto& pool = Build<GroupLayoutPool>(R"({ "parts": [{ "is": "GroupLayoutPool", "elementPrefab": "#element" }],
        "children": [{ "name": "element", "parts": ["GUIItem"] }, { "name": "other" }] })");
    // The template is an ordinary child that starts out hidden and unused, so it is the first
    // object handed out.
    SceneObject* own = pool.GetObject().FindChild("element");
    EXPECT_FALSE(own->IsActive());
    EXPECT_EQ(pool.getElement(0), nullptr);

    EXPECT_EQ(pool.getElement(0, true), own);
    // Only one element is in use, so asking for position 3 adds a single one, at index 1.
    SceneObject* second = pool.getElement(3, true);
    EXPECT_EQ(second, pool.getElement(1));
    EXPECT_EQ(second->GetComponent<GUIItem>()->index, 1);
    EXPECT_EQ(second, pool.GetObject().Children().back());
    EXPECT_FALSE(pool.getElement(2, true, false)->IsActive());

    pool.DestroyElement(*own);
    EXPECT_EQ(pool.getElement(0), second);
    EXPECT_EQ(&pool.InstantiateElement(true), own);
    EXPECT_EQ(own->GetComponent<GUIItem>()->index, 2);
    pool.Clear();
    EXPECT_TRUE(pool.ActiveElements().empty());
    EXPECT_FALSE(own->IsActive() || second->IsActive());
    for (int i = 0; i < 3; ++i) pool.getElement(i, true);
    // The second round of three made nothing new: element, its two copies and other.
    EXPECT_EQ(pool.GetObject().Children().size(), 4u);
}
