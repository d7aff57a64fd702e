/*
 * Writes a save's level, gems and coins into three texts, as the strings that the save holds,
 * without parsing them.
 */
#include "online/profiles/UIStatsInfo.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "online/remote/Profile.h"

FIELDS(UIStatsInfo, levelText, gemText, coinText)

void UIStatsInfo::Init(const Save& save) { Init(save.level, save.gem, save.coin); }

void UIStatsInfo::Init(std::string_view levelStr, std::string_view gemStr, std::string_view coinStr) {
    levelText->SetText(levelStr);
    gemText->SetText(gemStr);
    coinText->SetText(coinStr);
}
