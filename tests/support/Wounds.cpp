/*
 * Measures what hits by characters cost the player while keeping his health as it was. Start hooks
 * Note to the HUD's events and starts Watch, which runs once a frame. Note opens a wound and lends
 * health before the hit is taken; Heal, at the next hit or the next frame, reads the true cost
 * from what is left and puts the old health back. Both share `healthBefore`, which is set just
 * while a wound is open.
 */
#include "support/Wounds.h"

#include "characters/armed/ArmedCharacter.h"
#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

// Its kind and weapon, and what the level calls it.
static std::string DescribeFighter(const Character& fighter) {
    std::string text(FindKind(fighter.kindId)->name);
    if (const auto* armed = dynamic_cast<const ArmedCharacter*>(&fighter))
        text += fmt::format(" with {}", HasBlade(fighter) ? "club" : ItemTable::Find(armed->WeaponItem())->name);
    const std::string& name = fighter.person != 0 ? fighter.givenName : fighter.label;
    return name.empty() ? text : fmt::format("{} ({})", text, name);
}

Wound Wound::By(const Character& attacker) {
    return {.map = Level().mapName,
            .time = Level().levelTime,
            .slot = attacker.slotIndex,
            .who = DescribeFighter(attacker),
            .from = attacker.position,
            .place = PlayersBody().position};
}

std::string Describe(Vector3 place) {
    return fmt::format("({:.0f} {:.0f} {:.0f})", place.x, place.y, place.z);
}

std::string Describe(const Wound& wound) {
    return fmt::format("{}, slot {}, from {} to {}, {:.0f} away", wound.who, wound.slot, Describe(wound.from),
                       Describe(wound.place), Distance(wound.from, wound.place));
}

void WoundCounter::Start() {
    Game().hudEvents.Add([this](const HudEvent& event) {
        if (const auto* hurt = std::get_if<News::Hurt>(&event)) Note(*hurt);
    });
    engine::Routines().Start(Watch());
}

std::vector<Wound> WoundCounter::TakeWounds() {
    // The list is handed out empty of open business: Heal would otherwise write to the last wound
    // of an empty list.
    healthBefore.reset();
    return std::exchange(wounds, {});
}

engine::Routine WoundCounter::Watch() {
    for (;; co_await engine::NextFrame{}) {
        if (!IsInPlay()) continue;
        // Before the erasing below, since Heal writes to the last wound, which may be among those
        // dropped.
        Heal();
        PlayersBody().Record().RemoveArmour();
        // A load sets the level's time back: a wound taken at 95 seconds goes when the save
        // resumes at 80. Wounds from other maps stay.
        std::erase_if(
            wounds, [](const Wound& wound) { return wound.time > Level().levelTime && wound.map == Level().mapName; });
    }
}

// The HUD hears of a hit before it is taken, and in whole points.
void WoundCounter::Note(const News::Hurt& hurt) {
    // Settles an earlier hit of the same frame first, so that one wound at most is open and it is
    // the last in the list.
    Heal();
    PlayerEntity& body = PlayersBody();
    const Character* attacker = hurt.attacker ? hurt.attacker->AsActor() : nullptr;
    if (!attacker || !body.IsAlive()) return;
    wounds.push_back(Wound::By(*attacker));
    healthBefore = body.health;
    // One point more than announced, because the announced points are whole and the hit may have a
    // fraction.
    lent = static_cast<float>(hurt.points + 1);
    body.health += lent;
}

void WoundCounter::Heal() {
    if (!healthBefore) return;
    float& health = PlayersBody().health;

    // With health 80 and 10 points announced he is lent 11 and has 91. If the hit leaves 81.4, the
    // wound cost 80 + 11 - 81.4 = 9.6, and he is set back to 80.
    wounds.back().health = std::max(*healthBefore + lent - health, 0.0f); // he may have found first aid since
    health = *healthBefore;
    healthBefore.reset();
}
