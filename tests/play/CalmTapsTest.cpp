#include "app/NamedThings.h"
#include "play/PlayTest.h"
#include "state/entities/EntityBase.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

using CalmTaps = PlayTest;

TEST_F(CalmTaps, ReachWhateverTheyMeetAndOnlyALongPressPicksUp) {
    Launch(7);
    EntityBase::Create(&Kind("martha"), {-0.5f, 0, -3});
    RunFor(8);
    for (const char* name : {"field", "bakery", "barn", "clock_tower", "martha"}) {
        Play(Format("look {0}\ndown {0}\nwait 0.4\nup\nwait 1", name));
        EXPECT_FALSE(Map::IsDragging()) << name;
        const IMapObject* tapped = Map::CurrentSelected();
        EXPECT_TRUE(tapped && &tapped->GetSceneObject() == NamedThings::Entity(name)->ViewGameObject()) << name;
        Tidy();
    }
    Play("look bakery\ndown bakery\nwait 1");
    EXPECT_TRUE(Map::IsDragging());
}
