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

int RecipePages::GetPageCount(const FeedUIResult& info) {
    int tiles = info.HarvestSprite ? 1 : 0;
    if (const auto& recipes = info.Receipes)
        tiles += int(std::min(std::ranges::find_if(*recipes, IsLocked) - recipes->begin() + 1, std::ssize(*recipes)));
    return (tiles + ItemOnPagesCount() - 1) / ItemOnPagesCount();
}

void RecipePages::Restore(const EntityData& kind) { currentPageNumber = savedPages[kind.id]; }
void RecipePages::Remember(const EntityData& kind) const { savedPages[kind.id] = currentPageNumber; }

FeedUIResult::Recipes RecipePages::RecipesOnPage(const FeedUIResult& info) {
    if (!info.Receipes) return {};  // the basket alone must not make it forget the page of the recipes
    currentPageNumber = std::clamp(GetPageCount(info) - 1, 0, currentPageNumber);

    FeedUIResult::Recipes shown;
    const int size = ItemOnPagesCount();
    for (const auto* recipe : *info.Receipes | std::views::drop(size * currentPageNumber) | std::views::take(size)) {
        const bool endsPage = info.HideHighLevelItems && IsLocked(recipe);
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
        pagesIndicators->GetItem<SpriteToggle>(page, true)->SetActive(page == currentPageNumber);
    nextArrowImage->GetObject().SetLocalScale({currentPageNumber < pageNumber - 1 ? 1 : -1, 1, 1});
}

Button& RecipePages::NextButton() const { return *nextPageButton; }
