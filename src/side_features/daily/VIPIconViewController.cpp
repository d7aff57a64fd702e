/*
 * Each enabling sets the switcher to 1 if the subscription booster is unlocked, else to 0.
 */
#include "side_features/daily/VIPIconViewController.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(VIPIconViewController, _mode)

void VIPIconViewController::OnEnable() { _mode->SetMode(int(VIP::BoosterIsUnlocked(BoosterType::Subscribtion))); }
