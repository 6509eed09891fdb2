/*
 * Gives the trader his voice and decides how a visit opens. His lines go through Say, which plays
 * the sound, shows subtitle and face, notes the time and starts a gesture. Greet picks a line by
 * chapter, story flags and what the player carries, and in the first chapter also trades the
 * ledger for a pistol or bullets. That reward is handed over at once, while its notice waits for
 * Think.
 */
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemDef.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/RandomNumbers.h"
#include "objects/trader/Trader.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

#include <fmt/format.h>

// What the trader says.

// By his shop's sign.
static std::string_view NameInChapter(int32_t chapter) {
    constexpr std::string_view names[] = {"Trader", "Binder", "Tally Clerk", "Dealer Sahir", "Trader", "Cook"};
    return chapter >= 1 && chapter <= std::ssize(names) ? names[chapter - 1] : names[0];
}

SpeakerFace Trader::FaceOf(LineTable table, int32_t line) {
    if (table != Reply) return SpeakerFace::Calm;
    if (line == AsksForLedger || line == AsksForLedger + 1) return SpeakerFace::Friendly;
    return line >= FirstRefusal && line <= IsHealthy ? SpeakerFace::Angry : SpeakerFace::Calm;
}

// The sound comes from the man in the shop.
void Trader::Say(LineTable table, int32_t line) {
    std::string key = fmt::format("trader_{}_{}", static_cast<int32_t>(table), line);
    if (sounds.voice) sounds.voice->Stop();
    sounds.voice = Sound().Play(SoundEventCatalogue::FindEvent(key), World().FindByKind(Kinds::Bruiser));
    ShowInHud(News::Subtitle{.speaker = NameInChapter(Level().chapter),
                             .table = "TraderTexts",
                             .text = VoiceLineBank::TextInChapter("TraderTexts", key, Level().chapter),
                             .colour = SpeakerColour::Friend});
    ShowInHud(News::SpeakersFace{FaceOf(table, line)});
    lastSaid[table][line] = Level().levelTime;
    // A caller that wants another gesture has to begin it after Say, as Buy does when it refuses.
    Begin(Praises);
}

void Trader::SayOneOfTwo(LineTable table, int32_t line) {
    const auto& times = lastSaid[table];
    auto first = static_cast<size_t>(line);
    // Times start at 0, and a tie goes to the first line. Once that is said at 30, its neighbour's
    // 0 is older and the second follows; said at 40, the second hands the turn back.
    Say(table, times[first + 1] < times[first] ? line + 1 : line);
}

void Trader::SayHealthComment(const PlayerCharacter& player) {
    float health = player.health;
    // The limits rise, so the first that fits wins: health 30 is past 5 and 25 and gives
    // SeesBlood.
    Say(HealthComment, health < 5    ? SeesDying
                       : health < 25 ? SeesWeakness
                       : health < 50 ? SeesBlood
                       : health < 75 ? SeesTiredness
                                     : SeesHealth);
    SetBusy(2);
}

void Trader::Greet(PlayerCharacter& player) {
    constexpr int32_t metFlags[] = {AmberFlag::MetTrader, BirchFlag::MetTrader, CopperFlag::MetTrader,
                                    DuneFlag::MetTrader,  EmberFlag::MetTrader, FjordFlag::MetTrader};
    // Cleared ahead of the returns below, or Think would greet again on its next run.
    greetingTime = 0;
    int32_t chapter = Level().chapter;
    if (chapter <= 1 || chapter > 6) return GreetInFirstChapter(player);
    int32_t met = metFlags[chapter - 1];
    bool knowsHim = chapter == 2 && (player.storyFlags & met);
    // Until that flag is set he remarks on good health whatever the player's health is, and
    // doesn't become busy.
    if (knowsHim && !(player.storyFlags & BirchFlag::GaveAbbotPassport)) return Say(HealthComment, SeesHealth);
    if (knowsHim) return SayHealthComment(player);
    Say(Reply, Welcome);
    SetBusy(2);
    Story().SetStoryFlag(met);
}

// Who has no pistol yet is sent for the ledger, and gets one for it.
void Trader::GreetInFirstChapter(PlayerCharacter& player) {
    PlayerBelongings& carried = player.Record().carried;
    bool hasLedger = carried.Has(ItemIndex::Ledger);
    // Read before the flag is set at the end, since a first talk has lines of its own.
    bool isNew = !(player.storyFlags & AmberFlag::SpokeWithTrader);
    int32_t chance = Random().RandomInt(2);
    if (carried.Has(ItemIndex::Pistol)) {
        if (!hasLedger) return SayHealthComment(player);
        Say(Reply, ThanksForLedger);
        SetBusy(6);
        Story().SetStoryFlag(AmberFlag::TraderHasLedger);
        return GiveLater(player, ItemIndex::Bullets);
    }
    if (hasLedger) {
        Say(Reply, isNew ? ThanksForLedger : GivesPistolForLedger + chance);
        SetBusy(isNew ? 6 : 4);
        Story().SetStoryFlag(AmberFlag::TraderHasLedger);
        GiveLater(player, ItemIndex::Pistol);
    } else if (isNew) {
        // With 50 in the purse the player still gets the beggar's line; 51 gets the other.
        Say(Reply, carried.money > 50 ? SendsForLedger : SendsBeggarForLedger);
        SetBusy(9);
    } else {
        Say(Reply, AsksForLedger + chance);
        SetBusy(chance == 0 ? 1.3f : 2);
    }
    Story().SetStoryFlag(AmberFlag::SpokeWithTrader);
    Story().SetStoryFlag(AmberFlag::MetTrader);
}

// For the ledger. The notice comes when he has said what he has to say.
void Trader::GiveLater(PlayerCharacter& player, int32_t item) {
    constexpr int32_t amount = 10;
    // Taking the ledger away keeps the next greeting from paying for it again.
    player.Record().carried.inventory[ItemIndex::Ledger] = 0;
    ItemTable::Find(item)->GiveTo(player, amount);
    announcedItem = item;
    announcementTime = Level().levelTime + 5;
}
