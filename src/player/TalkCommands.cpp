/*
 * Finds whom the player looks at and carries his word to that character. LookForListener leaves a
 * candidate in the game state, and Talk takes him from there or traces for one itself. The
 * relation between the two then decides: an ally is talked to as a friend, an open question gets
 * its answer, and everybody else is confronted. A word that meets nobody is kept as the player's
 * last order. The level's talkReadyTime spaces the presses.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "characters/base/Actor.h"
#include "characters/decisions/Talk.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "player/Gaze.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

namespace {

constexpr float EarshotOfTalk = 384;

// Looks twice. The first look meets nothing but boxes and so goes through walls, but it counts
// only for somebody who is marked as heard through them. The second stops at whatever stops a
// shot.
Character* TraceTalkTarget(PlayerEntity& player) {
    const Gaze gaze(player);
    Character* hidden = gaze.Look(EarshotOfTalk, ContentFlag::Box).entity->AsActor();
    if (hidden && hidden->dialogue.isHeardThroughWalls) return hidden;
    return gaze.Look(EarshotOfTalk, ContentMask::Shot).entity->AsActor();
}

// Somebody alive whom the gaze passes by no farther than that beside his middle: the box around him is much wider.
Character* FindPerson(const Gaze& gaze, float farthestBeside) {
    constexpr float mostAside = 0.33f; // who is close by would else be met at the edge of the picture
    Character* nearest = nullptr;
    // Starts as the farthest reach and shrinks with each person found, so that the nearest one is
    // left at the end.
    float nearestDistance = Gaze::TalkingDistance + Gaze::BodyRadius;
    for (Entity* entity : EntitiesWithin(gaze.player.position, nearestDistance)) {
        Character* person = entity->AsActor();
        if (!person || !person->IsAlive() || person->voice.set == VoiceSet::None) continue;
        const Vector3 place = gaze.NearestOn(*person), way = place - gaze.eye;
        const float ahead = Dot(way, gaze.forward), beside = Length(way - gaze.forward * ahead);
        // The room beside the gaze widens with distance. If 24 is allowed, somebody 60 ahead may
        // be 19.8 aside, unless BodyRadius is more, and from about 73 on the full 24 holds. When
        // BodyRadius itself is passed in, the limit is the same at every distance.
        const float limit = std::min(farthestBeside, std::max(ahead * mostAside, Gaze::BodyRadius));
        if (ahead <= 0 || beside > limit || Length(way) >= nearestDistance) continue;
        if (gaze.LookAt(place, ContentFlag::Solid).fraction < 1) continue;
        nearest = person;
        nearestDistance = Length(way);
    }
    return nearest;
}

// Takes null as well, so the result of a search can go in unchecked.
bool MayListen(const Character* person, const PlayerEntity& player) {
    return person && person->enemy != &player && !(person->worldFlags & WorldFlag::Hidden);
}

// Whoever is spoken to notices it, even from behind. None for somebody who hides until he is triggered.
Relation* GetNoticed(Character& character, PlayerEntity& player) {
    constexpr float justNow = 1;
    const Relation* relation = Relations().FindRelation(character, player);
    // A relation younger than a second is used as it is. Otherwise the pair is judged anew and
    // looked up again, because the judgement may change what is found. The result can still be
    // null, and callers must check it.
    if (!relation || relation->stateTime < Level().levelTime - justNow)
        EvaluatePair(character, player, Distance(character.position, player.position));
    return Relations().FindRelation(character, player);
}

// Whoever walks his round stops to answer.
void DrawAttention(Character& character, PlayerEntity& player) {
    constexpr float patience = 5;
    const bool walksHisRound = character.walk.target && !character.walk.isErrand;
    // Somebody on an errand, with an enemy or in the air keeps moving, but still gets the player
    // as his partner below.
    if (walksHisRound && !character.enemy && character.standingOn) {
        character.travel.pathWaitUntil = Level().levelTime + patience;
        StartRole(character, MoveRole::Stand);
    }
    character.dialogue.searchTime = Level().levelTime;
    character.dialogue.partner = &player;
    FindTalkPartner(character);
}

// Each insult goes further than the last, until he has calmed down.
void Taunt(PlayerEntity& player, Character& character) {
    constexpr int32_t worstWarning = 3;
    // Counted with the player, not with the character, so insults to different people add up. From
    // 0, three of them bring rude, insulting and threatening words, and the third sets the count
    // to 3. Somebody without a side hears only rude words and leaves the count alone.
    int32_t& warnings = player.dialogue.warnings;
    if (character.side == Side::None || warnings == 0) {
        VoiceLines().Say(player, &character, Occasion::PlayerIsRude);
    } else if (warnings == 1) {
        VoiceLines().Say(player, &character, Occasion::PlayerInsults);
    } else {
        VoiceLines().Say(player, &character, Occasion::PlayerThreatens);
    }
    if (character.side == Side::None) return;
    warnings = std::min(warnings + 1, worstWarning);
    if (warnings < worstWarning) return;
    if (Entity* timer = World().Create(Kinds::CalmingTimer)) {
        timer->ownerEntity = &player;
    } else {
        // Without a timer nothing here would bring the count down again, so it starts over at
        // once.
        warnings = 0;
    }
}

} // namespace

// Whom the eye rests on comes first, then what can be used, and only then who stands beside it.
void PlayerCommands::LookForListener(const PlayerEntity& player) {
    constexpr float besidePeople = 24;
    // Cleared before the early returns, so that nobody from an earlier look stays on. Talk then
    // does its own trace.
    Game().lookedAtCharacter = nullptr;
    const bool hasHelp = Game().skill != GameState::HighestSkill && !FightOptions().classicRules;
    if (!hasHelp || !player.IsAlive() || Level().isShop) return;
    const Gaze gaze(player);
    Character* person = FindPerson(gaze, Gaze::BodyRadius);
    // The wider search runs only if the narrow one found no willing listener and neither loot nor
    // a usable thing is there. Usable() tells what LookForUsable stored last, so this depends on
    // that having run.
    if (!MayListen(person, player) && !gaze.SeesLoot() && !Usable()) person = FindPerson(gaze, besidePeople);
    if (MayListen(person, player)) Game().lookedAtCharacter = person;
}

void PlayerCommands::Talk(PlayerEntity& player, Tone tone) {
    constexpr float talkPause = 1;
    if (!CanAct(player)) return;
    float now = Level().levelTime;
    if (Level().talkReadyTime > now) return;
    // Set before anybody is found, so a word into the empty air costs the pause, too.
    Level().talkReadyTime = now + talkPause;
    Character* character = Game().lookedAtCharacter;
    if (!character) character = TraceTalkTarget(player);
    if (character) {
        player.dialogue.partner = character; // nobody else answers
        VoiceLineBank::ShowTalkSign(player, TalkSign::Other);
        Relation* relation = GetNoticed(*character, player);
        if (!relation) return;
        if (relation->state == RelationState::Allied) {
            player.voice.spokeUntil = now; // nobody else breaks in
            TalkToFriend(player, *character, tone);
            if (!character->leader && !IsFacingTarget(*character, player)) character->TurnTo(&player);
            character->label.clear(); // the level's triggers leave him alone from now on
        } else if (relation->question == Question::None) {
            ConfrontCharacter(player, *character, *relation, tone);
        } else {
            AnswerQuestion(player, *character, relation->question, tone);
        }
    } else {
        // Remembered with its tone and time. When the use button points followers at an enemy, it
        // checks that this last tone was an order.
        player.orders.last = {tone, now};
    }
}

// Only a friendly or a rude tone decides the question. With another tone the story still hears of
// it, but with no answer.
void PlayerCommands::AnswerQuestion(PlayerEntity& player, Character& character, Question question, Tone tone) {
    TalkAnswer answer = tone == Tone::Friendly ? TalkAnswer::Yes
                        : tone == Tone::Rude   ? TalkAnswer::No
                                               : TalkAnswer::None;
    character.dialogue.partner = &player; // he may have been away since the question
    Story().Now().HearAnswer(character, question, answer);
}

// Talking to somebody who is neither a friend nor has a story to tell.
void PlayerCommands::ConfrontCharacter(PlayerEntity& player, Character& character, Relation& relation, Tone tone) {
    constexpr float answerPause = 1.6f;
    // Other tones end here and keep the shorter pause that Talk has set. For these two it is
    // replaced by 1.6 seconds.
    if (tone != Tone::Friendly && tone != Tone::Rude) return;
    Level().talkReadyTime = Level().levelTime + answerPause;
    bool listens = character.IsActor();
    if (tone == Tone::Friendly) {
        VoiceLineBank::ShowTalkSign(player, TalkSign::Friendly);
        if (!listens) return;
        VoiceLines().Say(player, &character, Occasion::PlayerIsKind);
    } else {
        VoiceLineBank::ShowTalkSign(player, TalkSign::Rude);
        // A rude word to somebody of the player's own side shows the sign and nothing more: no
        // offence, no warning, no attention drawn.
        if (!listens || character.side == player.side) return;
        relation.flags |= RelationFlag::Confronted;
        Story().Now().TakeOffence(character, relation);
        Taunt(player, character);
    }
    DrawAttention(character, player);
}
