#pragma once

// Who wants an entity clickable or not, one vote an owner. It takes memory only while there are votes.
class ClickableVotes {
public:
    struct ClickableInfo {
        bool IsClickable = true;
        uint8_t Priority = 0;
    };

    // A changed vote keeps its place. A new owner takes the place that was left last, else one behind all others.
    void Set(uint64_t owner, ClickableInfo vote);
    // False when it had none.
    bool Remove(uint64_t owner);
    // The highest priority decides, and among equals the last place. True without votes.
    bool Result() const;

private:
    struct Place {
        uint64_t owner;
        std::optional<ClickableInfo> vote;
    };
    struct Places {
        std::vector<Place> all;
        std::vector<size_t> vacant;
    };

    Place* Find(uint64_t owner) const;

    std::unique_ptr<Places> places;
};
