#pragma once

namespace Simulated {

class Diary;

// A page for whoever tunes the pace: each level, each thing that he does, what he could still buy, and each quest.
std::string Report(const Diary& diary);

}
