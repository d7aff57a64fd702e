/*
 * Gives each shared icon its name and number, either of which data may use. Two icons with one
 * number would compare equal, so a new one needs its own.
 */
#include "core/Icons.h"

const Icons Icons::area = Define("area", 1);
const Icons Icons::ok = Define("ok", 2);
const Icons Icons::cancel = Define("cancel", 3);
const Icons Icons::flip = Define("flip", 4);
const Icons Icons::storage = Define("storage", 5);
const Icons Icons::time = Define("time", 6);
const Icons Icons::people = Define("people", 7);
const Icons Icons::wip = Define("wip", 8);
const Icons Icons::basket_start = Define("basket_start", 9);
const Icons Icons::citizen = Define("citizen", 10);
const Icons Icons::facebook = Define("facebook", 11);
