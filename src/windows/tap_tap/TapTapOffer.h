#pragma once

#include "engine/scene/Component.h"

class ComponentJobQueueData;

// The button of the progress window that calls the tap panel. Once called, the panel serves whichever queue
// that window turns to, and leaves with it.
class TapTapOffer : public Component {
    OBJECT(TapTapOffer, Component)
public:
    // None hides the button.
    void Offer(ComponentJobQueueData* queue);
    // The button stays as it is, for the window that is leaving.
    void Withdraw();

    void OnWake() override;

private:
    void OnClick();
    void DismissPanel();

    Ref<ComponentJobQueueData> offered;
};
