#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string>

// What a save keeps of a level's record.
struct SavedLevelRecord {
    int32_t stepCount = 0; // fixed steps run on this level
    float levelTime = 0;   // stepCount in seconds; the clock of nearly everything
    Vector3 skyAxis;
    float skyRotation = 0;
    float doorReadyTime = 0; // until when the player's commands leave doors alone
    float talkReadyTime = 0; // until when nobody listens to the player's next words
    Vector3 filmViewPosition, filmViewAngles;
    Vector3 positionBeforeFilm, anglesBeforeFilm; // of the player, given back at its end
    float fadeEndTime = 0;
    float fadeDuration = 0; // 0: no fade
    bool fadesToBlack = false;
};

// The record of one level: its clock, what its world entity says of it, and what a film shows.
struct LevelRecord : SavedLevelRecord {
    explicit LevelRecord(std::string mapName);

    std::string mapName;
    int32_t chapter = 0;   // 1 to 6: which story scripts answer
    int32_t enemiesOf = 0; // the chapter whose enemies hold this level; 0: its own
    std::string skyName;
    bool isShop = false; // the keys steer the trader instead of the player
    bool isInn = false;
    bool isHome = false; // nothing is left to fight, and nothing of the player to keep an eye on
    int32_t journalSignBrightness = 0;

    bool KeepsWeaponsAway() const { return isInn || isHome; }
};

// The record of the current level. There is one whenever entities run.
inline LevelRecord& Level() {
    return The<LevelRecord>();
}
inline bool HasLevel() {
    return service<LevelRecord>;
}
