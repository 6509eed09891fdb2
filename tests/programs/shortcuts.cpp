#include "assets/map/MapFormat.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "objects/movers/WallSwitch.h"
#include "objects/triggers/FiringTriggers.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/AtHand.h"
#include "support/BuiltLevel.h"
#include "support/MapRuns.h"
#include "support/Pits.h"
#include "support/PlacesOnFoot.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/player/Surroundings.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>
#include <sstream>
#include <vector>

// Nobody gets past what a level is about: shortcuts [MAP...], from the project's folder. Somebody who can't be hurt
// goes wherever one can get on foot, and touches, takes, uses and breaks whatever he can. What the `_order` of a level
// names has to happen one after the other: the next word is held back until he has tried everything, and none of those
// behind it may have come true by then. It prints whatever does, with the way there, what answers through something
// shut, the way out of the level, if there is one, and the pits from which no way leads back.

namespace {

std::string Describe(const Entity& entity) {
    const Vector3 middle = entity.Middle();
    return fmt::format("{} at {:.0f} {:.0f} {:.0f}", entity.kindName, middle.x, middle.y, middle.z);
}

// A label that is used, or a thing that is taken. While it is held back, a counter with that label hears of its uses.
class Word {
public:
    explicit Word(const std::string& name) : name(name) {
        for (Entity* entity : EntitiesWithLabel(name)) {
            entity->label = "held back: " + name;
            held.emplace_back(entity);
        }
        for (Entity* entity : ActiveEntities()) {
            if (entity->kindName != name) continue;
            entity->answersTouch = false;
            things.emplace_back(entity);
        }
        counter = World().SpawnByClassName(
            MapKeys({{"classname", "counter"}, {"label", name}, {"count", std::to_string(Uses)}}));
    }

    bool HasComeTrue() const { return counter && static_cast<Counter*>(counter.Get())->UsesLeft() != Uses; }

    void ComeTrue(PlayerEntity& player) {
        for (const EntityRef& entity : held)
            if (entity) entity->label = name;
        if (counter) {
            counter->label.clear();
            counter->labels.target = name;
            World().UseTargets(*counter, &player);
        }
        for (const EntityRef& thing : things)
            if (thing) thing->answersTouch = true;
        if (!things.empty() && things.front()) things.front()->BeTouched(&player);
    }

    std::string name;
    std::vector<EntityRef> things;

private:
    static constexpr int32_t Uses = 1000;

    std::vector<EntityRef> held;
    EntityRef counter;
};

class Trespasser {
public:
    Trespasser(ShippedGame& game, const std::string& order) : player(game) {
        constexpr float arrival = 30;
        player.hands.isInvulnerable = true;
        Wait(arrival);
        for (Entity* entity : ActiveEntities())
            if (entity->IsActor()) World().Free(*entity);
        std::istringstream names(order);
        for (std::string name; names >> name;) {
            const ItemDef* item = ItemTable::Find(name);
            const bool liesHere = FindEntity([&](const Entity& entity) { return entity.kindName == name; });
            if (item && !liesHere) item->GiveTo(Body()); // he has brought it along
            else words.emplace_back(name);
        }
        for (Entity* way : EntitiesOfKind(Kinds::MapExit))
            way->label.clear(); // he stays
        for (const Word& word : words)
            places.avoided.insert(places.avoided.end(), word.things.begin(), word.things.end());
    }

    bool KeepsTheOrder() {
        FindInside();
        places.Add(Body().position);
        for (next = 0; next + 1 < words.size(); ++next) {
            TryEverything();
            words[next].ComeTrue(Body());
            Wait(1);
        }
        constexpr int tries = 4; // others undo what he has done
        const auto isThere = [&] { return words.empty() || words.back().HasComeTrue(); };
        for (int i = 0; i == 0 || (i < tries && !isThere()); ++i) {
            TryEverything();
            if (!isThere()) Wait(longestDelay); // for what his last deed has begun
        }
        if (!isThere()) Blame(fmt::format("he never gets as far as `{}`", words.back().name));
        const auto outside = std::ranges::find(places.all, true, &PlacesOnFoot::Place::isOutside);
        if (outside != places.all.end()) Blame(fmt::format("he gets out of it by{}", places.DescribeWayTo(*outside)));
        for (const std::string& pit : FindPits(places, player))
            Blame("no way leads back from " + pit);
        return !hasFault;
    }

private:
    static constexpr float longestDelay = 45;

    static PlayerEntity& Body() { return PlayersBody(); }

    void Blame(const std::string& fault) {
        hasFault = true;
        fmt::print("{}: {}\n", Level().mapName, fault);
    }

    void Wait(float seconds) {
        constexpr float longestFilm = 60;
        player.hands.Wait(seconds);
        player.SitThroughFilms(longestFilm, true);
    }

    // The ways of people, and whatever answers his touch: there are no ways under water.
    void FindInside() {
        places.inside = {Body().position};
        for (const NavNode& node : Navigation().GetNodes()->nodes)
            places.inside.push_back(node.position);
        for (const Entity* entity : ActiveEntities())
            if (entity->answersTouch) places.inside.push_back(entity->Middle());
    }

    void TryEverything() {
        constexpr float shortStop = 5; // of a train
        touched.clear();
        used.clear();
        for (float waited = 0;; waited += shortStop) {
            do {
                places.Grow();
            } while (TouchSomething() || UseSomething(HandReach::Open) || BreakSomething() ||
                     UseSomething(HandReach::Past));
            if (waited >= longestDelay) return;
            Wait(shortStop);
        }
    }

    bool TouchSomething() {
        constexpr float breath = 0.2f;
        bool hasTouched = false;
        for (Entity* volume : ActiveEntities()) {
            const bool answers = volume->collisionKind == CollisionKind::Trigger && volume->answersTouch;
            if (!answers || touched.contains(volume->slotIndex)) continue;
            for (const PlacesOnFoot::Place& place : places.all) {
                if (!place.Touches(*volume)) continue;
                touched.insert(volume->slotIndex);
                const std::string deed = "touches " + Describe(*volume);
                StandAt(player.hands, place);
                Wait(breath);
                Judge(deed, place);
                hasTouched = true;
                break;
            }
        }
        return hasTouched;
    }

    bool UseSomething(HandReach reach) {
        constexpr float patience = 3;
        for (Entity* usable : ActiveEntities()) {
            if (!(usable->interaction.flags & InteractFlag::TakesUseButton) || used.contains(usable->slotIndex))
                continue;
            if (const auto* button = dynamic_cast<WallSwitch*>(usable); button && button->IsPressed()) continue;
            for (const PlacesOnFoot::Place& place : places.all) {
                if (!IsAtHand(player.hands, *usable, place, reach)) continue;
                used.insert(usable->slotIndex);
                const std::string deed = "uses " + Describe(*usable);
                if (const Entity* lid = FindLid(*usable, reach))
                    Blame(fmt::format("{} answers through {}", Describe(*usable), Describe(*lid)));
                while (Level().doorReadyTime > Level().levelTime)
                    Wait(0.1f);
                if (IsAtHand(player.hands, *usable, place, reach)) player.hands.Order(CommandWord::Interact);
                Wait(patience);
                Judge(deed, place);
                return true;
            }
        }
        return false;
    }

    // With whatever he has: a shot is enough for most. It needn't be from each place: they lie close together.
    bool BreakSomething() {
        constexpr float range = 600, breath = 0.2f;
        constexpr size_t step = 8;
        constexpr Vector3 eye{0, 0, 36};
        for (Entity* wall : ActiveEntities()) {
            const bool breaks = wall->kindId == Kinds::BreakableWall || wall->kindId == WallSwitch::Kind;
            if (!breaks || wall->collisionKind != CollisionKind::Brush || wall->damageMode != DamageMode::Takes)
                continue;
            for (size_t i = 0; i < places.all.size(); i += step) {
                const PlacesOnFoot::Place place = places.all[i];
                if (!FindOpenPart(*wall, place.at + eye, range, ContentMask::Shot)) continue;
                StandAt(player.hands, place);
                const std::string deed = "breaks " + Describe(*wall);
                Damage().ApplyDamage(*wall, {.inflictor = &Body(), .attacker = &Body(), .damage = wall->health});
                Wait(breath);
                Judge(deed, place);
                return true;
            }
        }
        return false;
    }

    void Judge(const std::string& deed, const PlacesOnFoot::Place& place) {
        for (size_t later = next + 1; later < words.size(); ++later) {
            if (!words[later].HasComeTrue() || !told.insert(later).second) continue;
            Blame(fmt::format("`{}` comes before `{}`: he {}, and gets there by{}", words[later].name, words[next].name,
                              deed, places.DescribeWayTo(place)));
        }
    }

    ScriptedPlayer player;
    PlacesOnFoot places;
    std::vector<Word> words;
    size_t next = 0;
    std::set<int32_t> touched, used; // by slot, since the last word came true
    std::set<size_t> told;
    bool hasFault = false;
};

bool TryMap(const std::string& map) {
    const MapSource level = BuiltLevel::ReadSource(map);
    const std::string* order = level.World().Find("_order");
    ShippedGame game(map);
    if (game.WaitFor(map)) return Trespasser(game, order ? *order : "").KeepsTheOrder();
    fmt::print("{} can't be played\n", map);
    return false;
}

} // namespace

int main(int count, char** arguments) {
    return RunMaps({arguments + 1, arguments + count}, TryMap) ? 0 : 1;
}
