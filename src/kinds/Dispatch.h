#pragma once

#include "entities/Entity.h"

#include <tuple>
#include <utility>

void LogWrongCallback(const Entity& entity, int32_t id);
void LogMissingCallback(const Entity& entity, const char* sort, int32_t id);

// Runs a callback's method, which may take fewer arguments than there are. The entity must be of the method's class: an
// id may come out of a damaged save.
template <class Id, class Kind, class... Parameters, class... Arguments>
void RunCallback(Entity& entity, Id id, void (Kind::*method)(Parameters...), Arguments... arguments) {
    auto* object = dynamic_cast<Kind*>(&entity);
    if (!object) return LogWrongCallback(entity, static_cast<int32_t>(id));
    auto all = std::make_tuple(arguments...);
    [&]<size_t... I>(std::index_sequence<I...>) {
        (object->*method)(std::get<I>(all)...);
    }
    (std::index_sequence_for<Parameters...>{});
}
