#pragma once

#include "engine/scene/Component.h"
#include "windows/recipes/FeedUIResult.h"

namespace Engine {
class Button;
class Image;
}
class EntityData;
class GUIList;

// Which of a window's recipes are on show. Its object, the dots and the button, is seen only with several pages.
class RecipePages : public Component {
    OBJECT(RecipePages, Component)
public:
    // Below this level a locked recipe is shown only as the first of its page.
    static constexpr int minLevelShowNext = 4;

    static int ItemOnPagesCount();
    // For the recipes up to the first locked one, and the basket.
    static int GetPageCount(const FeedUIResult& info);

    // Each kind of producer opens at the page that it was left on.
    void Restore(const EntityData& kind);
    void Remember(const EntityData& kind) const;

    // A page that lies past the last, as after the screen has turned, becomes the last.
    FeedUIResult::Recipes RecipesOnPage(const FeedUIResult::Recipes& recipes, const FeedUIResult& info);
    void UpdatePageIndicators(const FeedUIResult& info);
    // After the last comes the first.
    void Advance() { currentPageNumber = (currentPageNumber + 1) % std::max(pageNumber, 1); }

    bool HasSeveral() const { return pageNumber > 1; }
    void SetShown(bool shown) { GetObject().SetActive(shown && HasSeveral()); }
    Button& NextButton() const;

private:
    static inline std::unordered_map<int, int> savedPages;  // by the id of the entity kind

    Ref<GUIList> pagesIndicators;  // of SpriteToggles
    Ref<Button> nextPageButton;
    Ref<Image> nextArrowImage;

    int currentPageNumber = 0, pageNumber = 0;
};
