#pragma once

#include "entities/Storyteller.h"

#include <span>
#include <string_view>

// What a film of the game's own maps brings about when nobody sees it to its end.
struct FilmOutcome {
    std::string_view map;
    std::string_view film; // its label; empty: any of the map
    StoryEvent storyEvent;
    std::string_view nextMap; // the player leaves by the map's first exit, which leads there; empty: he stays
};

std::span<const FilmOutcome> FilmOutcomes();
