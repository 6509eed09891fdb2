/*
 * Builds the game's services once and connects them with whichever level is current. The services
 * outlast the levels; only the pair table, the entity world and the navigation graph are handed
 * tables of the level, and SetLevel changes all three together with the level pointer. Skill and
 * settings are independent of that.
 */
#include "game/GameRoot.h"

#include "audio/VoiceLineBank.h"
#include "characters/decisions/EntityPairTable.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/MonsterReactions.h"
#include "characters/navigation/NavigationGraph.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/EntityWorld.h"
#include "foundation/GameMath.h"
#include "game/MapHolder.h"
#include "game/Services.h"
#include "objects/story/StoryScripts.h"
#include "persistence/SettingsManager.h"
#include "player/PlayerCommands.h"
#include "services/CollectibleMask.h"
#include "services/ObjectiveTracker.h"
#include "ui/HudStatus.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/HitPartPool.h"

#include <algorithm>

// Members are built in the order the class declares them, whatever the order here, and destroyed
// in reverse. A service whose constructor needs another has to be declared after it.
GameRoot::GameRoot()
    : weapons(std::make_unique<WeaponSystem>()), monsterAi(std::make_unique<MonsterAi>()),
      monsterReactions(std::make_unique<MonsterReactions>()), pairTable(std::make_unique<EntityPairTable>()),
      gameMath(std::make_unique<GameMath>()), damage(std::make_unique<DamageSystem>()),
      commands(std::make_unique<PlayerCommands>()), navigation(std::make_unique<NavigationGraph>()),
      movement(std::make_unique<EntityMovement>()), story(std::make_unique<StoryScripts>()),
      voiceLines(std::make_unique<VoiceLineBank>()), entityWorld(std::make_unique<EntityWorld>()),
      physics(std::make_unique<EntityPhysics>()), hitParts(std::make_unique<HitPartPool>()),
      items(std::make_unique<ItemTable>()), hudStatus(std::make_unique<HudStatus>()),
      objectives(std::make_unique<ObjectiveTracker>()), collectibles(std::make_unique<CollectibleMask>()) {}
// Defined here, where the services are complete types, since unique_ptr can't delete a class that
// is only declared.
GameRoot::~GameRoot() = default;

// The level keeps its tables and the services get plain pointers. Pass null before a level is
// destroyed, or they would point at freed memory.
void GameRoot::SetLevel(MapHolder* newLevel) {
    level = newLevel;
    pairTable->SetTable(level ? level->relations.get() : nullptr);
    entityWorld->AttachEntityTable(level ? level->entities.get() : nullptr);
    navigation->SetNodes(level ? level->navNodes.get() : nullptr);
}

void GameRoot::SetSkill(int32_t newSkill) {
    // Out of range goes to the nearest end: 9 becomes 5, -1 becomes 0.
    skill = std::clamp(newSkill, 0, HighestSkill);
}

bool GameRoot::GetGameplayOptionFlag() const {
    return Settings().applied.general.gameplayOption;
}
