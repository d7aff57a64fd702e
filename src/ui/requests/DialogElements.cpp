/*
 * Registers the dialog parts with the field system and builds them. Each public builder makes one
 * new part, moves the given texts, items and callbacks into it and returns it as a shared pointer
 * to the common base. Buttons, item lists and bars go through three templates, so that kinds which
 * differ only in their class are filled in one place. The builders keep no state between calls;
 * the timer bar alone reads the clock.
 */
#include "ui/requests/DialogElements.h"

#include "core/time/Clocks.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

// None of these lists a field, so the parts get their values from the builders below.
FIELDS(DialogElements::DialogElement)
FIELDS(DialogElements::BackgroundDefault)
FIELDS(DialogElements::BackgroundAlt)
FIELDS(DialogElements::ButtonDefault)
FIELDS(DialogElements::ButtonBlue)
FIELDS(DialogElements::ButtonRed)
FIELDS(DialogElements::ButtonConfirm)
FIELDS(DialogElements::ButtonVideo)
FIELDS(DialogElements::ItemList)
FIELDS(DialogElements::ItemListBuy)
FIELDS(DialogElements::Mob)
FIELDS(DialogElements::Progressbar)
FIELDS(DialogElements::StorageProgressbar)
FIELDS(DialogElements::TimerProgressbar)
FIELDS(DialogElements::SocialCheckBoxes)
FIELDS(DialogElements::TextInput)
FIELDS(DialogElements::TextLabel)

namespace {

using Element = DialogElements::Element;

// Kind must derive from ButtonDefault, whose four members are filled here. The strings, callback
// and item are taken by value and moved on, so callers that pass temporaries pay for no extra
// copy.
template <class Kind> Element MakeButton(std::string text, Callback<> action, Item item, bool callOnClose) {
    auto button = std::make_shared<Kind>();
    button->Text = std::move(text);
    button->Action = std::move(action);
    button->Item = std::move(item);
    button->CallOnClose = callOnClose;
    return button;
}

template <class Kind> Element MakeItemList(std::string title, ItemList items) {
    auto list = std::make_shared<Kind>();
    list->Title = std::move(title);
    list->Items = std::move(items);
    return list;
}

// Returns the concrete type rather than Element, since the storage and timer builders still have
// to set members that Progressbar lacks.
template <class Kind> std::shared_ptr<Kind> MakeBar(double current, double max, Sprite* icon) {
    auto bar = std::make_shared<Kind>();
    bar->Current = current;
    bar->Max = max;
    bar->Icon = icon;
    return bar;
}

}

Element DialogElements::AddBackgroundDefault() { return std::make_shared<BackgroundDefault>(); }
Element DialogElements::AddBackgroundAlt() { return std::make_shared<BackgroundAlt>(); }

Element DialogElements::AddButtonDefault(std::string text, Callback<> action, Item item, bool callOnClose) {
    return MakeButton<ButtonDefault>(std::move(text), std::move(action), std::move(item), callOnClose);
}

Element DialogElements::AddButtonBlue(std::string text, Callback<> action, Item item, bool callOnClose) {
    return MakeButton<ButtonBlue>(std::move(text), std::move(action), std::move(item), callOnClose);
}

Element DialogElements::AddButtonRed(std::string text, Callback<> action, Item item, bool callOnClose) {
    return MakeButton<ButtonRed>(std::move(text), std::move(action), std::move(item), callOnClose);
}

// Takes neither a text nor an item from the caller, so whatever shows this button has to choose
// its look by the class.
Element DialogElements::AddButtonConfirm(Callback<> action, bool callOnClose) {
    return MakeButton<ButtonConfirm>("", std::move(action), nullptr, callOnClose);
}

// The action id travels in Text, the member that holds the caption in other buttons. CallOnClose
// is fixed at false, so closing is not among the caller's choices here.
Element DialogElements::AddVideoButton(std::string actionID, Callback<> action, Item item) {
    return MakeButton<ButtonVideo>(std::move(actionID), std::move(action), std::move(item), false);
}

Element DialogElements::AddItemsList(std::string title, ::ItemList items) {
    return MakeItemList<ItemList>(std::move(title), std::move(items));
}

Element DialogElements::AddItemsListBuy(std::string title, ::ItemList items) {
    return MakeItemList<ItemListBuy>(std::move(title), std::move(items));
}

// The int overload does the work; this one fills in the default character.
Element DialogElements::AddMob(std::string bubbleText) {
    return AddMob(Mob::DefaultCharacter, "", std::move(bubbleText));
}

Element DialogElements::AddMob(int id, std::string animation, std::string bubbleText) {
    auto mob = std::make_shared<Mob>();
    mob->id = id;
    mob->animation = std::move(animation);
    mob->bubbleText = std::move(bubbleText);
    return mob;
}

Element DialogElements::AddProgressbar(double current, double max, Sprite* icon) {
    return MakeBar<Progressbar>(current, max, icon);
}

// Here next becomes the bar's Max: going from 50 to 75 gives Current 50, Max 75 and Addition 25.
Element DialogElements::AddStorageProgressbar(double current, double next, Sprite* icon) {
    auto bar = MakeBar<StorageProgressbar>(current, next, icon);
    bar->Addition = next - current;
    return bar;
}

Element DialogElements::AddTimerProgressbar(int64_t targetTime, int length, Callback<> onTimerReached,
                                            Callback<> onSpeedup, Sprite* icon) {
    // The subtraction is done in doubles and the result cut to an int, so the bar starts at whole
    // seconds.
    int remaining = TruncateTo(double(targetTime) - double(Clocks::Time()));
    // Current is the time passed, not the time left: with a length of 60 and 45 seconds remaining
    // it starts at 15 of 60. It is computed once, so a running display has to go by TargetTime.
    auto bar = MakeBar<TimerProgressbar>(double(length) - remaining, length, icon);
    bar->TargetTime = targetTime;
    bar->OnTimerReached = std::move(onTimerReached);
    bar->OnSpeedup = std::move(onSpeedup);
    return bar;
}

Element DialogElements::AddSocialCheckBoxes(std::string title, bool fbState, bool instState) {
    auto boxes = std::make_shared<SocialCheckBoxes>();
    boxes->Title = std::move(title);
    boxes->FbState = fbState;
    boxes->InstState = instState;
    return boxes;
}

// The callback is only stored here; building the part doesn't call it with the initial text.
Element DialogElements::AddTextInput(std::string text, Callback<const std::string&> onChange) {
    auto input = std::make_shared<TextInput>();
    input->Text = std::move(text);
    input->OnChange = std::move(onChange);
    return input;
}

Element DialogElements::AddTextLabel(std::string text) {
    auto label = std::make_shared<TextLabel>();
    label->Text = std::move(text);
    return label;
}
