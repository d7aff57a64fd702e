#pragma once

// Reminders that the device shows while the game is in the background.
class PushNotifications {
public:
    struct Message {
        std::string Key;       // messages of one key collapse into one
        int64_t TimeLeft = 0;  // seconds from now
        std::string MessageTag;
        std::vector<std::string> MessageTagArguments;
        bool Critical = false;  // never merged
    };

    // An entity with events of its own to announce.
    class ISender {
    public:
        virtual std::vector<Message> PushMessage() = 0;

    protected:
        ~ISender() = default;
    };
};
