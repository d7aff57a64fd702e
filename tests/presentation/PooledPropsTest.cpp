/*
 * Spawns copies of one template through pools and follows them until they go back. SetUp writes
 * the Lamp with a rotation and a scale unlike the defaults, so a test can tell which of them a
 * spawner keeps. Spawner builds a PrefabSpawner at x = 5, and hiding, showing or destroying its
 * object drives the rest.
 */
#include "presentation/effects/PrefabSpawner.h"
#include "presentation/effects/SpawnableProp.h"
#include "support/GameTest.h"

namespace {

class PooledPropsTest : public GameTest {
protected:
    void SetUp() override {
        Data("templates/Lamp.json", R"({ "rotation": [0, 30, 0], "scale": 3, "parts": ["SpawnableProp"] })");
    }
    PrefabSpawner& Spawner(std::string_view members) {
        // The members follow a comma inside the braces, so there must be at least one.
        return Build<PrefabSpawner>(R"({ "position": [5, 0, 0], "prefabSpawner": { "Prefab": "Lamp", )" +
                                    std::string(members) + " } }");
    }
};

TEST_F(PooledPropsTest, APropExpiresIntoItsPoolAndTellsEachSubscriberOnce) {
    struct Listener : Object {
        void Once() { ++once; }
        // It subscribes again from within the call, which must not lead to a second call in the
        // same despawn.
        void Again() { ++again, prop->onDespawn.Add<&Listener::Again>(this); }
        Ref<SpawnableProp> prop;
        int once = 0, again = 0;
    } listener;
    StartEngine();
    Spawned<> lamp = Pool::Get("props").Spawn("Lamp");
    SpawnableProp& prop = *(listener.prop = lamp->GetComponent<SpawnableProp>());
    prop.onDespawn.Add<&Listener::Once>(&listener);
    prop.onDespawn.Add<&Listener::Again>(&listener);

    prop.StartRoutine(prop.ExpireRoutine());
    EXPECT_TRUE(lamp);
    Frames(2);
    EXPECT_FALSE(lamp);
    prop.Despawn();
    EXPECT_EQ(listener.once, 1);
    // A subscription lasts for one despawn. Only Again renewed its own, so it hears both while
    // Once stays at 1.
    EXPECT_EQ(listener.again, 2);
}

TEST_F(PooledPropsTest, ADelayedCopyIsCalledOffByHidingAndComesOnlyOnce) {
    PrefabSpawner& spawner = Spawner(R"("SpawnDelay": 0.5, "Position": [0, 2, 0], "PopAnimation": true)");
    SceneObject& object = spawner.GetObject();
    RunFor(0.2);
    object.SetActive(false);
    object.SetActive(true);
    RunFor(0.4);
    // Hiding at 0.2 s drops the first delay, which would have ended at 0.5. The new one ends at
    // 0.7, so there is no copy at 0.6 and one at 0.73.
    EXPECT_FALSE(spawner.Instance());
    RunFor(0.13);
    ASSERT_TRUE(spawner.Instance());
    EXPECT_LT(spawner.Instance()->LocalScale().y, 0.9);
    RunFor(0.5);
    EXPECT_EQ(spawner.Instance()->Position(), Vector3(5, 2, 0));
    // The pop ends at 1, not at the template's scale of 3, while the template's rotation is kept.
    EXPECT_EQ(spawner.Instance()->LocalScale(), Vector3(1));
    EXPECT_NEAR(spawner.Instance()->LocalEuler().y, 30, 0.01);

    object.SetActive(false);
    object.SetActive(true);
    RunFor(1);
    EXPECT_EQ(object.Children().size(), 1);
}

TEST_F(PooledPropsTest, PooledSpawnersShareCopiesAndNeverTakeBackAnothers) {
    PrefabSpawner& first = Spawner(R"("DespawnOnDisable": true)");
    SceneObject* copy = first.Instance();
    first.GetObject().SetActive(false);
    PrefabSpawner& second = Spawner(R"("DespawnOnDisable": true, "KeepPrefabRotation": false)");
    EXPECT_EQ(second.Instance(), copy);
    EXPECT_NEAR(copy->LocalEuler().y, 0, 0.01);

    first.GetObject().SetActive(true);
    ASSERT_TRUE(first.Instance());
    EXPECT_NE(first.Instance(), copy);
    first.GetObject().SetActive(false);
    // The copy once belonged to the first spawner, but the second has it now, so hiding the first
    // must leave it alone.
    EXPECT_TRUE(copy->IsActiveInScene());

    DestroyNow(&second.GetObject());
    // The copy goes back under the pool's object instead of being destroyed with its parent.
    EXPECT_EQ(copy->Parent(), &Pool::Find("PrefabSpawner")->GetObject());
}

}
