/*
 * Gathers what one talk needs: the speaker, the listener, and the relation found between them when
 * the talk is made. Lines go through Say, which turns the speaker first. What was said and
 * answered is kept outside, in story flags, the relation and the player's record, so a talk can be
 * built anew each time. Without a relation, Ask and Forgive do nothing.
 */
#include "story/StoryTalk.h"

#include "characters/base/Actor.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemDef.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "story/StoryProgress.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundInstance.h"
#include "world/speech/VoiceLineBank.h"

StoryTalk::StoryTalk(Character& speaker, Character& listener)
    : speaker(speaker), listener(listener), relation(Relations().FindRelation(speaker, listener)) {}

void StoryTalk::FaceListener() const {
    // The player, whoever has an enemy and whoever isn't standing keep their own bearing.
    if (!speaker.isPlayer && !speaker.enemy && IsStanding(speaker)) KeepFacing(speaker, listener);
}

void StoryTalk::Say(const Lines& lines) const {
    FaceListener();
    VoiceLines().Say(speaker, &listener, lines);
}

bool StoryTalk::IsAsked() const {
    constexpr float patience = 5;
    // At level time 100 he counts as asked if the player's words ended after 95.
    return Player()->dialogue.partner == &speaker && Player()->voice.spokeUntil > Level().levelTime - patience;
}

void StoryTalk::SayInTurn(const Lines& lines) const {
    const bool isNews = VoiceLines().GetLastPlayed(lines) == 0;
    if (relation && relation->talkStep >= lines.count && !isNews && !IsAsked()) return;
    Say(relation ? lines.Line(relation->talkStep++ % lines.count) : lines);
}

bool StoryTalk::Has(int32_t flag) const {
    return (Player()->storyFlags & flag) != 0;
}

void StoryTalk::Set(int32_t flag) const {
    Story().SetStoryFlag(flag);
}

void StoryTalk::Forget(int32_t flags) const {
    Player()->storyFlags &= ~flags;
}

bool StoryTalk::SayOnce(int32_t flag, const Lines& lines) const {
    if (Has(flag)) return false;
    if (speaker.sounds.voice) speaker.sounds.voice->Stop(); // who is asked on at once skips nothing
    Say(lines);
    Set(flag);
    return true;
}

int32_t& StoryTalk::Carried(int32_t item) const {
    return Player()->Record().carried.inventory[item];
}

void StoryTalk::Give(int32_t item, int32_t amount) const {
    const ItemDef* gift = ItemTable::Find(item);
    gift->GiveTo(*Player(), amount);
    gift->Announce(*Player());
    speaker.dropItemName.clear();
}

void StoryTalk::Ask(Question question) const {
    if (relation) relation->question = question;
}

TalkAnswer StoryTalk::TakeAnswer() const {
    constexpr float memory = 5;
    const PlayerAnswer& last = Player()->Record().lastAnswer;
    // An answer exactly five seconds old is already too old. It stays in the record, where
    // WasRefused still finds it.
    if (last.askedBy != &speaker || last.time <= Level().levelTime - memory) return TalkAnswer::None;
    // Clearing askedBy makes the answer count once; the answer itself stays and can still be read
    // below.
    ForgetAnswer();
    Ask(Question::None);
    // Who is asked and speaks of something else doesn't want to.
    return last.answer == TalkAnswer::Yes ? TalkAnswer::Yes : TalkAnswer::No;
}

// Has to be asked before TakeAnswer, which wipes the trace of a fresh no.
bool StoryTalk::WasRefused() const {
    const PlayerAnswer& last = Player()->Record().lastAnswer;
    return last.askedBy == &speaker && last.answer == TalkAnswer::No;
}

void StoryTalk::ForgetAnswer() {
    Player()->Record().lastAnswer.askedBy = nullptr;
}

bool StoryTalk::HasRelationFlag(int32_t flag) const {
    return relation && (relation->flags & flag);
}

bool StoryTalk::IsAtFault() const {
    return HasRelationFlag(RelationFlag::Confronted) || BlamesPlayer(speaker);
}

bool StoryTalk::Apologizes() const {
    return Player()->Record().WordAt(Level().levelTime) == TalkSign::Friendly;
}

void StoryTalk::Forgive() const {
    if (relation) relation->flags &= ~RelationFlag::Confronted;
}

bool StoryTalk::AnswerOffence(const Lines& civil, const Lines& sharp) const {
    // Read once, so that the forgiving, the words and the result rest on the same answer.
    const bool isSorry = Apologizes();
    if (isSorry) Forgive();
    Say(isSorry ? civil : sharp);
    return isSorry;
}

// The player may answer a moment before the character goes on.
void StoryTalk::PaceSpeech(float seconds) const {
    // If his speech ends at 100 and 3 seconds are added, he ends at 103 and the player at 102.
    speaker.voice.spokeUntil += seconds;
    Player()->voice.spokeUntil = speaker.voice.spokeUntil - 1;
}

void StoryTalk::CalmDown() const {
    MakePeace(speaker, listener);
}

void StoryTalk::CalmDownIfUnarmed() const {
    const bool isAngry = listener.isPlayer && relation && relation->state == RelationState::Hostile;
    if (isAngry && !Player()->Record().carried.weapon) CalmDown();
}

bool StoryTalk::WasSaidWithin(const Lines& lines, float seconds) {
    const float said = VoiceLines().GetLastPlayed(lines); // 0: never
    // The first test matters early in a level: at time 3 with 5 seconds, a 0 for never would pass
    // the second.
    return said > 0 && said >= Level().levelTime - seconds;
}

void StoryTalk::CountAsFollower() const {
    JoinPlayer(speaker);
    speaker.spawnOptions &= ~CharacterOption::HostileWhenTriggered;
}

void StoryTalk::Join() const {
    CountAsFollower();
    speaker.leader = Player();
    speaker.gait.staysWhenFacing = true;
}
