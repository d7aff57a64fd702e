#pragma once

#include "engine/object/Enum.h"

// Data and preferences use the names. A number, once given, stays. ZH is simplified Chinese, TW traditional.
enum class LanguageCode {
    N = 0,
    DE = 34,
    EN = 44,
    EN_US = 45,
    ES = 60,
    FR = 85,
    IT = 110,
    JA = 114,
    KO = 122,
    PL = 143,
    PT = 147,
    RU = 154,
    TR = 180,
    UK = 186,
    ZH = 196,
    TW = 197,
};
ENUM(LanguageCode, N, DE, EN, EN_US, ES, FR, IT, JA, KO, PL, PT, RU, TR, UK, ZH, TW)
