#pragma once

#include "engine/scene/Component.h"
#include "ui/requests/GUIController.h"
#include "windows/parts/ShownPrice.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class EntityData;

// The part of the progress window that ends the running jobs of many queues: at a discount, or for a video when one is
// ready. It is seen while more than one is busy, and its buttons close the window.
class MassSpeedUpOffer : public Component {
    OBJECT(MassSpeedUpOffer, Component)
public:
    using Queues = GUIController::Jobs;

    // False when the player can't pay.
    static bool TrySpeedUp(const Queues& queues, bool forceFree);

    // Gives those that the offer covers: a video serves only the first few.
    const Queues& Offer(Queues asked);
    // It keeps its look, for a window that is leaving.
    void Withdraw() { queues.clear(); }
    void ShowKind(const EntityData& kind);
    // With every second, since the jobs end unheard.
    void Refresh();

    void OnWake() override;

private:
    void OnPayClick();
    void OnVideoClick();
    void SpeedUp(const Queues& chosen, bool isFree) const;
    void CloseWindow();

    Ref<Image> massSpeedupIcon;
    Ref<Text> massSpeedupCount;
    Ref<Button> massSpeedUpButton, videoSpeedUpButton;
    Ref<SceneObject> massPriceIcon;
    Ref<Text> massPriceText;
    Ref<Text> labelOffText;  // shown and hidden by its parent
    std::string massSpeedupEffect = "castSuccess";
    int maxAddSpeedup = 7;  // the most queues for one video

    Queues queues;
    bool byVideo = false;
    ShownPrice shownPrice{0.01};
};
