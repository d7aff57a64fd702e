/*
 * Shows a hint about one kind in the shop: a yard with its animal, an animal with the yard it
 * lacks, or what a producer makes and buys. Init fills it and fades it in, and places it after the
 * layout has run. Leaving goes through Leave and FadeOut, which switch the object off and may then
 * jump to the related kind in the shop. currentShown ties these together: it is set while a hint
 * is up and cleared as soon as leaving begins.
 */
#include "windows/shop/ShopHint.h"

#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/ItemPrefab.h"
#include "windows/shop/ShopItemInfo.h"
#include "windows/shop/ShopWindow.h"

FIELDS(ShopHint, descriptionItems, goodsItems, hintName, hintDescription, produceText, goodsText, showRelated, animator,
       animalLink, yardLink, useAutoShifting, dinamicContainer, offset)

static constexpr float FadeInSeconds = 0.25f, FadeOutSeconds = 0.1f, HideSeconds = 0.5f, JumpSeconds = 0.4f;
// The release of the tap that opened it must not hide it.
static constexpr float DeafSeconds = 0.1f;

// None unless the lack of one is all that keeps the player from buying this animal.
static EntityData* MissingYard(const EntityData& kind) {
    // Any other reason for a refusal gives null, and the animal is then described like the other
    // kinds.
    const auto* shop = kind.GetData<ComponentShopData>();
    if (!kind.BehavesAs<EntityAnimal>() || !shop || shop->CanBuy().Type != CanBuyResult::FailNeedParent) return nullptr;
    return shop->ShopPacks().front()->Parent;
}

void ShopHint::OnWake() { Screen::OnResized.Add<&ShopHint::OnScreenResized>(this); }

// The row that it points at is elsewhere now.
void ShopHint::OnScreenResized() {
    if (currentShown) Hide();
}

EntityData* ShopHint::CurrentShown() const { return currentShown; }

void ShopHint::Init(EntityData* kind) {
    // Asking for the kind already shown closes it, so a second tap on a row works as a toggle.
    if (!kind || kind == currentShown) return Hide();
    // A fade-out may still be waiting; left running, it would switch off the hint that is about to
    // appear.
    StopAllRoutines();
    SoaringText::Hide();  // a message about a row stands where this comes
    GetObject().SetActive(true);
    // Going from one hint straight to another, the fade-in has to start from the hidden pose.
    if (currentShown) animator->Play("Hide");
    animator->CrossFadeInFixedTime("Show", FadeInSeconds);
    currentShown = kind;
    // In real time, so the deaf moment doesn't depend on the game's speed.
    openTime = Clock::RealNow() + DeafSeconds;
    ShowContent(*kind);
    // Its height is known only once it has been laid out.
    Delay::Call({this, [this] { Delay::Call({this, [this] { SetPosition(); }}); }});
}

void ShopHint::ShowContent(const EntityData& kind) {
    hintName->SetText(ExLocalization::CapitalLocalize(kind.Name()));
    descriptionItems->Clear();
    // Otherwise a tap would also jump to the kind of an earlier hint.
    showRelated->RemoveAllListeners();

    const auto* yard = dynamic_cast<const EntityYard*>(&kind.SerializedBahaviour());
    // A yard leads to its animal, an animal to its missing yard. Either one takes the place of the
    // lists of products and goods.
    EntityData* related = yard ? yard->UnitType() : MissingYard(kind);
    if (related && yard) ShowRelated(related, animalLink.Get(yard->MaxUnits()));
    else if (related) ShowRelated(related, YardLinkText(kind, *related));
    else ShowProducts(kind);

    goodsItems->Clear();
    if (!related) ShowGoods(kind);
    // Heading and list go together, so an empty list leaves no heading.
    for (SceneObject* part : {&goodsItems->GetObject(), goodsText.Get()}) part->SetActive(goodsItems->Count() > 0);
    const bool hasIcons = descriptionItems->Count() > 0, isListed = hasIcons || goodsItems->Count() > 0;
    descriptionItems->GetObject().SetActive(hasIcons);
    // The related kind also fills an icon tile, but it isn't a product, so the heading stays away.
    produceText->SetActive(hasIcons && !related);
    // What neither makes nor buys anything would have only its name.
    if (!isListed) hintDescription->SetText(Language::Get(kind.Name() + "_info"));
    hintDescription->GetObject().SetActive(related || !isListed);
    showRelated->GetObject().SetActive(related);
}

std::string ShopHint::YardLinkText(const EntityData& animal, const EntityData& yard) const {
    const std::string name = ExLocalization::CapitalLocalize(yard.Name());
    // A yard's state, where there is one, is more telling than the general text that names the
    // yard.
    const std::string state = ShopItem::ShopItemInfo::StateOfParents(*animal.GetData<ComponentShopData>(), name);
    return state.empty() ? yardLink.Get(name) : state;
}

void ShopHint::ShowRelated(EntityData* related, std::string_view text) {
    hintDescription->SetText(text);
    descriptionItems->GetItem<ItemPrefab>(0)->ShowPlain(related);
    showRelated->AddListener({this, [this, kind = Ref(related)] { HideAndShow(*kind); }});
}

void ShopHint::ShowProducts(const EntityData& kind) {
    const auto* queue = kind.GetData<ComponentJobQueueData>();
    if (!queue) return;
    for (int index = 0; const ItemCraftData* recipe : queue->RecipeList) {
        auto* tile = descriptionItems->GetItem<ItemPrefab>(index++);
        // Coins alone say nothing: all houses give some.
        if (recipe->Item.Id() == Item::CoinID()) tile->ShowPlainCount(recipe->Item);
        else tile->ShowPlain(recipe->Item.Data());
    }
}

void ShopHint::ShowGoods(const EntityData& kind) {
    const auto* queue = kind.GetData<ComponentJobQueueData>();
    if (!queue) return;
    // Ids already listed, since several recipes may take the same good. Goods 5, 7 and 5 fill
    // tiles 0 and 1; the third adds nothing, and the size less one stays the next tile's index.
    std::vector<int> shown;
    for (const ItemCraftData* recipe : queue->RecipeList) {
        // A recipe that yields coins is a sale, so its components are what is bought.
        if (recipe->Item.Id() != Item::CoinID()) continue;
        for (const Item& good : recipe->Components)
            if (ExList::AddOnce(shown, good.Id()))
                goodsItems->GetItem<ItemPrefab>(int(shown.size()) - 1)->ShowPlain(good.Data());
    }
}

void ShopHint::SetPosition() {
    if (!useAutoShifting) return;
    const float half = dinamicContainer->Size().y / 2;
    // Moves the container against the hint's own offset, within the margins. With a height of 600
    // and offset (50, 40) the range is -250 to 260: a hint at 100 gives -100, one at 400 gives
    // -400 and is held at -250. If the margins overlap, the upper bound wins, as it is applied
    // last.
    const float y = std::min(std::max(-GetObject().LocalPosition().y, offset.x - half), half - offset.y);
    SceneObject& container = dinamicContainer->GetObject();
    container.SetLocalPosition({container.LocalPosition().x, y, 0});
}

void ShopHint::OnFrame() {
    if (currentShown && Input::PointerWentUp() && Clock::RealNow() > openTime) Hide();
}

void ShopHint::Hide() { Leave(HideSeconds, nullptr); }
void ShopHint::HideAndShow(EntityData& kind) { Leave(JumpSeconds, &kind); }

void ShopHint::Leave(float seconds, EntityData* next) {
    // Cleared at once, not after the fade, so that the same kind can be opened again meanwhile and
    // further releases don't restart the fade.
    currentShown = nullptr;
    StopAllRoutines();
    StartRoutine(FadeOut(seconds, next));
}

Routine ShopHint::FadeOut(float seconds, Ref<EntityData> next) {
    animator->CrossFadeInFixedTime("Hide", FadeOutSeconds);
    // Both waits, 0.5 and 0.4 seconds, are longer than the fade of 0.1, so it ends before the
    // object is switched off.
    co_await Seconds(seconds);
    GetObject().SetActive(false);
    if (next) ShopWindow::Instance()->JumpTo(*next);
}
