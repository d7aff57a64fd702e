/*
 * Builds scene objects from JSON text and checks the result: copies, templates that build on other
 * templates, mistakes in the data, access to members by name, and whole scenes. The sample classes
 * register their fields, methods and constants through macros, and the JSON in the tests addresses
 * them by those names. Data puts a text under a path where templates and scenes are looked up, and
 * Build turns a text into live objects. Lamp has one member for each way a copy can treat what it
 * points to.
 */
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Templates.h"
#include "support/GameTest.h"

namespace sample {

// A plain interface without the OBJECT macro, to show that type queries also work for a base that
// is not registered.
struct IShiny {
    virtual ~IShiny() = default;
};

enum class Size { Small, Large };
ENUM(Size, Small, Large)

struct Link {
    RECORD(Link)
    Ref<SceneObject> to;
    Size size = Size::Small;
};
FIELDS(Link, to, size)

class Effect : public Object {
    OBJECT(Effect, Object)
public:
    int strength = 1;
};
FIELDS(Effect, strength)

class Lamp : public Component {
    OBJECT(Lamp, Component)
public:
    static constexpr std::string_view Label = "A lamp";
    void OnLoaded() override { ++loads; }
    // Keeps the count of loads seen at waking: 1 means that OnLoaded ran before OnWake, and ran
    // once.
    void OnWake() override { loadsAtWake = loads; }

    int power = 1, loads = 0, loadsAtWake = 0;
    Color color;
    Ref<Lamp> other;
    std::vector<Link> links;
    Owned<Effect> own;
    Ref<Effect> shared;

private:
    int Raise(int by) { return power += by; }
};
// loads and loadsAtWake are left out, so they are no members that the JSON could set.
FIELDS(Lamp, power, color, other, links, own, shared)
METHODS(Lamp, Raise)
CONSTANTS(Lamp, Label)

class Lantern : public Lamp, public IShiny {
    OBJECT(Lantern, Lamp)
};
FIELDS(Lantern)

}

using namespace sample;
using TemplateTest = GameTest;

TEST_F(TemplateTest, CopiesPointIntoThemselvesAndShareOnlyWhatIsReferenced) {
    Data("templates/Outside.json", "{}");
    Lamp& first = Build<Lamp>(R"({
        "parts": [{"is": "sample::Lamp", "other": "#bulb", "own": {"strength": 3}, "shared": {"strength": 4},
                   "links": [{"to": "#arm", "size": "Large"}, {"to": "Outside"}]}],
        "children": [{"name": "arm", "children": [{"name": "bulb", "parts": ["sample::Lamp"]}]}]})");
    Lamp& second = Instantiate(first);

    // A name with # is looked up inside the object itself, so the copy must point to its own bulb
    // and not to the first one's.
    EXPECT_EQ(&second.other->GetObject(), second.GetObject().FindChild("arm/bulb"));
    EXPECT_EQ(second.links[0].to, second.GetObject().FindChild("arm"));
    EXPECT_EQ(second.links[0].size, Size::Large);
    // Without the # the name means a template, which lies outside the copied object and therefore
    // stays the same one.
    EXPECT_EQ(second.links[1].to, Templates::Find("Outside"));
    // What is Owned is duplicated along with its values, while a Ref to an Effect still leads to
    // the same object.
    EXPECT_NE(second.own.Get(), first.own.Get());
    EXPECT_EQ(second.own->strength, 3);
    EXPECT_EQ(second.shared, first.shared);
    EXPECT_EQ(second.loadsAtWake, 1);
    EXPECT_EQ(Templates::Find("Built1")->GetComponent<Lamp>()->loadsAtWake, 0) << "a template never wakes";
}

TEST_F(TemplateTest, BuildsOnAnotherAndChangesWhatDiffers) {
    Data("templates/Post.json", R"({
        "layer": "UI", "parts": [{"is": "sample::Lamp", "power": 5, "other": "#bulb"}],
        "children": [{"name": "arm", "children": [{"name": "bulb", "parts": ["sample::Lamp"]}]}, {"name": "sign"}]})");
    SceneObject& street = Build(R"({"children": [{
        "use": "Post", // comments and trailing commas are fine
        "parts": [{"is": "sample::Lantern", "color": "#ff0000"}],
        "remove": ["sign"],
        "set": {"bulb/sample::Lamp.power": 7, "arm.active": false},
        "children": [{"name": "arm/bulb", "position": [1, 2, 3], "children": [{"name": "moth"}]}],
    }]})");

    SceneObject& post = *street.FindChild("Post");
    // The Lantern is a Lamp, so it takes the place of the base's Lamp instead of joining it: power
    // 5 and the link to the bulb remain, and the colour is added.
    ASSERT_EQ(post.Components().size(), 1u);
    Lantern& lantern = *post.GetComponent<Lantern>();
    EXPECT_EQ(lantern.power, 5);
    EXPECT_EQ(lantern.color, Color(1, 0, 0));
    // The path in "set" starts at the object that uses the template, and it reaches a part through
    // its class name.
    EXPECT_EQ(lantern.other->power, 7);
    // A child named by a path changes the existing bulb; its own new child, the moth, is added and
    // takes the layer of the Post.
    EXPECT_EQ(lantern.other->GetObject().Position(), Vector3(1, 2, 3));
    EXPECT_FALSE(lantern.other->IsActiveAndEnabled());
    EXPECT_EQ(post.FindChild("arm/bulb/moth")->GetLayer(), Layer::UI);
    EXPECT_FALSE(post.FindChild("sign"));
}

TEST_F(TemplateTest, EachMistakeIsOneErrorWithItsPlaceAndTheRestLoads) {
    Data("templates/Loop.json", "{\n\"use\": \"Loop\"}");
    Data("templates/Broken.json", "{\n\"name\" 1}");
    const std::pair<const char*, const char*> cases[] = {
        {R"({"parts": ["Nothing"]})", ".json:2: unknown class \"Nothing\""},
        {R"({"parts": ["sample::Effect"]})", ".json:2: sample::Effect is no Component"},
        {R"({"parts": [{"is": "sample::Lamp", "powr": 1}]})", ".json:2: sample::Lamp has no member \"powr\""},
        {R"({"parts": [{"is": "sample::Lamp", "power": "much"}]})", ".json:2: \"much\" is no int"},
        {R"({"parts": [{"is": "sample::Lamp", "other": "#gone"}]})", ".json:2: there is no sample::Lamp \"#gone\""},
        {R"({"set": {"gone.active": false}})", ".json:2: \"gone.active\" leads to nothing"},
        {R"({"use": "../scenes/Game"})", ".json:2: there is no template"},
        {R"({"use": "Loop"})", "data/templates/Loop.json:2: the template \"Loop\" builds on itself"},
        {R"({"use": "Broken"})", "data/templates/Broken.json:2: expected a colon"},
    };
    for (auto [child, error] : cases) {
        SceneObject& root = Build(Format("{\"children\": [\n{0},\n{\"name\": \"last\", \"scale\": 2}]}", child));
        EXPECT_TRUE(TookOneError(error));
        // The sibling after the mistake must still load; a single number as scale counts for all
        // three axes.
        EXPECT_EQ(root.FindChild("last")->LocalScale(), Vector3(2));
    }
}

TEST_F(TemplateTest, ClassesAnswerByName) {
    const TypeInfo& type = *Types::Find("sample::Lantern");
    EXPECT_TRUE(type.IsA<IShiny>());
    EXPECT_FALSE(Lamp::StaticType().IsA<IShiny>());
    EXPECT_THAT(Types::DerivedFrom<IShiny>(), testing::ElementsAre(&type));
    EXPECT_EQ(type.FindConstant("Label"), "A lamp");
    // The class is registered already, and registering it a second time throws.
    EXPECT_THROW(TypeRegistration{type}, std::logic_error);

    Component& lantern = *SceneObject::Create("lantern").AddComponent(type);
    CallArgument answer;
    // The int64_t fits the int parameter, and the method is inherited from Lamp: power goes from 1
    // to 3.
    EXPECT_TRUE(CallByName(lantern, "Raise", std::array{CallArgument(int64_t(2))}, &answer));
    EXPECT_EQ(std::get<int64_t>(answer), 3);
    EXPECT_EQ(std::get<int64_t>(*ReadByName(lantern, "power")), 3);
    EXPECT_FALSE(CallByName(lantern, "Raise", std::array{CallArgument("two")}));
    EXPECT_TRUE(TookOneError("don't fit"));
}

TEST_F(TemplateTest, ScenesLoadBesideEachOtherAndWhatIsKeptOutlivesThem) {
    for (auto name : {"A", "B"})
        Data(Format("scenes/{0}.json", name), R"({"children": [{"name": "x"}, {"name": "y"}]})");
    Scenes::Load("A");
    Scenes::Load("B", Scenes::Mode::Additive);
    Ref<SceneObject> kept = Scenes::FindObject("A/x"), lost = Scenes::FindObject("B/y");
    // Loading B beside A leaves A as the scene that receives new objects.
    EXPECT_EQ(SceneObject::Create("new").LogName(), "A/new");
    EXPECT_FALSE(lost->Parent());

    Scenes::KeepAcrossScenes(*kept);
    // This replaces both scenes, even though A itself is loaded again. The kept object has left
    // its scene by then and survives, while y goes with B.
    Scenes::Load("A");
    EXPECT_TRUE(kept);
    EXPECT_FALSE(lost);
    EXPECT_FALSE(Scenes::IsLoaded("B"));
}

TEST_F(TemplateTest, ASceneThatIsReadOverFramesComesAllAtOnceOrNotAtAll) {
    Data("scenes/Old.json", "{}");
    Data("scenes/New.json",
         R"({"children": [{"name": "x", "tag": "a", "scale": 2}, {"name": "y", "tag": "b", "scale": 3}]})");
    Scenes::Load("Old");
    // The temporary Routine is destroyed at the end of the statement, after one step, and must
    // leave Old as it was.
    Scenes::LoadOverFrames("New", Scenes::Mode::Single).Step();  // and given up

    // This load is begun before the next one and finished after it, so New is already there when
    // its turn comes.
    Routine twin = Scenes::LoadOverFrames("New", Scenes::Mode::Additive);
    twin.Step();
    std::vector<float> shares;
    // While Step returns true the old scene must stay whole and nothing of the new one may be
    // found; the change happens in the step that returns false.
    for (Routine load =
             Scenes::LoadOverFrames("New", Scenes::Mode::Single, [&](float share) { shares.push_back(share); });
         load.Step();)
        EXPECT_TRUE(Scenes::IsLoaded("Old") && !Scenes::IsLoaded("New") && !Scenes::FindByTag("a"));
    EXPECT_TRUE(shares.size() > 2 && std::ranges::is_sorted(shares) && shares.back() == 1);
    EXPECT_FALSE(Scenes::IsLoaded("Old"));
    EXPECT_EQ(Scenes::FindByTag("b")->LocalScale().x, 3);

    while (twin.Step()) {
    }
    Scenes::Unload("New");
    EXPECT_FALSE(Scenes::IsLoaded("New")) << "it was added twice";
}
