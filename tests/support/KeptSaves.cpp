/*
 * Keeps a stack of saves for a player who follows written lines. Add puts one on top, IsRegretted
 * weighs his losses since then, and TryAgain loads it. GoBack first takes some off if the same
 * line keeps failing.
 */
#include "support/KeptSaves.h"

#include "entities/GameState.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/PlayOrders.h"

#include <algorithm>
#include <fmt/format.h>

void KeptSaves::Add(size_t nextLine) {
    const int32_t slot = Game().saveSlot;
    std::erase_if(saves, [&](const Save& save) { return save.slot != slot; }); // they belong to another game
    // Numbered by the height of the stack, so after GoBack has dropped some, their names are used
    // again.
    const std::string name = fmt::format("kept{}", saves.size());
    if (play.SaveAs(name)) saves.push_back({nextLine, name, slot, PlayersBody().health, PlayersArmour()});
}

bool KeptSaves::IsRegretted() const {
    constexpr float scratch = 10, enough = 60, modesty = 4, worthOfArmour = 0.3f;
    if (!IsHardGame() || !IsInPlay() || saves.empty()) return false;
    const Save& last = saves.back();
    if (last.slot != Game().saveSlot) return false;
    const float lost = last.health - PlayersBody().health + (last.armour - PlayersArmour()) * worthOfArmour;
    // From 100 health he bears a loss of 40, from 30 a loss of 10, and from 10 only 5, as half his
    // health is the lower bound then. Each try adds 4 to the first limit.
    const float bearable = std::max(last.health - enough, scratch) + modesty * static_cast<float>(last.tries);
    return lost > std::min(bearable, std::max(last.health / 2, modesty * static_cast<float>(last.tries) / 2));
}

std::optional<size_t> KeptSaves::TryAgain() {
    if (saves.empty() || !play.StartOver(saves.back().name)) return {};
    ++saves.back().tries;
    return saves.back().nextLine;
}

std::optional<size_t> KeptSaves::GoBack(size_t failedLine, bool isStuck) {
    constexpr int patience = 3;
    constexpr size_t steps[] = {1, 2, 4, 2, 8, 4, 16, 4, 32};
    int& failed = failures[failedLine];
    // Being stuck again skips to the next multiple of three: 1 becomes 3, and 4 becomes 6.
    failed = isStuck && failed > 0 ? (failed / patience + 1) * patience : failed + 1; // luck doesn't help him there
    if (failed % patience == 0 && !saves.empty()) {
        // The third failure drops one save, the sixth two, the ninth four, and one save is always
        // left to load.
        saves.resize(saves.size() - std::min(steps[(failed / patience - 1) % std::size(steps)], saves.size() - 1));
        saves.back().tries = 0;
    }
    return TryAgain();
}
