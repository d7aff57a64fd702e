#pragma once

#include "camera/ZoomingCamera.h"
#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/ITargetedWindow.h"
#include "windows/recipes/FeedStartQueue.h"
#include "windows/recipes/FeedUIResult.h"

class DragItemPrefab;
class EntityJob;
class ItemStorage;
class RecipePages;
class RecipeRow;

// A window out of which the player drags a recipe, a tool or the basket over things on the map; one drag may serve
// many. A derived class says who the targets are, what is shown, and what happens under the finger and at the end.
// A tile is known by the id of its product, the basket by BasketId. Templates build on recipes/Sheet.
class UIFeedBase : public EntityWindowBase, public ITargetedWindow {
    OBJECT(UIFeedBase, EntityWindowBase)
public:
    // What has been destroyed meanwhile reads as null.
    using Entities = std::vector<Ref<EntityBase>>;
    using Queues = std::vector<Ref<ComponentJobQueueData>>;

    static constexpr int BasketId = -1;

    // Whether the targets take recipes now. The sheet's tiles are pale while they are busy, or have no room left.
    enum class Intake : uint8_t { Open, Busy, Full };

    // At the end of every refresh, also of one that has closed the window.
    static inline Event<UIFeedBase&> OnUpdateInterface;

    static UIFeedBase* CurrentFeedWindow() { return currentFeedWindow; }
    // False, with a message, while the player is below the level of all its recipes.
    static bool GotEnableReceipe(const EntityBase* entity);
    // The tile of that item on the open window's page; for none, the basket.
    static SceneObject* GetItemObject(const ItemData* item, bool returnFirstIfNotFound);

    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;
    // Chooses the targets anew, and refreshes. Without any, the window closes.
    void Init(EntityBase* entity);
    virtual void UpdateUI();
    void NextPage();

    // The main one first; they stay until the closed events are over. Each has its queue, or null, at its own index.
    Entities GetTargets() const override { return targets; }
    const Entities& Targets() const { return targets; }
    const Queues& TargetJobs() const { return targetJobs; }
    EntityBase* Target() const;
    ComponentJobQueueData* TargetJob() const;
    void SwitchFirstTarget(EntityBase& entity);

    RecipeRow& RecipeItems() const;
    virtual Intake GetIntake() const { return Intake::Open; }
    // What the sheet says to do with a tile that can be dragged.
    virtual std::string PromptFor(const DragItemPrefab& tile) const;
    bool IsDragging() const { return isDragging; }
    // How long the job will take that the window around a tile would begin. Outside of one, as authored.
    static int SecondsShown(const ItemCraftData& recipe, const SceneObject* tile);
    // Somebody has been served already.
    bool IsCollected() const { return !CollectedItem.empty(); }

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;
    void OnAfterClose() override;

    // Calls SetTarget or SetTargetList, or neither to have the window close.
    virtual void SetTargets(EntityBase& entity) { SetTarget(entity); }
    // To its target, while it is open.
    virtual bool ZoomsIn() const { return AutoZoomIn; }
    void SetTarget(EntityBase& entity) { SetTargetList(entity, {}); }
    // The main one comes first, and only there, whether it is among the others or not.
    void SetTargetList(EntityBase& main, const Entities& others);
    EntityBase* OpenTarget() const;

    // "3 × Bread", for a prompt.
    static std::string ProductOf(const DragItemPrefab& tile);

    // This and DragHandle are every derived class's; they have bodies so that a template can author the base.
    virtual void SetUIInfo(FeedUIResult&) {}
    // Also when the refresh has closed the window, which may then have no target.
    virtual void AfterInit() {}

    // For a refresh of one's own. Both add tiles, and do nothing without a target; of the recipes, those of the
    // current page.
    void InitBasket(Sprite* sprite, const FeedUIResult& info);
    void InitReciept(const FeedUIResult::Recipes& recipes, const FeedUIResult& info);
    void ShowPanel();
    void HidePanel();
    // The window steps out of the way of a drag, and comes back. A closed one stays away.
    virtual void ShowPanelAndItems();
    virtual void HidePanelAndItems();
    // After a drag. While an offer stands before the player, of what was missing or of a larger storage, it returns
    // false, and the window waits hidden for its end.
    bool ComeBack();

    // Begins to offer all that the finger passes to DragHandle.
    virtual void OnRecipeDragStart(int recipeId);
    // Where the finger has been since the last frame, in small steps, up to the place where it is or lifts. Empty once it
    // is lost.
    std::span<const Vector2> FingerWay();
    // Whether it was served; that is recorded by AddInCollectedItem.
    virtual bool DragHandle(SceneObject&, int /*recipeId*/) { return false; }
    virtual void DragHandleEmpty() {}
    // A full storage has ended this drag: each further thing would open the offer of a larger one anew.
    bool IsRefused() const { return isRefused; }
    // A drag that has served anybody is never cancelled. Here the window then closes. It isn't told of a lost finger
    // that has served nobody.
    virtual void OnRecipeDragEnd(int recipeId, bool isCanceled);
    // To whose view the object belongs.
    static EntityBase* EntityAt(const SceneObject& object);

    // Who has been served already. Nobody is added while the window is closed.
    virtual void AddInCollectedItem(EntityBase& entity);
    bool IsInCollectedItem(const EntityBase& entity) const;
    void SetCollected(bool value);

    // Closing drops it unpaid.
    const FeedStartQueue& StartQueue() const { return startQueue; }
    void StartQueueAdd(EntityBase& entity, Sprite* icon);
    void StartQueueClear() { startQueue.Clear(); }
    // One payment for all, then a job each, perhaps long after the window has closed.
    void StartQueueJobStart(int recipeId);
    // With the boosters that hurry it.
    virtual int JobSeconds(const ItemCraftData& recipe, const EntityBase& entity) const;
    // For a recipe that is paid. After false, the start queue gives its components back.
    virtual bool AddJob(const ItemCraftData& recipe, EntityBase& entity);

    // Of the targets' queues.
    virtual void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnProduceBegin(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnProduceEnd(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnQueueUpdate() {}

private:
    void Deinit();
    void CollectFromTarget();
    void RequestProgress(const FeedUIResult& info) const;
    bool PutsOffRefresh();
    void OnSizeChanged();
    void OnCooldownEnd();
    void OnItemsUpdated(int id, double change);
    Routine UpdateForStock();
    void OnLanguageChanged();
    void OnScrollBegin();
    void OnWindowClosed(WindowBase&);
    void OnEntityDestroy(EntityBase& entity, bool isClearing);

    void OnStorageFull(ItemStorage&);
    void OnTileDragStart(int recipeId);
    void OnTileDragEnd(int recipeId, bool isCanceled);
    void ForgetUnpaid();
    Routine DragRoutine(int recipeId);
    void OfferPointedObjects(int recipeId);

    static inline Ref<UIFeedBase> currentFeedWindow;

    Ref<RecipeRow> recipeItems;
    Ref<RecipePages> pagesPanel;
    std::vector<Ref<SceneObject>> panelObjects;   // all but the tiles
    std::vector<Ref<SceneObject>> activeObjects;  // only while some tile can be dragged
    Ref<SceneObject> bonusPanel;                  // while it is open
    StringLocale dragPrompt, basketPrompt;        // the first is given the product
    bool CollectInTap = false;
    bool AutoZoomIn = false, AutoZoomOut = true;
    ZoomingCamera::ZoomLevel AutoZoomLevel = ZoomingCamera::ZoomLevel::Close;
    bool UseMultiraycast = false;  // all that is under the finger is offered, not only the first
    Ref<BubbleIcon> loadBubble;    // over those in the start queue

    Ref<EntityBase> openTarget;
    Entities targets, CollectedItem;
    Queues targetJobs;
    Listening heard{this}, production{this};  // the second, of the targets' queues
    FeedStartQueue startQueue;
    bool isDragging = false, isOutdated = false, isRefused = false, givesWayToOffer = false;
    RoutineHandle dragRoutine, stockRoutine;
    // Only their memory is kept between frames.
    std::vector<Vector2> fingerWay;
    std::vector<SceneObject*> pointedObjects;
    std::optional<float> zoomBefore;
};
