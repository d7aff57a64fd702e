/*
 * Splits a window's recipes into pages and draws the page indicators. The page is remembered by
 * the kind's id, so entities of one kind share it. RecipesOnPage brings the current page into
 * range, and UpdatePageIndicators relies on that when it marks the page.
 */
#include "windows/recipes/RecipePages.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "state/entities/EntityData.h"
#include "state/player/Player.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/SpriteToggle.h"

FIELDS(RecipePages, pagesIndicators, nextPageButton, nextArrowImage)

static bool IsLocked(const ItemCraftData* recipe) { return recipe->Level > Player::Current()->Level(); }

int RecipePages::ItemOnPagesCount() { return Screen::Size().x > Screen::Size().y ? 5 : 4; }

// Counts up to and including the first locked recipe, then rounds up. Without a basket and with
// five to a page, twelve recipes of which the seventh is the first locked give 7 tiles and (7 + 4)
// / 5 = 2 pages.
static int PagesFor(const FeedUIResult::Recipes& recipes, bool withBasket) {
    const auto toFirstLocked = std::ranges::find_if(recipes, IsLocked) - recipes.begin() + 1;
    const int tiles = int(std::min(toFirstLocked, std::ssize(recipes))) + withBasket;
    return (tiles + RecipePages::ItemOnPagesCount() - 1) / RecipePages::ItemOnPagesCount();
}

int RecipePages::GetPageCount(const FeedUIResult& info) {
    return PagesFor(info.Receipes.value_or(FeedUIResult::Recipes()), info.HarvestSprite);
}

void RecipePages::Restore(const EntityData& kind) { currentPageNumber = savedPages[kind.id]; }
void RecipePages::Remember(const EntityData& kind) const { savedPages[kind.id] = currentPageNumber; }

FeedUIResult::Recipes RecipePages::RecipesOnPage(const FeedUIResult::Recipes& recipes, const FeedUIResult& info) {
    // The current page is the upper limit here: a last page of 1 and a current one of 3 give 1. An
    // empty list without a basket gives -1, which is raised to 0.
    currentPageNumber = std::clamp(PagesFor(recipes, info.HarvestSprite) - 1, 0, currentPageNumber);

    FeedUIResult::Recipes shown;
    const int size = ItemOnPagesCount();
    for (const auto* recipe : recipes | std::views::drop(size * currentPageNumber) | std::views::take(size)) {
        const bool endsPage = info.HideHighLevelItems && IsLocked(recipe);
        // The locked recipe that ends a page is still shown if the page would otherwise be empty,
        // or from minLevelShowNext on.
        if (!endsPage || shown.empty() || Player::Current()->Level() >= minLevelShowNext) shown.push_back(recipe);
        if (endsPage) break;
    }
    return shown;
}

void RecipePages::UpdatePageIndicators(const FeedUIResult& info) {
    pageNumber = GetPageCount(info);
    SetShown(true);
    if (!HasSeveral()) return;

    pagesIndicators->Clear();
    for (int page = 0; page < pageNumber; ++page)
        pagesIndicators->GetItem<SpriteToggle>(page)->SetActive(page == currentPageNumber);
    // Mirrored on the last page, to point back.
    nextArrowImage->GetObject().SetLocalScale({currentPageNumber < pageNumber - 1 ? 1 : -1, 1, 1});
}

Button& RecipePages::NextButton() const { return *nextPageButton; }
