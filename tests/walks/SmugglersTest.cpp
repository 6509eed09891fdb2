/*
 * Fires what is labelled "smugglers" in the player's name, sits through the film and then checks
 * that both smugglers are near the meeting home with their dialogue open.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/Kinds.h"
#include "entities/Storyteller.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

// After the film about them the smugglers leave their fire, and have something to say again.
TEST(Smugglers, GoHomeAfterTheirFilm) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("amber_1");
    ASSERT_TRUE(game.WaitFor("amber_1"));
    ScriptedPlayer player(game);
    player.hands.isInvulnerable = true;
    player.hands.Wait(1);
    // A bare entity that is never spawned; it only lends its target label to UseTargets.
    Entity quay;
    quay.labels.target = "smugglers";
    World().UseTargets(quay, &PlayersBody());
    EXPECT_TRUE(player.SitThroughFilms(60, false));
    // The distance is measured below, so they need time to get there once the film is over.
    player.hands.Wait(15);
    const Entity* home = World().FindByKind(Kinds::MeetingHome);
    ASSERT_TRUE(home);
    for (int32_t person : {Person::Dace, Person::Lodd}) {
        const Character* smuggler = Story().FindCharacter(person);
        ASSERT_TRUE(smuggler);
        EXPECT_TRUE(smuggler->dialogue.isOpen);
        EXPECT_LT(Distance(smuggler->position, home->position), 250);
    }
}
