#pragma once

#include "foundation/Service.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Entity;
class PlayerEntity;
class Vendor;
struct ActorRelation;
struct UserCommand;
enum class Question : int32_t;

// What a line of the talk panel asks for; Entity::orderMode remembers it.
enum class TalkMode : int32_t { None = 0, ThirdRow = 1, SecondRow = 2, FirstRow = 3 };

// Runs the command lines that keys, panels and menus send: a word of CommandWords.h and what follows it. Lines that
// mean nothing do nothing.
class PlayerCommands {
public:
    // Steering words change the command that is being built.
    void Execute(PlayerEntity& player, UserCommand& command, std::string_view line);
    // The few words that the debug page may send.
    void ExecuteRestricted(PlayerEntity& player, UserCommand& command, std::string_view line);

    // Somebody whom he is about to speak to turns round.
    static void Hail(PlayerEntity& player, Entity& character);
    void ToggleLamp(PlayerEntity& player);
    // The switch right before him that the use button would press, though he looks over it.
    static const Entity* FindSwitchAtHand(PlayerEntity& player);
    // On maps where weapons stay put away.
    void ToggleWeaponHolster(PlayerEntity& player);

private:
    using Words = std::vector<std::string>;
    // A command line on its way through a table of words.
    struct Invocation {
        PlayerCommands& commands;
        PlayerEntity& player;
        UserCommand& command;
        Words words;              // in lower case
        Vendor* driven = nullptr; // whom input drives instead of the player
    };
    struct WordHandler {
        std::string_view word;
        void (*run)(Invocation&);
    };
    static const WordHandler StoryWords[], ScriptedCharacterWords[], NormalWords[];
    static bool RunMatch(std::span<const WordHandler> handlers, Invocation& invocation);

    // PlayerCommands.cpp
    void OpenStoryPanel(PlayerEntity& player, int32_t step);
    void ToggleInfoPanel(PlayerEntity& player);
    void ClosePanels(PlayerEntity& player);
    void ToggleFreeMove(PlayerEntity& player);
    void Teleport(PlayerEntity& player, const Words& words);
    void SpawnItem(PlayerEntity& player, const Words& words);
    void KillSelf(PlayerEntity& player);
    void SetPropsHidden(bool hide);
    void IgniteNearbyCharacters(PlayerEntity& player);

    // WeaponCommands.cpp
    void Grant(PlayerEntity& player, const Words& words);
    void WieldByName(PlayerEntity& player, const Words& words);
    void UseSelectedItem(PlayerEntity& player);
    void NextWeapon(PlayerEntity& player);
    void PreviousWeapon(PlayerEntity& player);
    void SwitchToLastWeapon(PlayerEntity& player);
    void HolsterOrDraw(PlayerEntity& player);
    void RequestReload(PlayerEntity& player);

    // UseCommand.cpp
    void UseNearby(PlayerEntity& player);

    // TalkCommands.cpp
    void Talk(PlayerEntity& player, std::string_view line);
    void AnswerQuestion(PlayerEntity& player, Entity& character, Question question, TalkMode mode);
    void ConfrontCharacter(PlayerEntity& player, Entity& character, ActorRelation& relation, TalkMode mode);

    void ShowIndicator(PlayerEntity& player, int32_t kind);

    // HireDialogue.cpp
    void ReactToUse(PlayerEntity& player, Entity& character, TalkMode mode);
    bool Negotiate(PlayerEntity& player, Entity& character, TalkMode mode);
    void Hire(Entity& character);
    void Answer(PlayerEntity& player, Entity& character, int32_t reaction, int32_t category, int32_t line,
                int32_t count);
    void Greet(PlayerEntity& player, Entity& character);
    void GiveOrder(PlayerEntity& player, Entity& character, TalkMode mode, bool justHired);

    float lastConfrontTime = 0;
    float lastPlayerLineTime = 0;
    int32_t lastReactionCode = 0;
};

inline PlayerCommands& Commands() {
    return The<PlayerCommands>();
}
