/*
 * Shrinks its part of the interface while a banner shows and restores it afterwards, following the
 * banner manager's events.
 */
#include "services/ads/UIBannerSpace.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "services/ads/BannersVostek.h"

FIELDS(UIBannerSpace)

// A desktop's screen is looked at from farther away, so its pixels are no smaller than the unit.
float UIBannerSpace::ToUnits(float length) {
    // At 320 dpi and a canvas scale of 2, a length of 50 is 100 pixels, or 50 units. At 96 dpi the
    // factor stays 1.
    return length * std::max(Screen::Dpi() / 160, 1.f) / Canvas::ScaleFactor();
}

void UIBannerSpace::OnStart() {
    // The value is static and would otherwise outlast the object that set it.
    covered = 0;
    BannersVostek::OnShown.Add<&UIBannerSpace::MakeSpace>(this);
    BannersVostek::OnHidden.Add<&UIBannerSpace::MakeNormal>(this);
}

void UIBannerSpace::MakeSpace(float height) {
    const float taken = ToUnits(height);
    covered = taken * Canvas::ScaleFactor();
    Frame& frame = Frame::Of(GetObject());
    frame.SetSizeDelta({0, -taken});
    // With a centred pivot, shrinking takes half from each edge. Moving down by the other half
    // keeps the lower edge in place.
    frame.SetAnchoredPosition({0, -taken / 2});
}

void UIBannerSpace::MakeNormal() {
    covered = 0;
    Frame& frame = Frame::Of(GetObject());
    frame.SetSizeDelta({0, 0});
    frame.SetAnchoredPosition({0, 0});
}
