#pragma once

namespace Engine {

class Voice;

// Adds up the voices, and keeps the audio clock by the samples that it has made. A sound card asks for them from a
// thread of its own; without one the frames do, so that sounds still take their time and end.
class Mixer {
public:
    static constexpr int Rate = 44100;

    // The audio clock, in seconds. It is above 0 from the start, and stands still in the background.
    static double Now();

    // For the frame.
    static void Advance(double seconds);
    static void SetInBackground(bool value);

    // While one exists, the mix goes to the sound card. Without a card it does nothing.
    class Speakers {
    public:
        Speakers() { Open(); }
        Speakers(const Speakers&) = delete;
        ~Speakers() { Close(); }
        bool IsOpen() const { return device != 0; }
        // For the frame: takes a card that has just come, or come back.
        void Follow();

    private:
        void Open();
        void Close();

        uint32_t device = 0;
        int cards = 0;
        // Opening takes longer than a frame, and a card may be lost again at once, or for good.
        static constexpr double shortestPause = 3;
        double openedAt = 0, pause = INFINITY;  // one that was never there isn't looked for
    };

    // While one exists, and no speakers are open, what the frames mix is kept in it.
    class Recording {
    public:
        Recording();
        Recording(const Recording&) = delete;
        ~Recording();

        std::vector<float> stereo;  // left and right by turns
    };

private:
    friend class Voice;
    // Held for all that the card's thread sees.
    struct Lock : std::lock_guard<std::mutex> {
        Lock();
    };

    // These three want the lock.
    static void Enter(Voice& voice);
    static void Leave(Voice& voice);
    static int64_t Rendered();

    static void Render(float* stereo, int64_t count);
};

}
