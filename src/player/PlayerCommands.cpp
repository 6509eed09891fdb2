/*
 * Runs a line of text by splitting it into words and looking up the first one in a table of small
 * functions. Execute chooses the table: NormalWords on ordinary levels, TraderWords in a shop.
 * ExecuteRestricted goes to NormalWords as well, but only for a short list of words. The player,
 * the command being built and the words travel together in an Invocation, which lives for one
 * call. A handler either changes that data on the spot or passes it on to a method of
 * PlayerCommands or of the trader.
 */
#include "player/PlayerCommands.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "objects/trader/Trader.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <span>

namespace {

constexpr int16_t SteeringMove = 200;
// Where the map word leads when no name follows it. A name that does follow arrives in lower case,
// like the whole line.
constexpr std::string_view FirstMap = "opening_0";

// Cut at every single space, so that two of them have an empty word between them.
std::vector<std::string> SplitWords(std::string_view line) {
    std::vector<std::string> words;
    size_t start = 0;
    for (size_t end = line.find(' '); end != std::string_view::npos; end = line.find(' ', start)) {
        // Each piece is copied into a string of its own, so the words stay valid when the text
        // they were cut from is gone.
        words.emplace_back(line.substr(start, end - start));
        start = end + 1;
    }
    // The rest after the last space is added even when it is empty, so an empty line still gives
    // one empty word. RunMatch and ExecuteRestricted call front() without a check and depend on
    // that.
    words.emplace_back(line.substr(start));
    return words;
}

} // namespace

// In a shop the keys are for the trader.
const PlayerCommands::WordHandler PlayerCommands::TraderWords[] = {
    {CommandWord::UseItem, [](Invocation& i) { i.trader->Confirm(i.player); }},
    {CommandWord::MoveLeft, [](Invocation& i) { i.trader->ShowOffers(i.player, false); }},
    {CommandWord::MoveRight, [](Invocation& i) { i.trader->ShowOffers(i.player, true); }},
    {CommandWord::MoveForward, [](Invocation& i) { i.trader->MoveSelection(i.player, -1); }},
    {CommandWord::MoveBack, [](Invocation& i) { i.trader->MoveSelection(i.player, 1); }},
    {CommandWord::LeaveShop, [](Invocation& i) { i.trader->Leave(i.player); }},
    {CommandWord::TalkFirst, [](Invocation& i) { i.trader->Buy(i.player); }},
    {CommandWord::TalkSecond, [](Invocation& i) { i.trader->Decline(); }},
};

// Left and right add up, so both in one command cancel out, while forward and back overwrite each
// other and the later one wins. The two state flags are flipped, so the same word switches them on
// and off. Handlers that pass on the words include the command word itself at index 0, so
// arguments start at index 1.
const PlayerCommands::WordHandler PlayerCommands::NormalWords[] = {
    {CommandWord::MoveLeft, [](Invocation& i) { i.command.sideMove -= SteeringMove; }},
    {CommandWord::MoveRight, [](Invocation& i) { i.command.sideMove += SteeringMove; }},
    {CommandWord::MoveForward, [](Invocation& i) { i.command.forwardMove = SteeringMove; }},
    {CommandWord::MoveBack, [](Invocation& i) { i.command.forwardMove = -SteeringMove; }},
    {CommandWord::Wield, [](Invocation& i) { i.commands.Wield(i.player, i.words); }},
    {CommandWord::Grant, [](Invocation& i) { i.commands.Grant(i.player, i.words); }},
    {CommandWord::Invulnerable, [](Invocation& i) { i.player.stateFlags ^= StateFlag::Invulnerable; }},
    {CommandWord::Untargetable, [](Invocation& i) { i.player.stateFlags ^= StateFlag::Untargetable; }},
    {CommandWord::FreeMove, [](Invocation& i) { i.commands.ToggleFreeMove(i.player); }},
    {CommandWord::Teleport, [](Invocation& i) { i.commands.Teleport(i.player, i.words); }},
    {CommandWord::GoToMap, [](Invocation& i) { RequestMap(i.words.size() > 1 ? i.words[1] : FirstMap); }},
    {CommandWord::UseItem, [](Invocation& i) { i.commands.UseSelectedItem(i.player); }},
    {CommandWord::NextWeapon, [](Invocation& i) { i.commands.NextWeapon(i.player); }},
    {CommandWord::PreviousWeapon, [](Invocation& i) { i.commands.PreviousWeapon(i.player); }},
    {CommandWord::Interact, [](Invocation& i) { i.commands.UseNearby(i.player); }},
    {CommandWord::Holster, [](Invocation& i) { i.commands.HolsterOrDraw(i.player); }},
    {CommandWord::TalkFirst, [](Invocation& i) { i.commands.Talk(i.player, Tone::Friendly); }},
    {CommandWord::TalkSecond, [](Invocation& i) { i.commands.Talk(i.player, Tone::Rude); }},
    {CommandWord::TalkThird, [](Invocation& i) { i.commands.Talk(i.player, Tone::Order); }},
    {CommandWord::Lamp, [](Invocation& i) { i.commands.ToggleLamp(i.player); }},
    {CommandWord::Reload, [](Invocation& i) { i.commands.RequestReload(i.player); }},
    {CommandWord::LastWeapon, [](Invocation& i) { i.commands.SwitchToLastWeapon(i.player); }},
    {CommandWord::KillSelf, [](Invocation& i) { i.commands.KillSelf(i.player); }},
    {CommandWord::SpawnItem, [](Invocation& i) { i.commands.SpawnItem(i.player, i.words); }},
    {CommandWord::HideProps, [](Invocation& i) { i.commands.SetPropsHidden(true); }},
    {CommandWord::ShowProps, [](Invocation& i) { i.commands.SetPropsHidden(false); }},
    {CommandWord::Ignite, [](Invocation& i) { i.commands.IgniteNearbyCharacters(i.player); }},
};

// Compares whole words and runs the first match only, so a second entry for the same word in a
// table would never be reached. Both callers ignore the result, which is why an unknown word has
// no effect.
bool PlayerCommands::RunMatch(std::span<const WordHandler> handlers, Invocation& invocation) {
    for (const WordHandler& handler : handlers) {
        if (handler.word != invocation.words.front()) continue;
        handler.run(invocation);
        return true;
    }
    return false;
}

void PlayerCommands::Execute(PlayerEntity& player, UserCommand& command, std::string_view line) {
    if (!CanAct(player)) return;
    Invocation invocation{*this, player, command, SplitWords(ToLower(line))};
    // The tables don't mix: in a shop the steering words reach the trader and leave the command
    // unchanged. If the shop has no trader, the line is dropped.
    if (!Level().isShop) {
        RunMatch(NormalWords, invocation);
    } else if (Entity* trader = World().FindByKind(Trader::Kind)) {
        // The cast relies on the search by Trader::Kind. The handlers in TraderWords use this
        // pointer unchecked, so it must be set before RunMatch.
        invocation.trader = static_cast<Trader*>(trader);
        RunMatch(TraderWords, invocation);
    }
}

bool PlayerCommands::CanAct(const PlayerEntity& player) {
    return HasLevel() && player.isActive && player.deathState == DeathState::Alive && !IsFilmRunning();
}

// Doesn't go through CanAct, so a dead player isn't refused, but the game must be in the Playing
// state. It doesn't ask for a shop either, so the allowed words keep their normal meaning there.
void PlayerCommands::ExecuteRestricted(PlayerEntity& player, UserCommand& command, std::string_view line) {
    constexpr std::string_view allowed[] = {CommandWord::Grant, CommandWord::Invulnerable, CommandWord::FreeMove,
                                            CommandWord::GoToMap, CommandWord::Ignite};
    if (!player.isActive || Game().flow != FlowState::Playing) return;
    if (IsFilmRunning()) return;
    Invocation invocation{*this, player, command, SplitWords(ToLower(line))};
    // Only the first word is held against the list; whatever follows reaches the handler as it is.
    if (std::ranges::find(allowed, invocation.words.front()) != std::end(allowed)) RunMatch(NormalWords, invocation);
}

void PlayerCommands::ToggleLamp(PlayerEntity& player) {
    PlayerRecord& record = player.Record();
    // Switching off always works, even if the lamp is no longer carried. Switching on without one
    // leaves it off.
    record.lampIsOn = !record.lampIsOn && record.carried.Has(ItemIndex::Lamp);
}
