#pragma once

#include <string>
#include <vector>

class PlacesOnFoot;
class ScriptedPlayer;

// Where somebody gets in and never out again: no steps of his lead back from there to the ways of people, to what may
// carry him or to a death, and he doesn't get out by trying either. One place of each pit, with the way there.
std::vector<std::string> FindPits(const PlacesOnFoot& places, ScriptedPlayer& player);
