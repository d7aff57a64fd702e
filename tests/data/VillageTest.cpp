/*
 * Tests the running village where several authored files have to agree: recipes, prices, orders,
 * the map and the drawing of a frame. The fixture starts the game and waits until player and
 * entities are loaded, so tests may use both at once. Recipes lists what can be made, Obtainable
 * works out from it which items are within reach at a level, and Worth prices a stack; the tests
 * of the economy combine these. Others set the player's level or unlock areas, and do so before
 * they measure.
 */
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sheet.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "entities/collectables/EntityPlant.h"
#include "entities/producers/EntityMovingProducer.h"
#include "game_economy/mine/EntityMine.h"
#include "quests/orders/TaskDatabase.h"
#include "state/entities/EntityPlacements.h"
#include "state/entities/IUnlockable.h"
#include "state/items/ItemDatabase.h"
#include "support/MapObjectTest.h"
#include "tourists/clickers/ClickerManager.h"
#include "world/areas/AreaInfoByOrder.h"
#include "world/areas/AreaManager.h"
#include "world/areas/AreaSavedata.h"
#include "world/objects/ComponentMapObjectSettings.h"

// The authored village as a whole: what no single file shows.
class Village : public MapObjectTest {
protected:
    struct Recipe {
        std::string maker;
        int level;  // from which a player has both the maker and the recipe
        // Refers to the recipe in the data of its maker instead of copying it, which lets a test
        // compare addresses.
        const ItemCraftData& terms;
    };

    Village() {
        StartGame();
        // The player is checked first, so that Me() is not used before there is one.
        RunUntil([] { return Player::Current() && Me().Loaded() && !Entities().IsLoading(); });
        Frames();
    }

    // A maker of level 3 with a recipe of level 5 gives level 5. Recipes with an item or component
    // that has no data are left out, so users of the list may follow Data() unchecked.
    static std::vector<Recipe> Recipes() {
        std::vector<Recipe> recipes;
        for (EntityData* kind : EntityDatabase::Instance())
            if (auto* queue = kind->GetData<ComponentJobQueueData>())
                for (const auto& recipe : queue->RecipeList)
                    if (recipe->Item && std::ranges::all_of(recipe->Components, &Item::Data))  // else an error tells
                        recipes.push_back({kind->Name(), std::max(kind->level, recipe->Level), *recipe});
        return recipes;
    }

    // What can be made at that level from nothing, given that a seed which has run out is free.
    static std::set<int> Obtainable(int level) {
        std::set<int> kinds;
        // The mines are the starting stock, as they need no components. Only ores with a fixed
        // reward count.
        for (EntityData* kind : EntityDatabase::Instance())
            if (kind->level <= level && kind->BehavesAs<EntityMine>())
                for (OreType* ore : dynamic_cast<const EntityMine&>(kind->SerializedBahaviour()).Settings().OreTypes)
                    if (ore->Type == RewardType::Fixed) kinds.insert(ore->DataID->id);
        // Repeats until a pass adds nothing, so the order of the recipes does not matter. SIZE_MAX
        // forces the first pass. If 2 kinds grow to 5 and then to 7, a third pass still finds 7,
        // and the loop ends.
        for (size_t known = SIZE_MAX; std::exchange(known, kinds.size()) != kinds.size();)
            for (const Recipe& recipe : Recipes()) {
                const Item& product = recipe.terms.Item;
                auto isAtHand = [&](const Item& part) {
                    // A seed is its own component, so without the second case it could never enter
                    // the set. The product needs the tag for this; any other recipe that takes its
                    // own product has to get it elsewhere.
                    return kinds.contains(part.Id()) || (part == product && part.Data()->GotTag("Seeds"));
                };
                if (recipe.level <= level && std::ranges::all_of(recipe.terms.Components, isAtHand))
                    kinds.insert(product.Id());
            }
        return kinds;
    }

    // The whole stack counts: 3 pieces at a price of 4 are worth 12.
    static double Worth(const Item& stack) { return stack.Count() * stack.Data()->BasicPrice; }
};

TEST_F(Village, EveryRecipeCanBeMadeAtTheLevelThatOpensIt) {
    ASSERT_FALSE(Recipes().empty());
    for (const Recipe& recipe : Recipes())
        for (const Item& part : recipe.terms.Components)
            EXPECT_TRUE(Obtainable(recipe.level).contains(part.Id()))
                << Format("{0} needs {1} at level {2}, when nothing gives it yet", recipe.maker, part.Data()->Name(),
                          recipe.level);
}

TEST_F(Village, EveryRecipePaysAndIsTheOneThatItsProductFinds) {
    for (const Recipe& recipe : Recipes()) {
        if (Kind(recipe.maker).BehavesAs<IUnlockable>()) continue;  // a repair pays with the building
        const Item& product = recipe.terms.Item;
        SCOPED_TRACE(recipe.maker + ": " + product.Data()->Name());
        double cost = 0;
        for (const Item& part : recipe.terms.Components) cost += Worth(part);
        // A moving producer is credited with its product once for each charge: with 3 charges, a
        // product worth 8 counts as 24 and covers a cost of 20. Equal value is not enough.
        const auto* roaming = dynamic_cast<const EntityMovingProducer*>(&Kind(recipe.maker).SerializedBahaviour());
        EXPECT_GT(Worth(product) * (roaming ? roaming->ChargesMax() : 1), cost);
        // Compares addresses, so an equal recipe elsewhere in the list does not pass for this one.
        EXPECT_EQ(Kind(recipe.maker).GetData<ComponentJobQueueData>()->GetRecipe(product.Id()), &recipe.terms)
            << "The building has an earlier recipe for it, which is the one that is found";
    }
}

TEST_F(Village, WhatFinishesABuildingCanBeMadeAtTheLevelThatSellsIt) {
    for (EntityData* kind : EntityDatabase::Instance()) {
        auto* shop = kind->GetData<ComponentShopData>();
        if (!shop) continue;
        // Each pack is held to its own level, which need not be that of the building.
        for (const EntityBuildData* pack : shop->ShopPacks())
            for (const Item& part : pack->FinalizePrice)
                EXPECT_TRUE(Obtainable(pack->level).contains(part.Id())) << kind->Name() << ": " << part.Name();
    }
}

// A row finds its kinds by their settings object, which folders without settings of their own would share.
TEST_F(Village, ASpeedUpIsPricedByTheCategoryOfItsKind) {
    // The same duration throughout, so that only the kind can make a difference.
    auto price = [](std::string_view kind) { return GamePricing::SpeedUpPrice(600, &Kind(kind)); };
    EXPECT_LT(price("field"), price("bakery"));
    EXPECT_GT(price("villa"), price("bakery"));
    // The bakery stands for the ordinary case: naming it costs the same as naming no kind.
    EXPECT_EQ(price("bakery"), GamePricing::SpeedUpPrice(600));
}

// Goods that nothing takes would fill a storage for good. Materials are spent on the storages themselves, the mine's
// tools on its ground, chips on the wheel, and a plant, which soon stops bearing, is grown for the orders.
TEST_F(Village, WhateverIsMadeIsTakenFromTheSameLevelOn) {
    std::vector<Recipe> recipes = Recipes();
    for (const Recipe& made : recipes) {
        const Item& product = made.terms.Item;
        if (product.Data()->Settings().IsCurrency || product.Data()->GotTag("Material") ||
            product.Data()->GotTag("MineTool") || product.Data()->GotTag("Chip"))
            continue;
        if (Kind(made.maker).BehavesAs<EntityPlant>() && product.Data()->GotTag("Gathered")) continue;
        // The taker must be open no later than the maker: for goods made at level 4, a recipe of
        // level 6 does not count. Nor does one that yields the same product, or a seed would be
        // its own use.
        auto takesIt = [&](const Recipe& other) {
            return other.level <= made.level && other.terms.Item != product &&
                   std::ranges::count(other.terms.Components, product) > 0;
        };
        EXPECT_TRUE(std::ranges::any_of(recipes, takesIt))
            << Format("No recipe takes {0} at level {1}, when {2} makes it", product.Data()->Name(), made.level,
                      made.maker);
    }
}

// "Where do I get this?" stands beside each of them. What is unique has a text instead.
TEST_F(Village, WhateverRunsOutIsMadeOrFoundSomewhere) {
    for (const ItemData* kind : ItemDatabase::Instance()) {
        if (kind->Settings().IsUnique || kind->Settings().IsCurrency) continue;
        // One source is enough, be it a job queue or a clicker.
        EXPECT_TRUE(ComponentJobQueue::Instance().GetProducer(kind->id) ||
                    !ClickerManager::Instance()->GetProducer(kind->id).empty())
            << kind->Name();
    }
}

TEST_F(Village, CitizensAndCustomersAskForWhatCanBeMadeAndPayMoreThanItsWorth) {
    TaskDatabase& kinds = TaskDatabase::Instance();
    TaskData& citizens = *kinds["citizens"];
    // An ASSERT leaves only this lambda, not the test. That is why the loops below ask
    // HasFailure(), or one fault could be repeated hundreds of times.
    auto check = [](const QuestInfo& order, const std::set<int>& obtainable) {
        SCOPED_TRACE(order.ToString());
        ASSERT_FALSE(order.Tasks.empty());
        double worth = 0;
        for (const Item& task : order.Tasks) {
            ASSERT_TRUE(obtainable.contains(task.Id()))
                << task.Name() << " is asked for from its Level on, when nothing gives it yet";
            worth += Worth(task);
        }
        // The order of the rewards is fixed, coins first and experience second; the line after
        // these relies on it.
        ASSERT_EQ(order.Rewards.at(0).Id(), Item::CoinID());
        ASSERT_EQ(order.Rewards.at(1).Id(), Item::ExperienceID());
        // For goods worth 100 the coins must lie between 129.5 and 160.5. The fixed 0.5 leaves
        // room for rounding when the goods are cheap.
        ASSERT_NEAR(order.Rewards[0].Count(), 1.45 * worth, 0.15 * worth + 0.5);
    };
    // Written orders are held to their own level, not to that of the player.
    for (const PremadeQuest& premade : citizens.PremadeQuests) check(premade, Obtainable(premade.Level));
    for (int level : {2, 4, 6, 12}) {
        // Generate is given no level, so the player's has to be set before it is called.
        Me().SetLevel(level);
        const std::set<int> obtainable = Obtainable(level);
        for (int i = 0; i < 1000 && !HasFailure(); ++i) check(*citizens.Generate(), obtainable);
        // Customers are tried from level 4 on; at level 2 only the citizens are.
        for (std::string_view customers : {"customer_groceries", "customer_delicacies"})
            for (int i = 0; i < 300 && level >= 4 && !HasFailure(); ++i)
                check(*kinds[customers]->Generate(), obtainable);
    }
}

// Or it would pay to do nothing else.
TEST_F(Village, WhatCanBeRepeatedAtOnceGivesNeitherGemsNorItsOwnStake) {
    Me().SetLevel(20);
    const std::pair<std::string_view, std::string_view> rounds[] = {
        {"mine_chest", "gems"}, {"market", "gems"}, {"wheel_prizes", "chip"}};
    for (const auto& [game, forbidden] : rounds)
        for (int i = 0; i < 500; ++i) {
            // One draw shows only one outcome, hence the many rounds. The order is kept in a
            // variable so that its Tasks live through the loop below.
            const SharedOrder prizes = TaskDatabase::Instance()[game]->Generate();
            // Without this, an empty order would pass the loop unnoticed.
            ASSERT_FALSE(prizes->Tasks.empty());
            for (const Item& prize : prizes->Tasks) ASSERT_NE(prize.Id(), ItemId(forbidden)) << game;
        }
}

// Who breaks the batch, by another texture, material or clip than before, and how much is drawn until the next who
// does. A long one takes several calls.
static std::vector<std::pair<std::string, int>> TrianglesFromEachBreak() {
    std::vector<std::pair<std::string, int>> breaks;
    for (const Camera* camera : Camera::All()) {
        std::vector<Renderer*> renderers = Scenes::FindAll<Renderer>();
        // What is disabled or out of view is removed first, or it would show up as a break that
        // the frame doesn't have. A renderer without bounds can't be tested against the view
        // volume and stays.
        std::erase_if(renderers, [&](Renderer* renderer) {
            const auto bounds = renderer->WorldBounds();
            const Matrix worldToClip = camera->Projection() * camera->View();
            return !renderer->IsEnabled() || !renderer->IsSeenBy(*camera) ||
                   (bounds && !bounds->Transformed(worldToClip).Intersects({{}, {2, 2, 1000}}));
        });
        DrawOrder().Sort(renderers, camera->GetObject().Forward());

        Batch batch;
        // No call has the index -1, so the first triangle of each camera makes a break. This also
        // ensures that breaks.back() exists when it is counted up.
        std::pair<ptrdiff_t, Texture*> last(-1, nullptr);
        for (Renderer* renderer : renderers) {
            // The batch gathers the geometry of all renderers, so its size before Draw marks where
            // this one's triangles begin.
            size_t triangle = batch.GetGeometry().indices.size();
            batch.SetClip({});
            renderer->Draw(batch, *camera);
            for (const auto& [vertices, indices] = batch.GetGeometry(); triangle < indices.size(); triangle += 3) {
                // Finds the first call that ends beyond the index. With calls of 6 indices each,
                // index 6 belongs to the second, as 6 < 6 fails for the first.
                const auto call = std::ranges::find_if(batch.Calls(), [&](const Batch::Call& one) {
                    return triangle < one.firstIndex + one.indexCount;
                });
                Texture* texture = call->texture ? call->texture->Get() : call->material->texture.Get();
                // The whole number in uv.y of the triangle's first vertex selects the part, so a
                // change of part counts as a break too.
                if (texture) texture = &texture->PartOf(int(vertices[indices[triangle]].uv.y));
                const std::pair now(call - batch.Calls().begin(), texture);
                // Only a change from the triangle before opens an entry: textures A, A, B, A
                // within one call give three entries, with 2, 1 and 1 triangles.
                if (std::exchange(last, now) != now) breaks.emplace_back(renderer->LogName(), 0);
                ++breaks.back().second;
            }
        }
    }
    return breaks;
}

TEST_F(Village, ASteadyFrameAllocatesNothingAndTakesFewDrawCalls) {
    Sheet::Get().Reserve(Sheet::PagesOfTown);
    OpenWindow({320, 180});
    auto drawTwoSeconds = [] {
        for (int i = 0; i < 20; ++i) FrameLoop::Run(0.1, FrameLoop::Drawing::Yes);
    };
    Frames(100, 0.1);
    // Until their memory is enough for whatever number of particles chance brings.
    for (int i = 0; i < 6; ++i) drawTwoSeconds();
    EXPECT_EQ(AllocationsIn(drawTwoSeconds), 0u);
    // The list of breaks is built only if the check fails, since the message of an EXPECT is not
    // evaluated otherwise.
    EXPECT_LE(Drawing::LastFrame().drawCalls, 12) << testing::PrintToString(TrianglesFromEachBreak());
}

TEST_F(Village, TheStartingFarmStandsWhereAPlayerCouldHavePutIt) {
    // If all the land were his.
    for (Area* area : AreaManager::Instance()->Areas()) {
        area->Mode = Area::AreaMode::Normal;
        area->SetUnlocked(true);
    }
    // An empty list would let the loop pass without testing anything.
    ASSERT_FALSE(MapObject::ObjectList().empty());
    for (MapObject* object : MapObject::ObjectList()) {
        if (object->IsDynamic()) continue;
        Vector3 place = object->GetObject().Position();
        SCOPED_TRACE(Format("{0} at {1}, {2}", object->Entity()->Name(), place.x, place.z));
        // Snapping must give back the place where the object already stands.
        EXPECT_TRUE(SamePosition(Map::SnapToNavGrid(object), place));
        EXPECT_TRUE(Map::CheckFreeSpace(object, place));
    }
}

TEST_F(Village, EveryCellLiesInOneAreaAndEveryPlotHasItsPrice) {
    Map& map = *Map::Instance();
    size_t cells = 0, plots = 0;
    for (Area* area : AreaManager::Instance()->Areas()) {
        cells += area->Nodes().size();
        // Counts the locked areas, which must be as many as the entries of OrderedInfo.
        plots += !area->Unlocked();
        // A node bears a single area index, so one that two areas list fails here. The sum of the
        // cells below then shows whether the areas cover the map.
        for (Node* node : area->Nodes()) ASSERT_EQ(ExAreas::AreaIndex(node), area->Index());
    }
    EXPECT_EQ(cells, size_t(map.Size().x * map.Size().y));
    EXPECT_EQ(plots, dynamic_cast<AreaInfoByOrder&>(*AreaManager::Controller()).OrderedInfo.size());
    EXPECT_FALSE(AreaSavedata::Current()->SelfTest());
}

// Many of them appear only at their level; until then nothing else keeps their ground free.
TEST_F(Village, WhatStandsInTheSceneFromTheStartHasItsGroundToItself) {
    std::map<Node*, std::string> taken;
    for (const EntityPlacement& placed : EntityPlacements::Gather()) {
        const auto* map = placed.kind->GetSettings<ComponentMapObjectSettings>();
        if (!map || map->IsDynamic) continue;
        const std::string name = Format("{0}, number {1}", placed.kind->Name(), placed.number);
        // Half a unit less on each axis, 1.5 for a size of 2, keeps the bounds off cells that the
        // object merely touches.
        const Vector3 withinCells = placed.kind->Size() - 0.5f;
        for (Node* node : Map::Instance()->GetNodesInArea(Bounds(placed.Position, withinCells))) {
            EXPECT_EQ(node->Tags(), Node::Tag::Normal) << name;
            // try_emplace keeps the first occupant, so on a clash other->second still tells who
            // was there before.
            auto [other, isFree] = taken.try_emplace(node, name);
            EXPECT_TRUE(isFree) << name << " stands on " << other->second;
        }
    }
    // Guards against passing because hardly anything was gathered.
    EXPECT_GT(taken.size(), 300u);
}

// The starting farm names its crop by id, which the check of the data can't follow.
TEST_F(Village, ANewPlayerFindsWheatToHarvest) {
    auto ripe = Find<EntityBase>("field").GetData<ComponentJobQueueData>()->GetDrop();
    // Ends the test unless there is exactly one drop, so the next line can't read from an empty
    // list.
    ASSERT_EQ(ripe.size(), 1u);
    EXPECT_EQ(ripe[0]->ID(), ItemId("wheat"));
}
