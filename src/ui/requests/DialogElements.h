/*
 * Plain data classes under one polymorphic base, with static builders that fill them and return
 * them as shared pointers. Several derived kinds, such as the blue and red buttons, add no data,
 * so their type alone tells them apart and they can't be merged into their base. They also pass
 * for that base in a dynamic cast, so code that tells parts apart has to ask for the more derived
 * kind first. A finished part does nothing by itself: it carries values and callbacks to whoever
 * displays it.
 */
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Type.h"
#include "state/items/Item.h"

namespace Engine {
class Sprite;
}

// The parts that a dialog is put together from, and what builds them. Reached as GUIController::AddTextLabel and so on.
// The dialog window chooses a part's look by its class. Texts are already localised.
class DialogElements {
public:
    class DialogElement : public Object {
        OBJECT(DialogElement, Object)
    };
    using Element = std::shared_ptr<DialogElement>;
    using Elements = std::vector<Element>;

    class BackgroundDefault : public DialogElement {
        OBJECT(BackgroundDefault, DialogElement)
    };
    // Also counts as a BackgroundDefault, so a test for that type accepts both backgrounds.
    class BackgroundAlt : public BackgroundDefault {
        OBJECT(BackgroundAlt, BackgroundDefault)
    };

    class ButtonDefault : public DialogElement {
        OBJECT(ButtonDefault, DialogElement)
    public:
        std::string Text;
        // Empty unless the caller gives one, as the builders' default argument is an empty
        // callback.
        Callback<> Action;
        ::Item Item;
        bool CallOnClose = false;
    };
    class ButtonBlue : public ButtonDefault {
        OBJECT(ButtonBlue, ButtonDefault)
    };
    class ButtonRed : public ButtonDefault {
        OBJECT(ButtonRed, ButtonDefault)
    };
    class ButtonConfirm : public ButtonDefault {
        OBJECT(ButtonConfirm, ButtonDefault)
    };
    // Its Text is the id of the reward video's action.
    class ButtonVideo : public ButtonDefault {
        OBJECT(ButtonVideo, ButtonDefault)
    };

    // Within DialogElements the bare name ItemList means this class, so the game's own list type
    // has to be written ::ItemList.
    class ItemList : public DialogElement {
        OBJECT(ItemList, DialogElement)
    public:
        ::ItemList Items;
        std::string Title;
    };
    // What the player lacks of its items he may buy there.
    class ItemListBuy : public ItemList {
        OBJECT(ItemListBuy, ItemList)
    };

    class Mob : public DialogElement {
        OBJECT(Mob, DialogElement)
    public:
        // Used when the caller names no kind, as in the AddMob that takes only a text.
        static constexpr int DefaultCharacter = -1;

        std::string bubbleText;
        int id = DefaultCharacter;  // of an entity kind
        std::string animation;
    };

    class Progressbar : public DialogElement {
        OBJECT(Progressbar, DialogElement)
    public:
        // May be null, which is what the builders pass on when no icon is given.
        Ref<Sprite> Icon;
        double Current = 0, Max = 0;
    };
    class StorageProgressbar : public Progressbar {
        OBJECT(StorageProgressbar, Progressbar)
    public:
        // The distance from Current to Max at the time of building. It is a stored copy, so
        // changing either of them later doesn't update it.
        double Addition = 0;
    };
    class TimerProgressbar : public Progressbar {
        OBJECT(TimerProgressbar, Progressbar)
    public:
        // The builder requires OnTimerReached as an argument, while OnSpeedup may be left empty.
        Callback<> OnSpeedup, OnTimerReached;
        // A moment on the scale of Clocks::Time(), not a duration; the duration is in Max.
        int64_t TargetTime = 0;
    };

    class SocialCheckBoxes : public DialogElement {
        OBJECT(SocialCheckBoxes, DialogElement)
    public:
        std::string Title;
        bool FbState = false, InstState = false;
    };

    class TextInput : public DialogElement {
        OBJECT(TextInput, DialogElement)
    public:
        std::string Text;
        // Receives the text by reference, so a listener that wants to keep it should copy it.
        Callback<const std::string&> OnChange;
    };

    class TextLabel : public DialogElement {
        OBJECT(TextLabel, DialogElement)
    public:
        std::string Text;
    };

    // The builders only return the new part and add it to no dialog. The caller collects the parts
    // in an Elements list and hands that to GUIController::ShowDialog.
    static Element AddBackgroundDefault();
    static Element AddBackgroundAlt();

    static Element AddButtonDefault(std::string text, Callback<> action = {}, Item item = {}, bool callOnClose = false);
    static Element AddButtonBlue(std::string text, Callback<> action = {}, Item item = {}, bool callOnClose = false);
    static Element AddButtonRed(std::string text, Callback<> action = {}, Item item = {}, bool callOnClose = false);
    static Element AddButtonConfirm(Callback<> action = {}, bool callOnClose = false);
    static Element AddVideoButton(std::string actionID, Callback<> action = {}, Item item = {});

    static Element AddItemsList(std::string title, ::ItemList items);
    static Element AddItemsListBuy(std::string title, ::ItemList items);

    // The first overload shows the default character without naming an animation; the second picks
    // both.
    static Element AddMob(std::string bubbleText);
    static Element AddMob(int id, std::string animation, std::string bubbleText);

    static Element AddProgressbar(double current, double max, Sprite* icon = nullptr);
    static Element AddStorageProgressbar(double current, double next, Sprite* icon = nullptr);
    // It begins at the seconds of its length that have passed by now.
    static Element AddTimerProgressbar(int64_t targetTime, int length, Callback<> onTimerReached,
                                       Callback<> onSpeedup = {}, Sprite* icon = nullptr);

    static Element AddSocialCheckBoxes(std::string title, bool fbState, bool instState);
    static Element AddTextInput(std::string text, Callback<const std::string&> onChange);
    static Element AddTextLabel(std::string text);
};
