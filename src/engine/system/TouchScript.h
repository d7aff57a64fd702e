#pragma once

namespace Engine {

// Touches written down, a command a line, played frame by frame.
class TouchScript {
public:
    static constexpr std::string_view Usage = R"(  tap PLACE                     drag PLACE PLACE [SECONDS]
  down PLACE [FINGER]           move PLACE [FINGER]           up [FINGER]
  wait SECONDS                  skip SECONDS (the wall clock jumps)
  back                          # a comment
)";

    using Words = std::span<const std::string_view>;
    // Tried once a frame until it succeeds; after some seconds the script fails.
    using Attempt = std::function<bool()>;

    // What a game adds. Without it, a place is two numbers: pixels from the lower left corner.
    struct Vocabulary {
        // Where that is on the screen now, if anywhere.
        std::function<std::optional<Vector2>(std::string_view name)> locate;
        // Empty for a line that it doesn't understand either.
        std::function<Attempt(std::string_view command, Words arguments)> command;
    };

    TouchScript() = default;
    // Throws at a line that it doesn't understand.
    explicit TouchScript(std::string_view text, Vocabulary vocabulary = {});

    // Reports what is due, before a frame. Throws, with the line's number, when a name finds nothing.
    void Play();
    bool IsOver() const;

private:
    // That of a name is filled in when its turn has come.
    using Place = std::shared_ptr<Vector2>;

    bool Add(std::string_view command, Words arguments);
    Place TakePlace(Words& arguments);
    void AddDrag(Place from, Place to, float seconds);
    void Then(std::function<void()> action, float pause = 0);
    void Await(Attempt attempt, std::string failure, float pause = 0);

    struct Step {
        Attempt attempt;
        float pause;
        std::string failure;
        std::optional<double> began;
    };
    Vocabulary vocabulary;
    int lineNumber = 0;
    std::deque<Step> steps;
    double nextTime = 0;
};

}
