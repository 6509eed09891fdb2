#pragma once

#include "soundwriter/Signal.h"
#include "soundwriter/VoiceMaker.h"
#include "sourcetext/SourceLine.h"

#include <span>
#include <string_view>

// Makes a sound from what is spoken in it and the lines of its recipe. The name decides all chance in it. A loop's end
// leads into its beginning.
Signal MakeSound(std::span<const SpokenText> spoken, std::span<const SourceLine> parts, std::string_view name,
                 bool loops);

// All sounds are equally loud where they are loudest; their events say how loud they are heard. Ears hardly notice what
// is very low.
void Level(Signal& signal);
