#pragma once

// What characters decide, whatever their kind.
class MonsterAi {};
