#pragma once

#include "core/language/StringLocale.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Sprite;
class Text;
}
class GUIList;
class ItemData;
class TabItem;
class VirtualGood;

// A tab of the bank, with the catalogue's bundles of that page.
class BankPage : public Object {
    OBJECT(BankPage, Object)
public:
    std::string pageName;
    StringLocale titleLocaleKey;
    Ref<TabItem> button;
    Ref<ItemData> itemId;  // it is asked for by the id of this kind
    Ref<Sprite> icon;      // beside the count of each bundle

    int ItemId() const;
};

// Where bundles are bought for real money.
class UIBank : public WindowBase {
    OBJECT(UIBank, WindowBase)
public:
    // Closes the bank and asks the store. What is bought comes by way of the store's own events.
    static void Buy(const VirtualGood* good);

    using WindowBase::Open;
    // At the page of that item. An open bank only turns to it.
    void Open(int itemId, bool adsSticker) { ShowPage(itemId, adsSticker); }
    // The sticker, which tells that who buys sees no more advertising, stays on all pages until the bank closes.
    void ShowPage(int itemId, bool adsSticker);
    void ShowPage(int itemId) { ShowPage(itemId, adsSticker); }
    static void ShowBankPage(int itemId);

    void LoadItems(std::string_view pageName);

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void OnBankWindowRequested(int itemId);
    void OnStoreAnswered();
    void Fill(int itemId);
    Routine FillRows(std::vector<Ref<VirtualGood>> goods);

    static inline Ref<BankPage> curPage;  // the one that was asked for last

    Ref<GUIList> items;
    Ref<Text> titleText;
    std::vector<Owned<BankPage>> pages;

    bool adsSticker = false;
};
