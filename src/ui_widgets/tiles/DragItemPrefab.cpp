/*
 * A tile whose icon can be dragged off, with an owned count, a level lock and a countdown. The
 * Inits for a basket or a recipe go through the plain one, which wipes the old state, and then add
 * their own. BeginDrag lifts the icon to DragParent, Drag moves it and renews the count, and
 * EndDrag puts it back before the listeners hear of it. While owesDragEnd is set, listeners still
 * wait for an end; isDragging only says that the icon hangs outside, and disabling the tile clears
 * just the latter.
 */
#include "ui_widgets/tiles/DragItemPrefab.h"

#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ItemCraftData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityFarm.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"
#include "ui/bars/UIValueSlider.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(DragItemPrefab, BG, DragParent, NeedLevelText, NeedLevelStar, DragAnim, ProgressPanel, Progress,
       DefaultTextColor, DefeaultParent, Draggable, modes)

static constexpr std::string_view liftedState = "Play", restingState = "Stop";
static constexpr float liftFade = 0.04f;
static constexpr int iconSiblingIndex = 1;  // right above the background

static Item ItemShownOf(const ItemCraftData& recipe, int componentIndex) {
    // An index outside the list, such as -1, stands for the product itself.
    const bool isListed = componentIndex >= 0 && componentIndex < std::ssize(recipe.Components);
    return isListed ? recipe.Components[size_t(componentIndex)] : recipe.Item;
}

void DragItemPrefab::CallDragEnd(int itemId, bool isCanceled) {
    OnDragEnd(itemId, isCanceled);
    // A second event, for listeners that need all of the first one's to be done.
    OnAfterDragEnd(itemId, isCanceled);
}

void DragItemPrefab::Init() {
    GUIItem::Init();
    // A reused tile must not go on with the countdown of its former use.
    StopTimer();
}

void DragItemPrefab::Deinit() {
    GUIItem::Deinit();
    StopTimer();
}

void DragItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive, bool) {
    ActionOnDrag = nullptr;
    shownRecipe = nullptr;
    recipeItemShown = nullptr;
    ownerSettings = nullptr;
    // This has to come before the base Init: NeedLevelText may be the same label as Text, and
    // clearing it later would wipe the new text.
    ShowNeedLevel("", false);
    RenewMode(ItemMode::NotEnough);
    ResetPosition();
    ItemPrefab::Init(entry, color, text, isActive, true);
}

void DragItemPrefab::Init(const DatabaseEntry* entry, double needed, double owned, bool isActive,
                          bool useFontColorSettings) {
    ItemPrefab::Init(entry, needed, owned, isActive, useFontColorSettings);
    // Chosen after the base Init, since the plain Init leaves NotEnough behind. Owning exactly
    // what is needed is enough.
    RenewMode(owned >= needed ? ItemMode::Enough : ItemMode::NotEnough);
}

void DragItemPrefab::Init(Sprite* basket, const EntityCategorySettings* owner, bool isActive) {
    Init(nullptr, DefaultTextColor, "", isActive, true);
    ownerSettings = owner;
    SetImage(basket);
}

void DragItemPrefab::Init(const ItemCraftData* recipe, const EntityCategorySettings* owner, bool showItemCount,
                          int componentIndex, std::optional<bool> isActive) {
    if (!recipe) return Init(nullptr, StandartColor(), "", true, true);

    const Player* player = Player::Current();
    // The optional flag can only open a tile. A recipe of level 12 is locked for a player of level
    // 10 unless it is true, while false doesn't lock it for one of level 12.
    const bool available = (player && player->Level() >= recipe->Level) || isActive.value_or(false);
    Init(recipe->Item.Data(), DefaultTextColor, available && showItemCount ? "?" : "", available, true);
    ownerSettings = owner;
    // Set after the plain Init, which would clear it, and before UpdateTextOnDrag, which chooses
    // by it.
    shownRecipe = recipe;
    recipeItemShown = ItemShownOf(*recipe, componentIndex);
    SetImage(recipeItemShown.Icon());

    if (!available) {
        ShowNeedLevel(ToText(recipe->Level), true);
        SetMode(ItemMode::Inactive);
    } else if (showItemCount) {
        UpdateTextOnDrag();
        ShowRecipeCount();
    }
}

const ItemCraftData* DragItemPrefab::Recipe() const { return shownRecipe; }
const EntityCategorySettings* DragItemPrefab::OwnerSettings() const { return ownerSettings; }

DragItemPrefab::ItemMode DragItemPrefab::Mode() const { return modes ? ItemMode(modes->Mode()) : ItemMode::Enough; }

void DragItemPrefab::SetMode(ItemMode value) {
    if (modes) modes->SetMode(value);
}

void DragItemPrefab::RenewMode(ItemMode value) {
    if (modes) modes->ResetMode();
    SetMode(value);
}

void DragItemPrefab::SetInactiveText(std::string_view text) {
    SetMode(ItemMode::Inactive);
    ShowNeedLevel(text, false);
}

void DragItemPrefab::ShowNeedLevel(std::string_view text, bool withStar) {
    if (NeedLevelStar) NeedLevelStar->SetActive(withStar);
    if (!NeedLevelText) return;
    NeedLevelText->SetText(text);
    // A label of its own is switched by itself. When it is shared with the count, the panel around
    // it is switched instead.
    if (NeedLevelText != Text) return NeedLevelText->GetObject().SetActive(!text.empty());
    if (TextPanel) TextPanel->SetActive(!text.empty());
}

void DragItemPrefab::ShowBG(bool visible) {
    if (BG) BG->SetActive(visible);
}

void DragItemPrefab::SetAnimSpeed(float speed) {
    ItemPrefab::SetAnimSpeed(speed);
    if (DragAnim) DragAnim->SetSpeed(speed);
}

// Counts

void DragItemPrefab::UpdateTextOnDrag() {
    // Picks what RefreshCount writes from now on. Until this is called after an Init, the count
    // stays as it is during a drag.
    ActionOnDrag = shownRecipe ? &DragItemPrefab::ShowRecipeCount : &DragItemPrefab::ShowPlainCount;
}

void DragItemPrefab::RefreshCount() {
    if (ActionOnDrag) (this->*ActionOnDrag)();
}

void DragItemPrefab::ShowCount(double count, Color color) {
    if (!Text) return;
    Text->SetText(ToStringShortened(count));
    ExtendedChangeColor(color, Text);
}

void DragItemPrefab::ShowPlainCount() { ShowCount(OwnedCount(EntryID()), DefaultTextColor); }

void DragItemPrefab::ShowRecipeCount() {
    if (!shownRecipe || !recipeItemShown) return;
    const double owned = OwnedCount(recipeItemShown.Id());
    // Seeds return early when they are free or all spent, in the warning color and without a
    // change of mode. Otherwise they are counted like other items.
    if (EntityFarm::IsSeedCraft(shownRecipe)) {
        if (VIP::BoosterIsUnlocked(BoosterType::FreeSeeds)) return ShowCount(owned, WarningColor());
        // The player is given the one seed that he needs to begin again.
        if (owned <= 0 && EntityFarm::IsAllSpent(recipeItemShown.Data())) return ShowCount(1, WarningColor());
    }
    // The tile's entry is the recipe's product, whose count is a yield and no need, so there is
    // nothing to compare with.
    if (recipeItemShown.Id() == EntryID()) return ShowCount(owned, DefaultTextColor);

    // For a component, 2 owned of 3 needed gives the bad color and NotEnough. This is judged again
    // at each step of the drag, so the tile can change under way.
    const bool enough = owned >= recipeItemShown.Count();
    ShowCount(owned, enough ? DefaultTextColor : BadColor());
    SetMode(enough ? ItemMode::Enough : ItemMode::NotEnough);
}

// Press and drag

void DragItemPrefab::ShowHint() {
    if (!shownRecipe) return ItemPrefab::ShowHint();
    UIItemHint* hint = UIItemHint::Find();
    const Item& product = shownRecipe->Item;
    if (!hint || product.Count() <= 0) return;
    // A component gets the hint of a plain item, the product that of its recipe.
    if (recipeItemShown && recipeItemShown != product) hint->Init(recipeItemShown, &GetObject());
    else hint->Init(Recipe(), &GetObject(), EntityFarm::IsSeed(product.Data()));
}

void DragItemPrefab::OnPointerDown(PointerEvent&) {
    // The press and the click share the work: with a custom tap the press stays silent and the
    // click is passed on, otherwise it is the other way round.
    if (OnTapCustom.IsEmpty()) ShowHint();
}

void DragItemPrefab::OnPointerClick(PointerEvent& event) {
    if (!OnTapCustom.IsEmpty()) ItemPrefab::OnPointerClick(event);
}

void DragItemPrefab::BeginDrag(PointerEvent&) {
    // Decided once, so that each start that is announced gets its end, even if CanDrag changes
    // meanwhile.
    owesDragEnd = CanDrag();
    if (!owesDragEnd) return;
    HideHint();
    Lift();
    CallDragStart(EntryID());
}

void DragItemPrefab::Lift() {
    isDragging = true;
    // Keeping the world position stops the icon from jumping as it changes parents.
    ClickTarget->SetParent(DragParent, Keep::World);
    ClickTarget->SetAsLastSibling();
    if (DragAnim) DragAnim->CrossFade(liftedState, liftFade);
}

void DragItemPrefab::Drag(PointerEvent& event) {
    // A tile that gets locked on the way no longer follows the finger, but its end is still owed.
    if (!owesDragEnd || !CanDrag()) return;
    if (!isDragging) Lift();
    if (auto point = Frame::Of(GetObject()).ScreenToWorld(event.position)) ClickTarget->SetPosition(*point);
    RefreshCount();
}

// Also for a tile that was locked on the way: its icon must come back, and the listeners wait for the end.
void DragItemPrefab::EndDrag(PointerEvent* event) {
    // Clears the debt as it is read, so a second end, or one without a start, does nothing.
    if (!std::exchange(owesDragEnd, false)) return;
    // The last step of the finger may have spent some, after the count was written for it.
    RefreshCount();
    // The icon is home before the listeners run, so they may fill the tile anew.
    ResetPosition();
    wasLost = !event;
    // A drag that ends without an event counts as canceled, and so does a drop closer to the press
    // than MinDropDistance.
    CallDragEnd(EntryID(), !event || glm::distance(event->position, event->pressPosition) < MinDropDistance);
}

void DragItemPrefab::ResetPosition() {
    if (ClickTarget) {
        ClickTarget->SetParent(DefeaultParent, Keep::World);
        ClickTarget->SetSiblingIndex(iconSiblingIndex);
        // Local values refer to the parent, so they are cleared only once the icon is back under
        // its own.
        ClickTarget->SetLocalPosition({});
        ClickTarget->SetLocalEuler({});
    }
    isDragging = false;
    ShowBG(true);
    for (Animator* animator : {DragAnim, ItemAnim})
        if (animator && animator->HasState(restingState)) animator->Play(restingState, 0, 0.f);
}

// The countdown

void DragItemPrefab::StartTimer(int64_t endTime, int duration, Callback<> onEnd) {
    if (!Progress) return;
    onTimerEnd = std::move(onEnd);
    timerNext = endTime;
    timerDuration = duration;
    ProgressPanel->SetActive(true);
    // With the end at 1000 and the clock at 940 the bar begins at 60; an end that has passed
    // begins at 0.
    Progress->Set(double(std::max<int64_t>(timerNext - Clocks::Time(), 0)), timerDuration, true);
    Clocks::OnTick.AddOnce<&DragItemPrefab::OnTick>(this);
}

void DragItemPrefab::StopTimer() {
    if (!Progress) return;
    onTimerEnd = nullptr;
    timerNext = -1;
    timerDuration = 0;
    ProgressPanel->SetActive(false);
    Clocks::OnTick.Remove<&DragItemPrefab::OnTick>(this);
}

void DragItemPrefab::OnTick() {
    if (timerNext <= 0) return Clocks::OnTick.Remove<&DragItemPrefab::OnTick>(this);
    // The end itself still counts as running: for 1000, the action comes with the first tick after
    // it.
    if (Clocks::Time() <= timerNext) return Progress->Set(double(timerNext - Clocks::Time()), timerDuration, false);
    // Copied because StopTimer clears it. Stopping comes before the call, so that the action can
    // start the next countdown.
    const Callback<> onEnd = onTimerEnd;
    StopTimer();
    onEnd();
}

void DragItemPrefab::SetProgress(float fraction) {
    if (!Progress) return;
    // A fraction of 0 hides the bar, and 1.4 shows it full.
    ProgressPanel->SetActive(fraction > 0);
    Progress->Set(Clamp01(fraction), 1, false);
}

void DragItemPrefab::OnLoaded() {
    ItemPrefab::OnLoaded();
    if (ClickTarget) DefeaultParent = ClickTarget->Parent();
    // Falls back to the parent read just above, so without a DragParent the icon is dragged within
    // its own tile.
    if (!DragParent) DragParent = DefeaultParent;
    if (!ProgressPanel && Progress) ProgressPanel = &Progress->GetObject();
}

void DragItemPrefab::OnEnable() {
    ItemPrefab::OnEnable();
    // OnDisable drops the tick but keeps the end time, so the countdown goes on with the right
    // rest.
    if (timerNext > 0) Clocks::OnTick.AddOnce<&DragItemPrefab::OnTick>(this);
}

void DragItemPrefab::OnDisable() {
    ItemPrefab::OnDisable();
    // The icon hangs outside of the tile. Should the drag go on, the next move lifts it again.
    if (isDragging && !GetObject().IsDestroyed()) ResetPosition();
    if (ClickTarget) ClickTarget->SetLocalEuler({});
    Clocks::OnTick.Remove<&DragItemPrefab::OnTick>(this);
}
