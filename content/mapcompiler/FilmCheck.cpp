/*
 * Refuses a map in which skipping a film would lead to the wrong place, by throwing at the entity
 * that breaks the rule. A map without an outcome that names a next map passes unchecked.
 */
#include "mapcompiler/FilmCheck.h"

#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "sourcetext/SourceError.h"
#include "story/films/FilmOutcomes.h"

#include <algorithm>

static bool IsFilm(const SourceEntity& entity) {
    const KindRow* row = FindKindByName(*entity.Find("classname"));
    return row && (row->kind == Kinds::Film || row->kind == Kinds::WaitingFilm);
}

void CheckLastFilm(std::string_view mapName, const MapSource& source) {
    const auto outcome = std::ranges::find_if(
        FilmOutcomes(), [&](const FilmOutcome& each) { return each.map == mapName && !each.nextMap.empty(); });
    if (outcome == FilmOutcomes().end()) return;
    const auto refuse = [](const SourceEntity& entity, const char* why) {
        throw SourceError(entity.place.file, entity.place.line, why);
    };
    const auto exit =
        std::ranges::find_if(source.entities, [](const SourceEntity& entity) { return entity.Find("map"); });
    // The exit's text need only contain the next map's name. A map without an exit passes.
    if (exit != source.entities.end() && exit->Find("map")->find(outcome->nextMap) == std::string::npos)
        refuse(*exit, "whoever skips the last film leaves by this exit, and it leads back: write the way on above it");
    const auto film = std::ranges::find_if(source.entities, IsFilm);
    // An outcome that names its film allows others beside it. Without any film, the search below
    // would start beyond the end.
    if (!outcome->film.empty() || film == source.entities.end()) return;
    const auto second = std::find_if(film + 1, source.entities.end(), IsFilm);
    if (second != source.entities.end())
        refuse(*second, "whoever skips a film here leaves the map, so that it can have one only");
}
