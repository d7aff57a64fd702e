/*
 * Tries out the small helpers for lists, numbers, texts, versions, locks, dialogs and geometry,
 * chiefly at their edges: empty lists, indices out of range, broken escapes, points on a border.
 * The tests are independent of each other and compare results with worked values. Where a helper
 * reports through an event, a local object subscribes to it first and is examined afterwards.
 */
#include "core/ExIcons.h"
#include "core/GameVersion.h"
#include "core/Messages.h"
#include "core/UnlockCondition.h"
#include "core/collections/ExDictionary.h"
#include "core/collections/ExList.h"
#include "core/geometry/ExBounds.h"
#include "core/geometry/ExCollider.h"
#include "core/geometry/ExSprites.h"
#include "core/text/ShortNumbers.h"
#include "core/text/StringUtils.h"
#include "engine/draw/Sprite.h"
#include "support/GameTest.h"

using Helpers = GameTest;
using testing::ElementsAre;

TEST_F(Helpers, ListsGiveTheFallbackForWhatIsMissing) {
    const std::vector<int> list{4, 9, 4, 7}, empty;
    const std::vector<std::vector<int>> grid{{1, 2}, {3, 4}};
    using namespace ExList;
    // The fallback 5 occurs in none of the lists, so it cannot be mistaken for an element. The
    // grid is asked once for a missing row and once for a missing column.
    EXPECT_THAT((std::array{Get(list, -1, 5), Get(list, 4, 5), Get(grid, 2, 0, 5), Get(grid, 0, 2, 5), First(empty, 5),
                            GetClamped(empty, 0, 5), GetRandom(empty, 5), GetNext(empty, 1, 5), GetPrev(empty, 1, 5),
                            ExDictionary::GetOrDefault(std::map<int, int>(), 1, 5)}),
                testing::Each(5));
    // The 4 stands at indices 0 and 2 and the answer is 2, so a search by value finds the last
    // match. First with std::greater picks the largest element, 9, and the clamped index 9 lands
    // on the final 7.
    EXPECT_THAT((std::array{Get(grid, 1, 0, 5), GetClamped(list, 9), First(list, std::greater()), IndexOf(list, 4),
                            IndexOf(list, [](int n) { return n > 8; })}),
                ElementsAre(3, 7, 9, 2, 1));
    const std::array ring{1, 2, 3};
    // Both directions wrap around the ends. For the unknown 8, GetNext starts at the first element
    // and GetPrev at the last.
    EXPECT_THAT((std::array{GetNext(ring, 3), GetNext(ring, 8), GetPrev(ring, 1), GetPrev(ring, 8), GetPrev(ring, 3)}),
                ElementsAre(1, 1, 3, 3, 2));
}

TEST_F(Helpers, ShufflingReachesEveryOrderAlike) {
    std::map<std::vector<int>, int> seen;
    for (int i = 0; i < 1200; ++i) {
        std::vector list{1, 2, 3};
        ++seen[ExList::Shuffle(list)];
    }
    // Three elements have 6 orders, so 1200 rounds should give about 200 of each. The standard
    // deviation is near 13, which leaves the tolerance of 50 at almost four deviations.
    EXPECT_EQ(seen.size(), 6u);
    for (auto& [order, count] : seen) EXPECT_NEAR(count, 200, 50);
}

TEST_F(Helpers, LongNumbersAreCutToThreeDigits) {
    const std::pair<double, const char*> cases[] = {
        {-4, "0"},         {0.9, "0"},        {NAN, "0"},      {9999.9, "9999"},  {10'000, "10K"}, {12'399, "12.3K"},
        {123'456, "123K"}, {999'999, "999K"}, {1.5e6, "1.5M"}, {1.05e9, "1.05B"}, {1e15, "???"},   {1e308, "???"}};
    for (auto [number, text] : cases) EXPECT_EQ(ToStringShortened(number), text);
}

TEST_F(Helpers, TheRuleOfShortNumbersIsAuthored) {
    // With a minimum of 0, shortening begins as soon as a unit fits, so 1150 is 1.15k. A million
    // would need a second unit, which this list lacks.
    Data("settings/ShortNumbers.json", R"({ "Minimum": 0, "Units": ["k"] })");
    for (auto [number, text] : {std::pair{999., "999"}, {1150, "1.15k"}, {1e6, "???"}})
        EXPECT_EQ(ToStringShortened(number), text);
}

TEST_F(Helpers, TextsAreEscapedDigestedAndUnescaped) {
    using namespace StringUtils;
    // Escaping works on UTF-8 bytes, so the one letter я becomes the two escapes %D1 and %8F.
    EXPECT_EQ(EscapeURL("a b+c&я~\n"), "a%20b%2Bc%26%D1%8F~%0A");
    // The pieces are digested as if joined, here as "abc".
    EXPECT_EQ(Md5Sum("a", "bc"), "900150983cd24fb0d6963f7d28e17f72");
    // The two halves of a surrogate pair merge into one character, a lone half becomes U+FFFD, and
    // escapes with too few or wrong digits stay as written.
    EXPECT_EQ(UnicodeToCharacter("\\u042f\\U0041 \\ud83c\\udf5e \\ud83c! \\u12 \\uZZZZ\\u00"),
              "ЯA 🍞 \uFFFD! \\u12 \\uZZZZ\\u00");
}

TEST_F(Helpers, VersionsCompareByTheirNumbers) {
    // Compared as text, "1.10" would come before "1.9".
    EXPECT_GT(GameVersion::Parse("1.10"), GameVersion::Parse("1.9"));
    // Two numbers are read and the rest is ignored. A missing second number is 0, and a text that
    // does not begin with a digit gives 0.0.
    for (auto [text, read] : {std::pair{"2.3.4", "2.3"}, {"7", "7.0"}, {"1.2b", "1.2"}, {"v1.2", "0.0"}, {"", "0.0"}})
        EXPECT_EQ(ToText(GameVersion::Parse(text)), read);
}

TEST_F(Helpers, ALockStaysOpenAndTellsWheneverItIsTried) {
    struct Lock : UnlockCondition {
        // Adds 1 for each check that was asked to show a message, then returns whether the
        // condition is met.
        bool CheckUnlocked(bool showMessage) override { return messages += showMessage, met; }
        void Count() { ++told; }
        bool met = false;
        int messages = 0, told = 0;
    } lock;
    lock.OnUnlocked.Add<&Lock::Count>(&lock);
    lock.TryUnlock();
    EXPECT_FALSE(lock.IsUnlocked(true));
    // Once found open, the lock no longer depends on the condition, which is why met can go back
    // to false below. IsUnlocked opens it silently; each later TryUnlock tells the subscribers
    // again, making two.
    lock.met = true;
    EXPECT_TRUE(lock.IsUnlocked());
    EXPECT_EQ(lock.told, 0);
    lock.met = false;
    lock.TryUnlock();
    lock.TryUnlock();
    EXPECT_EQ(std::pair(lock.messages, lock.told), std::pair(1, 2));
}

TEST_F(Helpers, AQueuedDialogKeepsItsIcons) {
    struct Price : ILabeledIcon {
        Sprite* Icon() const override { return ExIcons::GetSprite(Icons::time); }
        std::string Label() const override { return "5"; }
    };
    struct Window : Object {
        void Take(const DialogRequest& given) { request = given; }
        DialogRequest request;
    } window;
    Messages::OnDialogRequested.Add<&Window::Take>(&window);
    // The vector of prices is a temporary that is gone after this statement, while the icons are
    // read from the stored request below. They must therefore not depend on the vector.
    Messages::ShowDialogQueued("Title", nullptr, "Text", ToLabeledIcons(std::vector<Price>(1)), {"", "No"});
    EXPECT_TRUE(window.request.queued);
    EXPECT_EQ(window.request.buttons.at(1).text, "No");
    EXPECT_EQ(window.request.icons.at(0)->Icon(), Sprite::Find("shared_time"));
}

TEST_F(Helpers, PositionsSnapToTheGridAndFollowLines) {
    using namespace ExVectors;
    // The three flags choose the axes: y has false and keeps 0.3, while x moves to a half and z to
    // a whole number.
    EXPECT_EQ(Snap({-0.2f, 0.3f, 2.5f}, {2.1f, 1, 2}, true, false, true), Vector3(-0.5f, 0.3f, 2));
    const std::array<Vector3, 3> line{{{0, 0, 0}, {2, 0, 0}, {2, 0, 8}}};
    // Each segment gets the same share of the way, whatever its length: 0.75 of two segments is
    // 1.5, the middle of the second, so z is 4. Going by length would give 5.5.
    EXPECT_EQ(ExVectors::Lerp(line, 0.75f), Vector3(2, 0, 4));
    EXPECT_EQ(ExVectors::Lerp(line, 5), line[2]);
    // A single point has no segment to walk along and is itself the answer.
    EXPECT_EQ(ExVectors::Lerp(std::span(line).last(1), 0.5f), line[2]);
    EXPECT_EQ(SerializeXZ({0.1f, 5, -2}).ToJson(), R"({"x":0.1,"z":-2.0})");
    EXPECT_EQ(DeserializeAsVector3(JsonObject::FromJson(R"({"x":0.1,"z":-2})")), Vector3(0.1f, 0, -2));
}

TEST_F(Helpers, RandomPointsLieInTheirBox) {
    const Bounds box{{5, 1, -5}, {2, 4, 6}};
    for (int i = 0; i < 50; ++i) {
        EXPECT_TRUE(box.Contains(ExBounds::GetRandomPoint(box)));
        EXPECT_EQ(ExBounds::GetRandomPoint(box, true).y, 1);
    }
    // The second vector is the full size, so x runs from 4 to 6 with both borders included. Height
    // is ignored, as y = 99 shows.
    EXPECT_TRUE(ExCollider::IsInside({6, 99, -8}, box));
    EXPECT_FALSE(ExCollider::IsInside({6.1f, 1, -5}, box));
}

TEST_F(Helpers, SpriteCoordinatesAreInsetOrTrimmed) {
    Owned<Texture> texture = Make<Texture>(Vector2Int(16, 8));
    Sprite sprite(*texture, {4, 0, 8, 8});
    // The sprite covers u from 0.25 to 0.75. An inset of 2 of 16 pixels takes 0.125 off each side,
    // and 1 of 8 pixels does the same for v.
    EXPECT_EQ(ExSprites::UVs(&sprite, Vector2(2, 1)), (Rect{0.375f, 0.125f, 0.25f, 0.75f}));
    EXPECT_EQ(ExSprites::UVs(nullptr, true), Rect());

    const Sprite& cross = Sprite::Get("shared_cancel");
    Rect trimmed = ExSprites::UVs(&cross, true);
    EXPECT_TRUE(cross.Uv().Contains(trimmed.Min()) && cross.Uv().Contains(trimmed.Max()));
}
