/*
 * Fills one shared hint with an item, an entity, a recipe or plain texts. Each filling Init goes
 * the same way: TryOpenHint decides whether to open and blanks the contents, the Init shows the
 * parts that it has, and OnInit comes last to tie the hint to a window and place it. What was
 * asked for last and where is remembered until OnClose, which is how a repeated request is
 * recognised. For an item with a running refill, the clock's tick keeps the remaining time up to
 * date.
 */
#include "ui_widgets/hints/UIItemHint.h"

#include "camera/InputRestrictions.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "economy/boosters/BonusItem.h"
#include "economy/production/ItemCraftData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/ItemDescription.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/hints/ExItems.h"
#include "ui_widgets/tiles/ItemPrefab.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(UIItemHint, sourceImage, titleText, descriptionText, componentsItems, freeText, timePanel, timeText,
       timeDescription, ShowButton, defaultWidth, maxTextLenght)

// A hint that is only text may grow wider than one that has more to show.
static constexpr float plainTextWidthFactor = 1.5f, mixedWidthFactor = 1;

// An empty text also hides its widget.
static void ShowText(Text& widget, std::string_view text) {
    widget.SetText(text);
    widget.GetObject().SetActive(!text.empty());
}

// Counts characters and not bytes, since NextCharacter moves the position past a whole character;
// the loop itself only counts.
static int CharacterCount(std::string_view text) {
    int count = 0;
    for (size_t position = 0; position < text.size(); ++count) NextCharacter(text, position);
    return count;
}

UIItemHint* UIItemHint::Find() { return FindElement<UIItemHint>(); }

void UIItemHint::Init(const Item& item, SceneObject* tapTarget) { Init(item.Data(), tapTarget); }

void UIItemHint::Init(const ItemData* kind, SceneObject* tapTarget) {
    if (!kind || !TryOpenHint(kind->Id(), tapTarget)) return;
    const auto about = ExItemDescription::GetDecription(kind);
    ShowText(*titleText, ExLocalization::CapitalLocalize(kind->Name()));
    ShowDescription(about.text, mixedWidthFactor);
    ShowIcon(about.icon);
    ShowRefill(*kind);

    const bool restricted = InputRestrictions::IsRestricted(InputRestrictions::Restrictions::UI);
    // Unique items get no button, and neither does any item while the UI is restricted.
    ShowButton->GetObject().SetActive(!kind->Settings().IsUnique && !restricted);
    // The button is shared by all items that the hint shows, so without this a click would also
    // run the listeners of earlier ones.
    ShowButton->RemoveAllListeners();
    ShowButton->AddListener({this, [this, shown = Ref<const ItemData>(kind)] { ShowItem(shown); }});
    OnInit(tapTarget);
}

void UIItemHint::Init(const EntityData* kind, SceneObject* tapTarget) {
    if (!kind || !TryOpenHint(kind->Id(), tapTarget)) return;
    const std::string infoKey = kind->Name() + "_info";
    ShowText(*titleText, ExLocalization::CapitalLocalize(kind->Name()));
    // Without a text for the key, the description stays hidden, as ClearContents left it.
    if (Language::Has(infoKey)) ShowDescription(ExLocalization::Localize(infoKey), mixedWidthFactor);
    OnInit(tapTarget);
}

// A recipe without an item keeps its title hidden, and one that takes no time has no time panel.
// Free recipes show the free text in place of the component list.
void UIItemHint::Init(const ItemCraftData* recipe, SceneObject* tapTarget, bool free) {
    if (!recipe || !TryOpenHint(recipe->Id(), tapTarget)) return;
    if (recipe->Item.Data()) ShowText(*titleText, ExLocalization::CapitalLocalize(recipe->Item.Name()));
    timePanel->SetActive(recipe->Time > 0);
    timeText->SetText(Language::SecToTime(UIFeedBase::SecondsShown(*recipe, tapTarget)));

    freeText->GetObject().SetActive(free);
    componentsItems->GetObject().SetActive(!free && !recipe->Components.empty());
    if (!free)
        for (int index = 0; const Item& component : recipe->Components)
            componentsItems->GetItem<ItemPrefab>(index++)->ShowNeed(component);
    OnInit(tapTarget);
}

void UIItemHint::Init(std::string_view title, std::string_view description, Sprite* icon, SceneObject* tapTarget) {
    // The description, where there is one, identifies the hint: two requests with the same title
    // and different descriptions are different targets.
    const std::string_view subject = description.empty() ? title : description;
    if (subject.empty() || !TryOpenHint(std::string(subject), tapTarget)) return;
    ShowText(*titleText, title);
    ShowDescription(description, plainTextWidthFactor);
    ShowIcon(icon);
    OnInit(tapTarget);
}

void UIItemHint::Init(std::string_view title, const LabeledIcons& items, std::string_view description,
                      SceneObject* tapTarget) {
    // Here the title alone identifies the hint, so the same title with other items counts as a
    // repeat and closes it.
    if (!TryOpenHint(std::string(title), tapTarget)) return;
    ShowText(*titleText, title);
    ShowDescription(description, mixedWidthFactor);
    componentsItems->GetObject().SetActive(!items.empty());
    for (int index = 0; const auto& item : items) {
        auto* tile = componentsItems->GetItem<IconPrefab>(index++);
        // With the font colours, or it would keep those of a recipe's component.
        tile->Init(item.get(), true, true);
    }
    OnInit(tapTarget);
}

// A repeat is the same target, or the same tap object even with another target. A null tap object
// matches nothing, so such requests are told apart by their target alone. A hint that is already
// open skips CheckCanOpen and is refilled in place.
bool UIItemHint::TryOpenHint(Target target, SceneObject* tapTarget) {
    if (!IsOpened() && !CheckCanOpen()) return false;
    if (target == previousTarget || (tapTarget && previousTapTarget == tapTarget)) {
        Close();
        return false;
    }
    // Stored before the contents are filled, so that the next request is compared with this one;
    // OnClose empties both again.
    previousTarget = std::move(target);
    previousTapTarget = tapTarget;
    Open();
    ClearContents();
    return IsOpened();
}

// Each Init switches on only what it needs, so whatever the last one showed has to go first,
// including its timer, which would otherwise go on writing into the time text.
void UIItemHint::ClearContents() {
    StopTimer();
    componentsItems->Clear();
    timePanel->SetActive(false);
    for (Component* part : std::initializer_list<Component*>{titleText, descriptionText, freeText, timeDescription,
                                                             sourceImage, componentsItems, ShowButton})
        part->GetObject().SetActive(false);
}

void UIItemHint::ShowDescription(std::string_view description, float widthFactor) {
    ShowText(*descriptionText, description);
    const int length = CharacterCount(description);
    // The width grows with the square root of the length, so that a long text gains height as well
    // as width. With the defaults, 1000 characters at factor 1 give sqrt(1000 / 250) = 2 and a
    // width of 490; 249 characters keep 245.
    const float growth = length < maxTextLenght ? 1 : std::sqrt(float(length) * widthFactor / float(maxTextLenght));
    descriptionText->GetObject().GetOrAddComponent<LayoutElement>().SetPreferred(AxisX, defaultWidth * growth);
}

void UIItemHint::ShowIcon(Sprite* icon) {
    sourceImage->SetSprite(icon);
    sourceImage->GetObject().SetActive(icon != nullptr);
}

// Shows nothing when the item has no timer or its time has already passed. The description tells
// the whole cooldown, while the time text counts down what is left of it.
void UIItemHint::ShowRefill(const ItemData& kind) {
    int cooldown = 0;
    if (!BonusItem::GetTimerInfo(kind.id, nextTimer, cooldown) || Clocks::Time() >= nextTimer) return;
    timePanel->SetActive(true);
    ShowText(*timeDescription, Language::Get("bonus_cooldown", Language::SecToTime(cooldown)));
    Clocks::OnTick.AddOnce<&UIItemHint::RefreshTimer>(this);
    // Fills in the time now, as the panel is already visible and would show an old text until the
    // next tick.
    RefreshTimer();
}

void UIItemHint::RefreshTimer() {
    const int64_t remaining = nextTimer - Clocks::Time();
    // At the last second reached, with nothing remaining, the panel disappears and the ticking
    // stops, while the rest of the hint stays open.
    if (remaining >= 1) return timeText->SetText(Language::SecToTime(double(remaining)));
    StopTimer();
    timePanel->SetActive(false);
}

void UIItemHint::StopTimer() {
    nextTimer = -1;
    Clocks::OnTick.Remove<&UIItemHint::RefreshTimer>(this);
}

void UIItemHint::ShowItem(const ItemData* kind) {
    ExItems::LeaveWindowsForProducer(kind);
    // A visitor only gets a message and his windows stay open, so the hint has to be closed here.
    // At home it may already be closed along with the others.
    if (IsOpened()) Close();
}

void UIItemHint::HideShowButton() { ShowButton->GetObject().SetActive(false); }

// The old owner is let go before the new one is stored; otherwise its closing would still close a
// hint that now belongs to another window. Null leaves the hint without an owner.
void UIItemHint::SetOwner(WindowBase* window) {
    if (_owner) _owner->OnThisClosed.Remove<&WindowBase::CloseAll>(this);
    _owner = window;
    if (_owner) _owner->OnThisClosed.AddOnce<&WindowBase::CloseAll>(this);
}

void UIItemHint::OnInit(SceneObject* tapTarget) {
    // The owner is the first window in the opened list that is neither this hint nor marked as
    // secondary.
    auto owner = std::ranges::find_if(Opened(), [this](const WindowBase* window) {
        return window && window != this && !window->Has(WindowSettings::Secondary);
    });
    SetOwner(owner == Opened().end() ? nullptr : owner->Get());
    UIHint::OnInit(tapTarget);
}

// Forgetting the target matters: if it were kept, asking for the same thing after a close would
// count as a repeat and not open the hint.
void UIItemHint::OnClose() {
    SetOwner(nullptr);
    previousTarget = {};
    previousTapTarget = nullptr;
    StopTimer();
    UIHint::OnClose();
}
