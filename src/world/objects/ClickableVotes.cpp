/*
 * Keeps the votes in places whose order settles ties, so a withdrawn vote leaves a gap instead of
 * moving the later ones up.
 */
#include "world/objects/ClickableVotes.h"

void ClickableVotes::Set(uint64_t owner, ClickableInfo vote) {
    if (!places) places = std::make_unique<Places>();
    if (Place* own = Find(owner)) {
        own->vote = vote;
    } else if (places->vacant.empty()) {
        places->all.push_back({owner, vote});
    } else {
        places->all[places->vacant.back()] = {owner, vote};
        places->vacant.pop_back();
    }
}

bool ClickableVotes::Remove(uint64_t owner) {
    Place* own = Find(owner);
    if (!own) return false;
    own->vote.reset();
    places->vacant.push_back(size_t(own - places->all.data()));
    // Once each place is vacant the list is freed, and the order starts afresh.
    if (places->vacant.size() == places->all.size()) places.reset();
    return true;
}

bool ClickableVotes::Result() const {
    ClickableInfo best;
    // With >= the later of two equals wins, and even a vote of priority 0 overrides the clickable
    // default: priorities 1, 2, 2 give the third.
    if (places)
        for (const Place& place : places->all)
            if (place.vote && place.vote->Priority >= best.Priority) best = *place.vote;
    return best.IsClickable;
}

ClickableVotes::Place* ClickableVotes::Find(uint64_t owner) const {
    if (places)
        for (Place& place : places->all)
            if (place.vote && place.owner == owner) return &place;
    return nullptr;
}
