/*
 * Reports callbacks that can't run: an error for an entity of the wrong class, a warning for an id
 * without a case.
 */
#include "kinds/Dispatch.h"

#include "foundation/Log.h"

void LogWrongCallback(const Entity& entity, int32_t id) {
    LogError("an entity of kind {} can't run the callback {} of another class", entity.kindId, id);
}

void LogMissingCallback(const Entity& entity, const char* sort, int32_t id) {
    LogOnce(LogLevel::Warning, fmt::format("nothing runs yet for {} id {} (kind {})", sort, id, entity.kindId));
}
