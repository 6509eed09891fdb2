#pragma once

#include "entities/Character.h"

#include <span>
#include <string_view>

struct KindLook;
struct ShotStyle;
struct Spread;

// Spawn options that all characters share.
namespace CharacterOption {
inline constexpr int32_t HostileWhenTriggered = 0x1; // by the player himself
inline constexpr int32_t WaitsForTrigger = 0x2;      // hidden until then
inline constexpr int32_t ComesForPlayer = 0x4000;    // whoever has triggered him
} // namespace CharacterOption

// The base of people and beasts: plays moves frame by frame, fights, talks and dies.
//
// A move is a run of model frames. Each frame names one of the decisions that all characters share, and an action of
// the kind's own: a shot, a word, a step of the story. After the last frame the move's end action chooses the next one.
class Actor : public Character {
public:
    // --- Moves (Moves.cpp)
    void RunFrameDecision() override;
    AnimationMove GetMove(int32_t move) override;
    void SetMove(int32_t move) override;
    void WalkTo(Vector3 place) override;
    void SteerClearOf(const Entity& other) override;
    void SeekCover(Entity& from) override;

    // --- The start of a character, and its think (StartUp.cpp, Think.cpp)
    void StartThinkGround();
    void TriggeredSpawnThink();
    void Act();
    void Use(Entity* other, Entity* activator) override;

    // --- Damage and death (PainAndDeath.cpp)
    void UpdateDamageSkin(int32_t part, int32_t mesh) override;
    void DropItemAndFireDeathTargets() override;
    void TakeHurt(Character* attacker, float damage) override; // BeingHurt.cpp
    void LayDown(const Entity& attacker) override;

    void OnFreed() override;

    // --- Saves (SaveLoad.cpp)
    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

protected:
    static constexpr float UsualHealth = 100; // where a map says nothing

    // The kind's moves, number 1 first.
    explicit Actor(std::span<const AnimationMove> moves) : moves(moves) {}
    Actor(std::span<const AnimationMove> moves, const MapKeys& keys) : Character(keys), moves(moves) {}

    // --- Set-up (StartUp.cpp)
    // A kind's constructor begins with this, adds models and whatever else is its own, and ends with a start.
    void BecomeKind(int32_t kind);
    void StartAtSpawn(std::string_view itemName);
    // Wherever it is put. Without a place among the level's characters it is freed again.
    void BeginGroundStart(std::string_view itemName);

    // To face the other one, or away from him (Moves.cpp).
    void BeginTurn(Entity& other, bool toward);

    // --- Looks (Looks.cpp); the kind is known by then
    void LoadModel(size_t slot, std::string_view name);
    // Head, torso and legs, and what it wears on them.
    void LoadBody(const KindLook& look);
    // When all models are there.
    void ScaleModelBounds();

    // --- Shots (Shots.cpp)
    // From 1 for the first shot down to 0.05 in a long burst; the best shots never do worse.
    float GetSpreadFactor() const;
    void FireBulletAttack(Vector3 muzzle, Vector3 direction, int32_t shotDamage, Spread spread, const ShotStyle& style);
    void ShowMuzzleFire(Vector3 muzzle);

    // Those who see it happen and are free turn against the attacker too (BeingHurt.cpp).
    void ReactToAttacker(Character& attacker);
    // False while the last pain lasts. Otherwise a new one begins.
    bool BeginPain();
    // Not every hit staggers; heavier weapons do less often than fists.
    static bool IgnoresPain(const Entity& attacker);
    // False when a heavy blow leaves nothing of the body, or it lies there already.
    bool BeginDeath(const Hit& hit);
    // As loose change beside it.
    void DropMoney();

    bool diedCrouched = false;

private:
    void PutThingsOn();

    void InitDefaults(std::string_view itemName);
    void StartCommon();
    float StepsApart() const;
    void FaceWalkTarget();
    void HideUntilTriggered();
    void ComeOut(Character* activator);

    void ForgetWhoIsGone();
    void TrackFall();
    void LookAfterBody();
    void TakeFriendlyFire(Character& player, float hurt); // BeingHurt.cpp
    bool ForgivesPlayer(Character& player, float hurt);
    void ComplainToPlayer();

    const std::span<const AnimationMove> moves;
    float yieldsUntil = 0;       // to friends of the player, who stand where it is to come out
    int32_t seenLinkCount = 0;   // its linkCount when it last looked after its body
    float friendlyFireTime = -1; // when the player last hit it, who is on its side
    int32_t friendlyFireCount = 0;
    bool complains = false; // and it hasn't told him yet
};
