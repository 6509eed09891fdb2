/*
 * Moves the player and his companions between levels in two halves. LeaveLevel takes him out of
 * collision, puts his weapon away and hands out the companions as bare pointers, whose slots it
 * empties. EnterLevel takes companions as owned entities, puts the player at a start, registers
 * and links him, and only then places the companions around him. The weapon crosses over in
 * exitWeapon, which the first half fills and the second uses up. MakeCompanion builds a companion
 * from a record.
 */
#include "game/flow/PlayerPlacement.h"

#include "assets/map/MapFormat.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/EntityTable.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "objects/triggers/MapMarkers.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/films/Film.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/Senses.h"

namespace {

constexpr int32_t SpotTaken = 0x10000000; // in the spawn options of a companion's spot
constexpr Vector3 Lift{0, 0, 1};          // everybody is put down a little above his place

// Otherwise he would keep the lamps of the level he left.
void SampleLightAnew(Entity& entity) {
    entity.lighting.lamps = {};
    entity.lighting.sampledAt = LampLight::NotSampled;
}

void PutAwayWeapon(PlayerRecord& record) {
    if (!record.carried.weapon) return;
    const bool wasPuttingItAway = record.carried.holsteredWeapon && !Level().KeepsWeaponsAway();
    const ItemDef* weapon = std::exchange(record.carried.weapon, nullptr);
    // A weapon he was just putting away is not remembered, so GiveWeaponBack has nothing to draw.
    // In a level that keeps weapons away the holstering doesn't count, and the weapon is
    // remembered.
    record.carried.exitWeapon = wasPuttingItAway ? nullptr : weapon;
    record.viewState.heldModel = nullptr;
    record.weaponState = WeaponState::None;
}

void GiveWeaponBack(PlayerEntity& player) {
    PlayerBelongings& carried = player.Record().carried;
    if (carried.exitWeapon) {
        // The exchange empties exitWeapon, so a second call can't draw the same weapon again.
        carried.requestedWeapon = std::exchange(carried.exitWeapon, nullptr);
        carried.holsteredWeapon = nullptr;
        HoldRequestedWeapon(player);
    }
    if (Level().KeepsWeaponsAway()) Commands().PutWeaponAway(player);
}

// Starts lie a little above the ground, and nothing falls behind the cover: he would do it in view.
Vector3 FloorBelow(const PlayerEntity& player, Vector3 place) {
    constexpr Vector3 deepest{0, 0, 16};
    const Vector3 above = place + Lift;
    // The player's own box is swept, and he is left out of the test. A start at height 100 is
    // searched from 101 down to 85; without a floor in that span he stays at 101.
    const TraceResult floor =
        Collision().Trace(above, player.boundsMin, player.boundsMax, above - deepest, &player, ContentMask::Player);
    return floor.fraction < 1 ? floor.endPosition : above;
}

void MovePlayerToSpawnPoint(std::string_view label, PlayerEntity& player) {
    std::string wanted = ToLower(label);
    const auto starts = EntitiesOfKind(PlayerStart::Kind);
    Entity* start = starts.First();
    while (start && ToLower(start->label) != wanted)
        start = starts.After(*start);
    // An empty label first looks for a start with an empty label, then takes the first one. A
    // named start that is missing is not replaced: he keeps the place he came with.
    if (!start && label.empty()) start = starts.First();
    if (!start) {
        LogWarning("the level has no player start \"{}\"", label);
        return;
    }
    // None of the three may keep a place of the old level.
    player.position = player.previousPosition = player.renderSnapshot.origin = FloorBelow(player, start->position);
    player.eulerAngles = start->eulerAngles;
    player.velocity = {};
    player.renderSnapshot.angles = start->eulerAngles;

    PlayerRecord& record = player.Record();
    record.lookAngles = record.viewState.viewAngles = start->eulerAngles;
    PlayerMoveState& move = record.viewState.moveState;
    move.timer = 0.001f;
    // Only the jump latch outlives the change; the other flags of the old level are dropped.
    move.flags = PlayerMoveFlag::TeleportHold | (move.flags & PlayerMoveFlag::JumpLatched);
}

// Takes the first spot in entity order that is near, untaken and free, not the nearest one. With
// none left he stands behind the player: companion 0 is 48 away, companion 1 is 96.
void PlaceCompanion(PlayerEntity& player, Character& companion, int32_t number) {
    constexpr float searchRadius = 384;
    constexpr float spacing = 48;
    for (Entity* spot : EntitiesOfKind(Kinds::CompanionSpot)) {
        if (Distance(spot->position, player.position) > searchRadius || (spot->spawnOptions & SpotTaken)) continue;
        if (!IsBoxFree(spot->position, BodyMins, BodyMaxs, nullptr, ContentMask::AllClips)) continue;
        // Keeps the next companion off this spot; EnterLevel wipes the marks when everybody is
        // placed.
        spot->spawnOptions |= SpotTaken;
        companion.position = spot->position + Lift;
        companion.eulerAngles = spot->eulerAngles;
        return;
    }
    Vector3 forward = GameMath::AnglesToAxes(player.eulerAngles).forward;
    companion.position = player.position + forward * (-spacing * static_cast<float>(number + 1)) + Lift;
    companion.eulerAngles = player.eulerAngles;
}

// He follows the player from the first step on, and knows that he is hired.
void SetUpCompanion(PlayerEntity& player, Character& companion) {
    constexpr float besidesHim = 64;
    companion.side = player.side;
    companion.territory.border = nullptr;
    companion.leader = &player;
    // PlaceCompanion must have run: its position is copied here and linked below.
    companion.previousPosition = companion.position;
    companion.SetMove(companion.roleMoves[MoveRole::Stand]);
    companion.frame = companion.currentMove.firstFrame;

    JoinPlayer(companion);
    EvaluatePair(companion, player, besidesHim);
    companion.gait.staysWhenFacing = true;
    Story().Now().NoteCompanion(companion);
    Story().Now().AnswerPlayer(companion);
    // staysWhenFacing holds only for the two story calls; orders to attack or wait that were set
    // up to here are dropped.
    companion.gait.staysWhenFacing = companion.orders.isToAttack = companion.orders.isToWait = false;
    Collision().LinkEntity(companion);
    Lights().AssignEntityLights(companion);
}

void ResumeLevelObjects() {
    for (Entity* entity : ActiveEntities())
        entity->ResumeAtLevelStart();
}

} // namespace

Party<Character*> LeaveLevel(PlayerEntity& player, bool withCompanions) {
    Party<Character*> companions{};
    if (auto* film = static_cast<Film*>(player.Record().film.Get())) film->Abort();
    player.Record().viewState.moveState.moveType = PlayerMoveType::Frozen;
    Collision().UnlinkEntity(player);
    PutAwayWeapon(player.Record());
    if (!withCompanions) return companions;

    size_t count = 0;
    for (int32_t slot = EntityTable::FirstFreeSlot; slot < Entities().count && count < companions.size(); ++slot) {
        Character* companion = World().GetCharacter(slot);
        if (!companion || !companion->IsAlive() || !IsCompanion(*companion)) continue;
        Collision().UnlinkEntity(*companion);
        Relations().ForgetEntity(*companion);
        // The entity itself lives on: only the table lets go of it, and the returned pointer now
        // stands for it.
        Entities().slots[slot] = nullptr;
        companions[count++] = companion;
    }
    Entities().SetPlayer(nullptr);
    return companions;
}

void EnterLevel(std::string_view spawnLabel, PlayerEntity& player, Party<std::unique_ptr<Entity>> companions) {
    player.routeState.node = -1;
    SampleLightAnew(player);
    // The place comes first: linking, and later the search for companion spots, go by his
    // position.
    MovePlayerToSpawnPoint(spawnLabel, player);
    ResumeLevelObjects();
    Entities().SetPlayer(&player);
    player.slotIndex = EntityTable::PlayerSlot;
    Relations().Register(player);
    player.BeginLevel();
    Collision().LinkEntity(player);

    int32_t number = 0;
    for (std::unique_ptr<Entity>& companion : companions) {
        if (!companion) continue;
        Character* placed = ToCharacter(World().Adopt(std::move(companion)));
        if (!placed) {
            LogWarning("the level has no place left for a companion, who stays behind");
            continue;
        }
        // Only companions that got in are counted, so one who stays behind leaves no gap in the
        // row behind the player.
        PlaceCompanion(player, *placed, number++);
        SetUpCompanion(player, *placed);
    }
    for (Entity* spot : EntitiesOfKind(Kinds::CompanionSpot))
        spot->spawnOptions &= ~SpotTaken;
    GiveWeaponBack(player);
    SampleLightAnew(player);
    player.renderSnapshot.blendToFrame = -1;
}

// An unknown kind, a kind without a companion maker and a maker whose entity is inactive all end
// in null, which EnterLevel skips.
std::unique_ptr<Entity> MakeCompanion(const CompanionRecord& record) {
    const KindRow* row = FindKind(record.kindId);
    std::unique_ptr<Entity> companion =
        row && row->makers.companion ? row->makers.companion(record.kindId, record) : nullptr;
    if (companion && companion->isActive) return companion;
    LogWarning("a companion of kind {} can't come along", record.kindId);
    return nullptr;
}
