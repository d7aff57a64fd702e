#pragma once

#include "engine/object/Event.h"
#include "engine/system/Strings.h"

namespace Engine {

enum class LogType { Log, Warning, Error, Exception };
ENUM(LogType, Log, Warning, Error, Exception)

struct LogLine {
    LogType type;
    std::string message;
    std::string trace;  // where it happened: the object that was named
};

// Any thread may write. No secret is ever passed here.
namespace Log {

void Write(LogType type, std::string_view message, const Object* context = nullptr);
inline void Info(std::string_view message, const Object* context = nullptr) { Write(LogType::Log, message, context); }
inline void Warning(std::string_view message, const Object* context = nullptr) {
    Write(LogType::Warning, message, context);
}
inline void Error(std::string_view message, const Object* context = nullptr) {
    Write(LogType::Error, message, context);
}

// Raised on the main thread. What a listener logs itself is not handed to the listeners.
inline Event<const LogLine&> OnLine;
// The frame calls it.
void DeliverLinesOfOtherThreads();
// Errors and failures since the program began.
int ErrorCount();

}

}
