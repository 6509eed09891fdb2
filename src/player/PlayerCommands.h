#pragma once

#include "entities/EntityRef.h"
#include "foundation/Service.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class Tone : int32_t;
class Character;
class Entity;
class PlayerEntity;
class Trader;
enum class PlayerAction;
struct Relation;
struct Gaze;
struct ItemDef;
struct Lines;
struct UserCommand;
enum class Question : int32_t;

// Runs the command lines that keys, panels and menus send: a word of CommandWords.h and what follows it. Lines that
// mean nothing do nothing.
class PlayerCommands {
public:
    // Steering words change the command that is being built.
    void Execute(PlayerEntity& player, UserCommand& command, std::string_view line);
    // The few words that the debug page may send.
    void ExecuteRestricted(PlayerEntity& player, UserCommand& command, std::string_view line);

    // Nothing while he sees a film.
    void Wield(PlayerEntity& player, const ItemDef& weapon);
    // Weapons that share a key take turns.
    void PressWeaponKey(PlayerEntity& player, PlayerAction key);
    void HolsterOrDraw(PlayerEntity& player);
    void Talk(PlayerEntity& player, Tone tone);

    void ToggleLamp(PlayerEntity& player);
    // Once a step, and when he presses the use button.
    void LookForUsable(const PlayerEntity& player);
    // The door or switch that the button would work.
    Entity* Usable() const;
    // Once a frame: whom that button, and his words, are meant for.
    void LookForListener(const PlayerEntity& player);
    // On maps where weapons stay put away.
    void PutWeaponAway(PlayerEntity& player);

private:
    using Words = std::vector<std::string>;
    // A command line on its way through a table of words.
    struct Invocation {
        PlayerCommands& commands;
        PlayerEntity& player;
        UserCommand& command;
        Words words;              // in lower case
        Trader* trader = nullptr; // in a shop
    };
    struct WordHandler {
        std::string_view word;
        void (*run)(Invocation&);
    };
    static const WordHandler TraderWords[], NormalWords[];
    static bool CanAct(const PlayerEntity& player);
    static bool RunMatch(std::span<const WordHandler> handlers, Invocation& invocation);

    // TrialCommands.cpp
    void Grant(PlayerEntity& player, const Words& words);
    void ToggleFreeMove(PlayerEntity& player);
    void Teleport(PlayerEntity& player, const Words& words);
    void SpawnItem(PlayerEntity& player, const Words& words);
    void KillSelf(PlayerEntity& player);
    void SetPropsHidden(bool hide);
    void IgniteNearbyCharacters(PlayerEntity& player);

    // WeaponCommands.cpp
    void Wield(PlayerEntity& player, const Words& words);
    void UseSelectedItem(PlayerEntity& player);
    void NextWeapon(PlayerEntity& player);
    void PreviousWeapon(PlayerEntity& player);
    void SwitchToLastWeapon(PlayerEntity& player);
    void RequestReload(PlayerEntity& player);

    // UseCommand.cpp
    void UseNearby(PlayerEntity& player);

    // TalkCommands.cpp
    void AnswerQuestion(PlayerEntity& player, Character& character, Question question, Tone tone);
    void ConfrontCharacter(PlayerEntity& player, Character& character, Relation& relation, Tone tone);

    // HireDialogue.cpp
    void TalkToFriend(PlayerEntity& player, Character& character, Tone tone);
    bool Negotiate(PlayerEntity& player, Character& character, Tone tone);
    void Hire(Character& character);
    static void Answer(PlayerEntity& player, Character& character, const Lines& lines);
    void GiveOrder(PlayerEntity& player, Character& character, Tone tone, bool justHired);

    struct SeenUsable {
        EntityRef entity;
        float time = 0; // when he last looked at it
    };

    float lastPlayerLineTime = 0;
    SeenUsable usable;
};

inline PlayerCommands& Commands() {
    return The<PlayerCommands>();
}
