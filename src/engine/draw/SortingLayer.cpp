/*
 * Gives out rising numbers, the first of them 1.
 */
#include "engine/draw/SortingLayer.h"

uint64_t Engine::NextSortingAge() {
    static uint64_t last = 0;
    return ++last;
}
