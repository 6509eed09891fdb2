#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"
#include "support/Expert.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <string_view>
#include <utility>

class Character;
class Entity;
class PlayerEntity;
class ShippedGame;
struct ItemDef;
struct NavNode;

// Somebody who plays the shipped game by the keys that people use. He knows the ways of characters, shoots at whoever
// attacks him, a little beside the mark and a moment late, and runs to and fro meanwhile. On the harder skills that
// costs too much: there he leaves his guns to the `Expert`.
class ScriptedPlayer {
public:
    explicit ScriptedPlayer(ShippedGame& game, uint32_t seed = 1) : game(game), random(seed) {}

    static constexpr int FramesPerSecond = 60;

    bool fights = true;
    bool isAverageShot = false;       // farther beside the mark and later, and from cover on no skill
    bool isQuiet = false;             // keeps the knife in his hand when he is attacked
    bool isInvulnerable = false;      // for whom only the way matters
    std::function<void()> afterFight; // on the harder skills: nobody is left in sight

    static PlayerEntity& Body();
    // Neither a journey nor a film nor the menu has taken the player out of the world.
    static bool IsPlaying();
    static bool IsHardGame();
    // In that gun, and in his pockets.
    static int32_t Rounds(const ItemDef& gun);
    static float Armour();

    void Wait(float seconds);
    // Holds the trigger.
    void Shoot(float seconds);
    // False when the game doesn't let him.
    bool Save(const std::string& name);
    // Goes on from that save, dead or alive. False when it can't be loaded.
    bool StartOver(const std::string& save);
    // A command line, such as "wield pistol" or "grant bullets 60".
    void Order(std::string_view line);
    void Wield(std::string_view weapon);
    static void HoldMouse(bool isDown);
    void PutAt(Vector3 place);
    void Look(float pitch, float yaw);
    void LookAt(Vector3 place);

    // False when he dies on the way, leaves the map or doesn't get there in time.
    bool GoTo(Vector3 place, float seconds, float near = 40);
    // Whether people walk there from where he is.
    static bool HasWayTo(Vector3 place);
    // Straight on, without looking for a way; swims where he must. Arrives at the latest when a film or an exit takes
    // him.
    bool WalkStraight(Vector2 place, float seconds);
    // The same, and off each edge with a leap. False when he falls short.
    bool LeapTo(Vector3 place, float seconds);
    // Through water, and out of it where the place is above.
    bool SwimTo(Vector3 place, float seconds);
    // On hands and knees, straight on.
    bool CrawlTo(Vector3 place, float seconds);
    // To the exit that leads to that map (`amber_0$from_cistern`: to that start of it), and through it.
    bool TravelTo(const std::string& map, float seconds);
    bool IsAttacked() const { return fights && IsPlaying() && FindAttacker(); }
    // Lets time pass, and shoots at whoever attacks him from where he stands.
    void HoldOut(float seconds);
    // Stands and fights until nobody attacks him any more, or time is up; false when he dies.
    bool FightOn(float seconds);
    // To where he stood before he took cover.
    void ComeBack();
    // In another map, or after a load.
    void ForgetFight();
    // Seeks out somebody of that name, and fights him whether he wants it or not.
    bool Attack(std::string_view name, float seconds);
    // Walks up to the place, looks at it and uses what is there.
    bool Use(Vector3 place);
    // The same with the weapon in his hand, or with a pipe where that is enough, for two seconds.
    void Strike(Vector3 place);
    // Walks up to the nearest thing of that item.
    bool Take(int32_t item);
    // Takes what lies in sight on this floor, but leaves first aid for when he needs it.
    void Gather();
    // Goes back for that when he is hurt.
    void HealUp();
    // Fetches the guns of the dead when he is short of rounds, from round the corner too.
    void Loot();
    // Goes to somebody of that name and says one of the command words for talking to him.
    bool Talk(std::string_view name, std::string_view word);
    // At a trader's: the offer at that place of a category, both counted from 1; and out again.
    void Buy(int category, int place);
    // What the harder skills ask for: the long barrel, and rounds.
    void StockUp();
    bool LeaveShop();
    // Sees films to their end, or skips them.
    bool SitThroughFilms(float seconds, bool skips);

private:
    static int ToFrames(float seconds);
    void Frame();
    void LetGo();
    static const NavNode* NodeAt(Vector3 place, bool isWalkedTo = false);
    void SetOut(Vector3 place);
    void Steer();
    void ChooseNext(Vector3 here);
    bool WaitsForLift();
    void SendLift(const Entity& lift);
    int FindSideRound() const;
    void HelpHimself();
    bool UseAhead(Vector3 place);
    bool TakeThing(Entity& found, float seconds);
    static bool IsShortWalk(Vector3 place);
    bool LeavesForLater(const Entity& thing);
    static bool HasPutAway();
    static bool CanReach(const Entity& target);
    static Character* FindPerson(std::string_view name);
    bool Attack(Character& somebody, float seconds);
    Entity* FindAttacker() const;
    void DrawGun();
    bool Fight();
    bool IsExpert() const;
    bool FightAsExpert();
    void EndFight();
    bool FightsOnTheWay();
    void AimAt(const Entity& attacker);
    static bool HasFloorUpTo(Vector3 place);
    static Vector3 PlaceBeside(float ahead, float aside);
    static bool HasFloor(float ahead, float aside);
    // The same for somebody who doesn't stop at once.
    static bool CanRun(float ahead, float aside);

    ShippedGame& game;
    std::mt19937 random;
    int frame = 0;

    std::set<std::pair<std::string, int32_t>> firstAid, outOfReach; // by map and slot, what he has left

    // The way
    Vector3 goal;
    const NavNode *next = nullptr, *last = nullptr, *lastNext = nullptr;
    Vector3 lastPlace;
    int idleSeconds = 0, secondsToNext = 0, detours = 0;
    bool leaps = false, skipsNode = false;
    bool isInAir = false;
    bool sendsLift = false;

    // The fight
    const Entity* attacker = nullptr;
    CharacterRef victim;
    int framesSinceSeen = 0, sidestep = 0, hurriesUntil = 0;
    Expert expert{*this, random};
    bool isInGunfight = false;
    std::optional<Vector3> post;                         // that he has left for cover
    std::map<std::string, std::optional<Vector3>> posts; // the same at each save
    bool stands = false;
    float missedYaw = 0, missedPitch = 0;
};
