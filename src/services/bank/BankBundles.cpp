#include "services/bank/BankBundles.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"

FIELDS(BankBundles, savedList)

std::span<const Owned<VirtualGood>> BankBundles::list() {
    if (!instance) return {};
    return instance->savedList;
}

VirtualGood* BankBundles::getByTag(std::string_view tag) {
    for (VirtualGood* good : list())
        if (good && good->Tag == tag) return good;
    return nullptr;
}

VirtualGood* BankBundles::getBySKU(std::string_view sku) {
    for (VirtualGood* good : list())
        if (good && good->ShopTag() == sku) return good;
    return nullptr;
}

void BankBundles::ShowUnavailable() {
    constexpr float seconds = 2.5f;
    Messages::Show(Language::Get("bank_unavailable"), seconds);
}
