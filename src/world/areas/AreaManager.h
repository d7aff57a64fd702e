#pragma once

#include "world/areas/Area.h"
#include "world/areas/AreaInfoController.h"
#include "world/areas/FreeNodes.h"

class IMapObject;
class Player;

// The scene's areas: which one a cell belongs to, where its ground is free, and what a tap on locked land selects.
// The static functions may be asked without a manager, and before the map has its grid: then there is no area.
class AreaManager : public AreaInfoController {
    OBJECT(AreaManager, AreaInfoController)
public:
    using AreaList = std::vector<Ref<Area>>;

    // The newest; null when there is none.
    static AreaManager* Instance() { return instance; }

    static inline Event<Node&, int /*previous*/, int /*index*/> OnAreaIndexChanged;
    // A locked area was tapped.
    static inline Event<Area&> OnAreaSelected;

    // The areas of a loaded profile have told their states. A new subscriber moves the raise behind all that listen
    // to Player::OnAfterLoaded by then.
    struct AppliedEvent {
        template <auto Function, class... Owner> void Add(Owner*... owner) {
            onAreasApplied.template Add<Function>(owner...);
            FollowLoads();
        }
        template <auto Function, class... Owner> void AddOnce(Owner*... owner) {
            onAreasApplied.template AddOnce<Function>(owner...);
            FollowLoads();
        }
        template <auto Function, class... Owner> void Remove(Owner*... owner) {
            onAreasApplied.template Remove<Function>(owner...);
            LeaveLoadsIfUnheard();
        }
    };
    static inline AppliedEvent OnAreasApplied;
    static void CallAreasApplied(Player&, bool /*isFirstLoad*/) { onAreasApplied(); }

    // The lists

    const AreaList& AllAreas() const { return allAreas; }
    int AreaCount() const { return int(allAreas.size()); }
    // Those that are loaded, saved and ever open.
    const AreaList& Areas() const { return areas; }
    const AreaList& Blockers() const { return blockers; }
    // The open Normal ones.
    AreaList AreasUnlocked;
    // Of the Normal ones.
    int UnlockedByDefaultCount() const { return unlockedByDefaultCount; }
    // Paid for, and not yet opened.
    static std::vector<Area*> AreasInProgress();

    // By index

    int MaxID() const { return maxID; }
    static int GetFreeID() { return instance ? ++instance->maxID : -1; }
    Area* operator[](int id) const;
    static Area* GetArea(int id) { return instance ? (*instance)[id] : nullptr; }
    // It exists, is open and Normal.
    static bool GetAvailable(int index);
    // Also true when there is no such area.
    static bool GetUnlocked(int index);

    // By place

    // -1 outside every area.
    static int AreaGet(const Node* node);
    static int AreaGet(Vector3 position);
    static Area* FindArea(Vector3 position) { return GetArea(AreaGet(position)); }
    static void AreaSet(std::span<Node* const> nodes, int id);
    static void AreaSet(const Bounds& bounds, int id);

    // The centre of a random cell that nothing covers or hides: of an open area, or of that one. When all are taken,
    // any point of it; zero without an area.
    static Vector3 GetVisiblePoint();
    static Vector3 GetVisiblePoint(Area* area);
    bool IsVisibilityAllowed(int index) const;

    // Selecting and buying

    static void SelectArea(Area& area) { OnAreaSelected(area); }
    // None hides it.
    static void ShowHighlight(Area* area);

    // The CustomController, else the manager itself, which has no prices.
    static AreaInfoController* Controller();
    static void SetController(AreaInfoController* value) { controller = value; }
    std::optional<std::string> GetAreaUnlockable(const Area& area) const override { return MissingCondition(area); }
    Items GetAreaPrice(const Area&, const Items& customPrice) const override { return customPrice; }
    Items GetAreaReward(const Area&, const Items& customReward) const override { return customReward; }
    int GetAreaUnlockTime(const Area&, int customTime) const override { return customTime; }

private:
    void OnWake() override;
    void InitMap(Vector3 center, int width, int depth);
    void OrderAreas();
    void FindNeighbours();
    void FindOwnedEntities();
    void InitAreaParts();

    void OnEmptyClick(SceneObject* target, bool clicksEnabled);
    void VetoDrag(IMapObject& object, bool& isAllowed);
    void OnNodeAdd(Node& node, IMapObject&);
    void OnNodeRemove(Node& node, IMapObject&);
    void OnNodeMoved(Node& node, int previous, int index);
    void SetIndexOf(Node& node, int id);
    static void FollowLoads();
    static void LeaveLoadsIfUnheard();

    static inline Ref<AreaManager> instance;
    static inline Ref<AreaInfoController> controller;
    static inline Event<> onAreasApplied;

    Ref<AreaInfoController> CustomController;
    bool disableDragFromLockedAreas = false;
    AreaList allAreas, areas, blockers;
    // When data leaves these two out, they follow from the areas' indexes.
    int maxID = -1;
    AreaList areasOrdered;

    int unlockedByDefaultCount = 0;
    std::vector<int> areaIndexes;  // by the node's index
    FreeNodes visibleNodes;
};

namespace ExAreas {
inline int AreaIndex(const Node* node) { return AreaManager::AreaGet(node); }
}
