#pragma once

#include "camera/bubbles/Bubble.h"
#include "camera/bubbles/BubbleKey.h"
#include "core/data/CustomEnumDictionary.h"
#include "core/formulas/Expression.h"

namespace Engine {
class Sprite;
}
class BubbleNode;
class IObjectGetter;
struct Icons;

// The service behind all bubbles: it finds anchors, keeps the templates, and knows the arc and the scale.
class Bubbles : public Component {
    OBJECT(Bubbles, Component)
public:
    // Only for passing: an anchor, or the object whose anchor is meant. With null of either, nothing happens.
    class Anchor {
    public:
        Anchor(BubbleNode* node) : node(node) {}
        Anchor(SceneObject* root) : node(GetBubbleNode(root)) {}
        template <class T> Anchor(const Ref<T>& target) : Anchor(target.Get()) {}

    private:
        friend class Bubbles;
        BubbleNode* node;
    };

    static constexpr std::string_view BubbleNodeName = "bubble node";
    // Asked for every shown group in every frame.
    static inline Event<float&> ModifyBubbleScale;

    static Bubbles* Instance();
    static float GetBubblesScale();
    static BubblePose CalculateBubblePosition(int index, int count);

    // The child "bubble node", which a template may bring along; else it is made, that far from the root in the world.
    static BubbleNode* GetBubbleNode(SceneObject* root, Vector3 offset);
    // These two give null without the service. What knows its height gets the anchor just above that.
    static BubbleNode* GetBubbleNode(SceneObject* root);
    static BubbleNode* GetBubbleNode(const IObjectGetter& getter);

    // The template of a type, or the one of exactly that class.
    template <class T = Bubble> static T* GetPrefab(const BubbleType& type) {
        return dynamic_cast<T*>(FindPrefab(type));
    }
    template <class T> static T* GetPrefab() { return static_cast<T*>(FindPrefab(T::StaticType())); }
    // A copy that stands in no group yet; null without a template.
    template <std::derived_from<Bubble> T> static T* BPrefab(const T* original) {
        return original ? &Instantiate(*original) : nullptr;
    }
    template <class T = Bubble> static T* BPrefab(const BubbleType& type) { return BPrefab(GetPrefab<T>(type)); }
    template <class T> static T* BPrefab() { return BPrefab(GetPrefab<T>()); }
    template <class T = Bubble> static T* BPrefab(const SceneObject* original) {
        return original ? &Instantiate(*original).GetOrAddComponent<T>() : nullptr;
    }
    static Sprite* GetSprite(const Icons& icon);

    // Puts the bubbles into a new group, in place of the one with that key.
    static BubbleGroup* ShowCustom(Anchor anchor, const BubbleKey& key, const std::vector<Bubble*>& bubbles);
    static BubbleGroup* ShowCustom(Anchor anchor, const std::vector<Bubble*>& bubbles);
    static BubbleGroup* Get(Anchor anchor, const BubbleKey& key);
    // From right to left, of the shown group or of all.
    template <class T> static std::vector<T*> GetBubbles(Anchor anchor, bool onlyVisible = true) {
        std::vector<T*> found;
        for (Bubble* bubble : AllBubbles(anchor, onlyVisible))
            if (T* fitting = dynamic_cast<T*>(bubble)) found.push_back(fitting);
        return found;
    }

    // Without a key, the group that is shown.
    static void Hide(Anchor anchor);
    static void Hide(Anchor anchor, const BubbleKey& key, float time = 0);
    static void Hide(BubbleGroup* group, float time = 0);
    static void HideAll(Anchor anchor);
    static void StopNodeRoutines(Anchor anchor);

    void OnWake() override;

private:
    static Bubble* FindPrefab(const BubbleType& type);
    static Bubble* FindPrefab(const TypeInfo& type);
    static std::vector<Bubble*> AllBubbles(Anchor anchor, bool onlyVisible);
    void CachePrefabs();
    BubblePose Evaluate(int index, int count) const;
    void OnUIVisibilityChanged(const std::string& part, bool isVisible);

    static inline Ref<Bubbles> instance;

    // Of bubble i of C; the others know the first one's result as "pos".
    Expression bubblePos = "i - ( C - 1 ) * 0.5";
    Expression bubbleX = "sin(pos * PI/9) * 2", bubbleY = "(cos(pos * PI/9) - 1) * 2", bubbleRotation = "pos * 20";
    float BubbleScale = 1;
    Vector3 defaultBubbleNodePosition{0, 2.65f, 0};
    CustomEnumDictionary<BubbleType, Bubble> bubblesByEnum;
    std::vector<Ref<Bubble>> prefabs;
    std::string guiGroup = "Bubbles";  // the part of the interface with which all bubbles hide

    std::map<std::pair<int, int>, BubblePose> cachedBubblePositions;
    std::optional<std::map<const TypeInfo*, Ref<Bubble>>> prefabsByClass;
};
