/*
 * Gives the words that open a command line one spelling, as string views fixed at compile time.
 * Code that writes a line and code that reads it can share these constants, so a word is changed
 * in one place. The views point at literals, which last as long as the program, so they may be
 * kept without a copy.
 */
#pragma once

#include <string_view>

// The first word of every command line.
namespace CommandWord {
inline constexpr std::string_view MoveLeft = "moveleft";
inline constexpr std::string_view MoveRight = "moveright";
inline constexpr std::string_view MoveForward = "moveforward";
inline constexpr std::string_view MoveBack = "moveback";
// None of the words holds a space, which keeps a word apart from the arguments after it.
inline constexpr std::string_view Wield = "wield"; // and the name of a weapon
inline constexpr std::string_view Grant = "grant"; // and what, and how much
inline constexpr std::string_view UseItem = "useitem";
inline constexpr std::string_view NextWeapon = "nextweapon";
// The constant's name and its word differ here: the line says prev.
inline constexpr std::string_view PreviousWeapon = "prevweapon";
inline constexpr std::string_view LastWeapon = "lastweapon";
inline constexpr std::string_view Holster = "holster";
inline constexpr std::string_view Reload = "reload";
inline constexpr std::string_view Invulnerable = "invulnerable";
inline constexpr std::string_view Untargetable = "untargetable";
inline constexpr std::string_view FreeMove = "freemove";
inline constexpr std::string_view Lamp = "lamp";
inline constexpr std::string_view Teleport = "teleport"; // and x y z
inline constexpr std::string_view GoToMap = "gotomap";   // and a map request
inline constexpr std::string_view SpawnItem = "spawnitem";
inline constexpr std::string_view LeaveShop = "leaveshop";
inline constexpr std::string_view KillSelf = "killself";
inline constexpr std::string_view HideProps = "hideprops";
inline constexpr std::string_view ShowProps = "showprops";
inline constexpr std::string_view Ignite = "ignite";
inline constexpr std::string_view Interact = "interact";
inline constexpr std::string_view TalkFirst = "talkfirst";
inline constexpr std::string_view TalkSecond = "talksecond";
inline constexpr std::string_view TalkThird = "talkthird";
} // namespace CommandWord
