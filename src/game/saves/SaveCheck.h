#pragma once

struct SaveRecordGroup;
struct LevelSnapshot;

// Whether loading will find all that it reads, asked while the running game still stands. A save that fails this was
// damaged or changed by hand: both throw, mostly a SaveError, saying what is wrong.
void CheckSavedLevel(const LevelSnapshot& level);
void CheckSavedEntity(const SaveRecordGroup& group);
