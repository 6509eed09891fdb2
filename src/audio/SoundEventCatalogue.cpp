/*
 * Both lookups hand their own qualified name to Unbuilt and return the SoundEventId it gives.
 */
#include "audio/SoundEventCatalogue.h"

#include "foundation/Unbuilt.h"

SoundEventId SoundEventCatalogue::Entry(int32_t) {
    return Unbuilt<SoundEventId>("SoundEventCatalogue::Entry");
}
SoundEventId SoundEventCatalogue::FindEvent(std::string_view) {
    return Unbuilt<SoundEventId>("SoundEventCatalogue::FindEvent");
}
