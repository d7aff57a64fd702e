/*
 * Puts the exception being handled into words.
 */
#include "engine/object/Failure.h"

#include "engine/system/Log.h"

namespace Engine {

std::string FailureText() {
    try {
        // Throws it again to learn its type; with none being handled, this ends the program.
        throw;
    } catch (const std::exception& failure) {
        return failure.what();
    } catch (...) {
        return "Unknown failure";
    }
}

void LogFailure(const Object* context) { Log::Write(LogType::Exception, FailureText(), context); }

}
