/*
 * Decides how the people of the second chapter react when the player uses them, and runs the walk
 * to the locked door. A use ends in true when the person has nothing left to say against it,
 * otherwise in a spoken line and false. Once an opener follows, PointAt sends him to the door,
 * Arrive starts his work there and ActAtTarget finishes it. Progress lives in bits of the player's
 * story flags, which RememberDead also reads when somebody dies.
 */
#include "combat/weapons/WeaponSystem.h"
#include "entities/GameState.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "foundation/GameMath.h"
#include "story/chapters/Chapters.h"
#include "story/objectives/Achievements.h"
#include "story/StoryScripts.h"
#include "story/StoryTalk.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"

// Characters 16 and 44 open the locked door behind which the proof lies: one with a charge, the other with his tools.
// Only one of them comes along.

namespace {

constexpr int32_t Blaster = 16, Locksmith = 44;
constexpr int32_t DoorIsOpen = 0x8000000;

// The checks run from the latest state of the story to the earliest: proof delivered, abbot
// unknown, rival already hired, price not yet named. Only a use that passes them all returns true.
bool UseOpener(const StoryTalk& talk) {
    constexpr int32_t knowsAbbot = 0x1, gaveProof = 0x8;
    bool isBlaster = talk.speaker.characterId == Blaster;
    if (talk.Has(gaveProof)) {
        talk.Reply(18, 10);
        return false;
    }
    if (!talk.Has(knowsAbbot)) {
        talk.Say(18, 10, 4);
        return false;
    }
    Entity* rival = Story().FindCharacter(isBlaster ? Locksmith : Blaster);
    // The talk is built with the rival as speaker, so this asks whether he follows the same
    // player. A rival who can't be found blocks nothing.
    if (rival && StoryTalk(*rival, talk.listener).FollowsPlayer()) {
        talk.Reply(18, 18);
        return false;
    }
    // The price is named once per relation: the first use sets the flag and returns false, the
    // next one finds it set and returns true. Without a relation there is nowhere to note it, and
    // the step is skipped.
    if (!talk.relation || talk.HasRelationFlag(RelationFlag::PriceQuoted)) return true;
    talk.relation->flags |= RelationFlag::PriceQuoted;
    talk.Reply(18, isBlaster ? 14 : 16);
    return false;
}

void FaceBellringer(Entity& novice) {
    novice.walkTarget = nullptr;
    StartRole(novice, MoveRole::Stand);
    novice.actorState.flags |= ActorFlag::Talks;
    Entity* bellringer = Story().FindCharacter(40);
    if (!bellringer) return;
    novice.desiredYaw = GameMath::VectorToYaw(bellringer->position - novice.position);
    Movement().TurnTowardIdealYawScripted(novice);
    bellringer->actorState.flags |= ActorFlag::Talks;
    // Here the bellringer speaks and the novice listens; the player has no part in it. If
    // character 40 is missing, the novice has already stopped and just stands there.
    StoryTalk(*bellringer, novice).Reply(24, 6);
}

} // namespace

// Nobody has time for the player before the abbot trusts him. Who follows already has no more to say.
bool Chapter2::UseCharacter(const StoryTalk& talk) {
    constexpr int32_t gaveProof = 0x8, wasRefused = 0x1000000;
    int32_t number = talk.speaker.characterId;
    if (talk.FollowsPlayer()) return true;
    // The two openers must be sorted out before the proof is tested, because UseOpener has its own
    // answer for that case and doesn't set wasRefused.
    if (number == Blaster || number == Locksmith) return UseOpener(talk);
    if (talk.Has(gaveProof)) return true;
    talk.Set(wasRefused);
    if (talk.speaker.bodyKind == 1) talk.Say(18, 10, 4);
    else talk.Say(102, 0, 10);
    return false;
}

void Chapter2::PointAt(Entity& player, const Entity& target) {
    constexpr DoorOpener openers[] = {{Blaster, 90, false}, {Locksmith, 77, true}};
    SendToDoor(player, target, "order_door", openers);
}

void Chapter2::Arrive(Entity& character) {
    if (!HasArrived(character)) return;
    switch (character.characterId) {
    case Blaster: return character.SetMove(91);
    // Unlike the blaster, the locksmith gives up his walk target on arrival and sets off the
    // "arrival" entities before his move starts.
    case Locksmith:
        character.walkTarget = nullptr;
        UseByLabel("arrival", character);
        return character.SetMove(78);
    case 36: return FaceBellringer(character);
    default: return;
    }
}

// The second half of the work that Arrive began. Others than the two openers are left as they are.
void Chapter2::ActAtTarget(Entity& character) {
    constexpr int32_t damage = 120, speed = 750;
    constexpr float fuse = 5, radius = 256;
    bool isBlaster = character.characterId == Blaster;
    if (!isBlaster && character.characterId != Locksmith) return;
    StartRole(character, MoveRole::Run);
    if (isBlaster) {
        UseByLabel("charge", character);
        Weapons().LaunchCharge(character, character.position, {}, damage, speed, fuse, radius);
    } else {
        HideWeapons(character, false);
    }
    StoryTalk talk(character, *Player());
    talk.Reply(18, isBlaster ? 15 : 17);
    // From here on RememberDead returns early, so losing both openers no longer resets the story.
    talk.Set(DoorIsOpen);
}

// Without both the door opens by itself, and all begins anew.
void Chapter2::RememberDead(const Entity& victim) {
    constexpr int32_t blasterDied = 0x2000000, locksmithDied = 0x4000000;
    constexpr uint64_t lostBoth = 0x8000;
    Entity& player = *Player();
    if (victim.characterId == Blaster) Story().SetStoryFlag(player, blasterDied);
    if (victim.characterId == Locksmith) Story().SetStoryFlag(player, locksmithDied);
    // Read after the two calls above, so that the death being handled counts. With 0x2000000 and
    // 0x4000000 both set and 0x8000000 clear, the code goes on; one death alone ends here.
    int32_t flags = player.storyFlags;
    if ((flags & DoorIsOpen) || !(flags & blasterDied) || !(flags & locksmithDied)) return;
    if (World().FindNextByLabel(2, "both_dead")) {
        UseByLabel("both_dead", player);
        Awards().UnlockAchievement(lostBoth);
    }
    // As a mask, -1 has every bit set, so it also covers the two deaths just noted.
    StoryScripts::ForgetFlags(player, -1);
}
