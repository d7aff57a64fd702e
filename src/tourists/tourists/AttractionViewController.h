#pragma once

#include "entities/producers/ProducerViewController.h"

// The view part of producers that entertain: one animator runs while they work.
class AttractionViewController : public ProducerViewController {
    OBJECT(AttractionViewController, ProducerViewController)
public:
    void OnLoaded() override;

private:
    Ref<Animator> anim;
    bool useBubble = true;  // for authors: the bubble is always there
};
