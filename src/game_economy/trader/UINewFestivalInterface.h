#pragma once

#include "engine/object/Listening.h"
#include "game_economy/trader/EntityTrader.h"
#include "windows/parts/WindowWithMob.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class FestivalBoxItem;
class GUIList;
class TabItem;

// A trader's window: what he offers, and the slots for what he is to sell. His keeper takes requests.
class UINewFestivalInterface : public WindowWithMob {
    OBJECT(UINewFestivalInterface, WindowWithMob)
public:
    // They number the tabs.
    enum class Mode { Buy, Sell };

    // The one that woke last.
    static UINewFestivalInterface* Instance() { return instance; }

    using WindowWithMob::Open;
    // While a pack is away with the vehicle, the progress window takes this one's place.
    bool Open(EntityBase* entity) override;

    EntityTrader* Trader() const { return trader; }
    Mode CurrentMode() const { return mode; }

    // Instantly, or row by row.
    void Refresh(bool instant);
    // Until the window closes, the keeper says this and takes no requests.
    void SetText(const std::string& text, Sprite* icon);

    // For its rows.
    void AddItem(const Item& item, int index);
    // Of a kind in the other loaded slots.
    double ItemInListCount(const ItemData& kind, const Item& except) const;

    void DoAction();
    void DoRequest();
    void OnTabClicked(int index);

    void OnWake() override;
    void OnStart() override;

protected:
    bool TryOpen() override { return trader; }
    void OnOpen() override;
    void OnClose() override;

private:
    void OnAvailable() { Refresh(true); }
    void RefreshSlots();
    void OnSaved();
    void OnLanguageChanged() { Refresh(true); }

    void RefreshTabs();
    void RefreshRequest();
    void RefreshBuying();
    void RefreshSelling();
    void RefreshPack();
    void ShowAction(std::string_view key, std::optional<double> price);
    void ShowPrice(double price);
    void ShowTime(std::string_view time);

    Routine LoadingRoutine(bool instant);
    void ShowSlot(int slot);
    FestivalBoxItem& Row(int index);
    Routine RefreshImport(int closestHour);
    Routine RefreshExport(int64_t targetTime);
    Routine RefreshSellTimer();

    static inline Ref<UINewFestivalInterface> instance;

    Ref<Text> title, header, bottomMessage;
    Ref<SceneObject> timePanel;
    Ref<Text> timeMessage;
    Ref<Button> actionButton;
    Ref<Text> buttonText;
    Ref<SceneObject> buttonItemPanel;
    Ref<Text> buttonIconCount;
    Ref<Button> requestButton;
    Ref<Text> requestButtonText;
    Ref<SceneObject> requestPricePanel;
    Ref<Image> requestPriceIcon;
    Ref<Text> requestPriceText;
    Ref<Text> bubbleMessage;
    Ref<Image> bubbleIcon;
    Ref<GUIList> itemList;
    std::vector<Ref<TabItem>> tabs;
    std::vector<Ref<Sprite>> tabImages;

    Mode mode = Mode::Buy;
    Ref<EntityTrader> trader;
    Listening heard{this};
    bool IsTextFixed = false;
    RoutineHandle loadingRoutine, timerRoutine;
};
