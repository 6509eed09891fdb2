#include "entities/CompanionRecord.h"

#include "entities/Entity.h"

CompanionRecord::CompanionRecord(const Entity& companion)
    : kindId(companion.kindId), scriptName(companion.scriptName),
      characterId(scriptName.empty() ? 0 : companion.characterId), skinNames(companion.skinNames),
      health(companion.health), maxHealth(companion.maxHealth), modelVariant(companion.modelVariant),
      scale(companion.actorState.scale), spawnOptions(companion.spawnOptions), count(companion.count),
      dropItemName(companion.dropItemName), spawnKeyMap(companion.spawnKeyMap) {
    if (!companion.modelSlots) return;
    for (size_t slot = 0; slot < modelSlots.size(); ++slot) {
        for (size_t layer = 0; layer < modelSlots[slot].size(); ++layer) {
            const ModelSlotLayer& worn = (*companion.modelSlots)[slot].layers[layer];
            modelSlots[slot][layer] = {worn.damage, worn.blendWeight, worn.blendTime, worn.previousState,
                                       worn.currentState};
        }
    }
}
