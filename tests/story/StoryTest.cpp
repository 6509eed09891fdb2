/*
 * Plays short conversations between the player and one person of the story, and checks the lines,
 * money, items, flags and enemies that come of them. StoryStage builds a level with that speaker,
 * a locked door and the player. A test then greets the speaker, says yes to him or uses him, and
 * compares his last spoken line with a range of lines. Progress lives in the player's record, the
 * relation between the two and the global Story() and Level(), so every greeting changes what the
 * next one brings and the order of calls is the script of the test.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "player/PlayerEntity.h"
#include "story/ErrandSpots.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "story/StoryVoices.h"
#include "support/KindLevel.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fmt/format.h>
#include <string>
#include <tuple>
#include <vector>

using namespace Saying;

namespace {

// Somebody of the story, alone with the player.
class StoryStage {
public:
    // The name key makes an ordinary character of this kind into the person. The door gets the
    // label guide_lock_ with the chapter number, and a key of -1, which shows up as lock code -1.
    // Registering the player and creating the record come last, because the tests dereference
    // FindRelation without asking whether there is a relation.
    StoryStage(int32_t chapter, int32_t person, int32_t kind)
        : kind(kind),
          level({{.kind = kind, .keys = {{"name", std::string(CharacterNames::Key(person))}}, .origin = {0, 0, 30}},
                 {.kind = Kinds::TurningDoor,
                  .keys = {{"label", fmt::format("guide_lock_{}", chapter)}, {"key", "-1"}},
                  .size = {64, 8, 96},
                  .origin = {300, 0, 0}}}) {
        // The chapter goes in before anybody is greeted, for the same person has other lines in
        // another chapter.
        Level().chapter = chapter;
        player.ResetForNewGame();
        player.BeginLevel();
        player.position = {100, 0, 25};
        Relations().Register(player);
        Relations().CreateRecord(speaker, player);
    }

    void Greet() {
        // Without this an earlier line would still match in Said when the speaker keeps silent.
        speaker.voice.lastLine = {};
        speaker.dialogue.partner = &player;
        Story().Now().Greet(speaker, player);
        // Ten seconds pass after a greeting, so that two greetings in a row don't fall on the same
        // moment.
        Level().levelTime += 10;
    }

    // This is no mere question: it greets once and so moves the conversation on. Asking twice for
    // the same line means two greetings.
    bool GreetsWith(const Lines& lines) {
        Greet();
        return Said(lines);
    }

    void Agree() {
        // Yes is said to whatever question is open in the relation, so the greeting that asks it
        // has to come first. What the speaker replies is looked for in the next greeting.
        Question question = Relations().FindRelation(speaker, player)->question;
        // A failed ASSERT leaves this method but not the test that called it, which runs on with
        // the failure noted.
        ASSERT_NE(question, Question::None) << "nothing was asked";
        Story().Now().HearAnswer(speaker, question, TalkAnswer::Yes);
    }

    // True when the player can hire the speaker, or order him about.
    bool Use() {
        speaker.voice.lastLine = {};
        // AnswerPlayer returns true when the story has dealt with the use itself. The result is
        // turned round, so that false from Use means he had something to say, and true that he is
        // left to be hired or commanded.
        bool isAnswered = Story().Now().AnswerPlayer(speaker);
        Level().levelTime += 10;
        return !isAnswered;
    }

    // One of them.
    bool Said(const Lines& lines) const {
        const auto& [category, line, replyCategory, sound] = speaker.voice.lastLine;
        return category == lines.category && line >= lines.first && line < lines.first + std::max(lines.count, 1);
    }

    // Members are initialised in this order: the level needs the kind, and the three references
    // below point into the level. Moving one of them above the level would bind it to something
    // not yet built.
    int32_t kind;
    KindLevel level;
    PlayerEntity& player = level.Player();
    PlayerBelongings& carried = player.Record().carried;
    Character& speaker = *level.FindCharacter(kind);
};

TEST(Story, GuideOpensHisDoorForMoney) {
    const std::pair<int32_t, Lines> introductions[] = {{1, MerrowComesToAmber},
                                                       {2, MerrowComesToAbbey},
                                                       {3, MerrowComesToWorks},
                                                       {4, MerrowComesToDesert},
                                                       {6, MerrowComesToFjord}};
    for (const auto& [chapter, introduction] : introductions) {
        SCOPED_TRACE(chapter);
        StoryStage stage(chapter, Person::Merrow, Kinds::Thug);
        EXPECT_EQ(stage.speaker.person, Person::Merrow);
        EXPECT_TRUE(stage.GreetsWith(introduction));
        EXPECT_TRUE(stage.GreetsWith(MerrowOffersHelp));
        // One coin short of the price of ten: saying yes must then neither take the nine nor
        // unlock the door.
        stage.carried.money = 9;
        stage.Agree();
        stage.Greet();
        EXPECT_EQ(stage.carried.money, 9);
        EXPECT_EQ(stage.level.Find(Kinds::TurningDoor)->interaction.lockCode, -1);

        stage.carried.money = 10;
        const auto asks = [&] {
            return Relations().FindRelation(stage.speaker, stage.player)->question != Question::None;
        };
        // After the failed payment he doesn't have to ask again at once, so he is greeted until a
        // question is open. The limit of 20 keeps the test from hanging if he never asks.
        for (int greeting = 0; greeting < 20 && !asks(); ++greeting)
            stage.Greet();
        ASSERT_TRUE(asks());
        // Now the ten coins suffice: the money falls from 10 to 0 and the lock code goes from -1
        // to 0.
        stage.Agree();
        EXPECT_TRUE(stage.GreetsWith(MerrowOpensDoors));
        EXPECT_EQ(stage.carried.money, 0);
        Entity& door = *stage.level.Find(Kinds::TurningDoor);
        EXPECT_EQ(door.interaction.lockCode, 0);

        // Lock and label are put back as the constructor made them. The money is 0 by now, so the
        // greeting that follows can open the door on the strength of the earlier payment alone.
        door.interaction.lockCode = Interaction::LockedWithoutKey; // the level has begun anew
        door.label = fmt::format("guide_lock_{}", chapter);
        stage.Greet();
        EXPECT_EQ(door.interaction.lockCode, 0);
    }
}

TEST(Story, GuideAnswersABulletWithWordsAlone) {
    StoryStage stage(1, Person::Merrow, Kinds::Scout);
    Story().Now().Prepare(stage.speaker);
    Level().levelTime = 1;
    stage.speaker.side = Side::None;
    // The player stands at x = 100 and the speaker at x = 0, so a yaw of 180 points the player at
    // him. The aim has to be set before the shot is heard and the hurt dealt.
    stage.player.eulerAngles = {30, 180, 0}; // at his legs
    MakeNoise(stage.player, NoiseOf::Shot);
    stage.speaker.TakeHurt(&stage.player, 10);
    // Both halves matter: he has to complain in words, and the hurt must not make the player his
    // enemy.
    EXPECT_FALSE(stage.speaker.enemy);
    EXPECT_TRUE(stage.Said(MerrowIsShotAt));
}

TEST(Story, WhoSpeaksTurnsToWhomHeSpeaksTo) {
    StoryStage stage(2, Person::Merrow, Kinds::Thug);
    // The player is at larger x, which is yaw 0, so 180 turns the speaker's back to him. The
    // desired yaw is set too, or he could turn round by himself before he is greeted.
    stage.speaker.eulerAngles.y = stage.speaker.gait.desiredYaw = 180;
    stage.level.RunSeconds(1);
    stage.Greet();
    // A greeting can only start the turn; the level has to run for a while until the body has
    // followed.
    stage.level.RunSeconds(1.5f);
    EXPECT_TRUE(IsFacingTarget(stage.speaker, stage.player)) << stage.speaker.eulerAngles.y;
}

TEST(Story, CrakeGivesHisKnifeForACoin) {
    StoryStage stage(1, Person::Crake, Kinds::Bruiser);
    EXPECT_TRUE(stage.GreetsWith(CrakeBegs));
    stage.carried.money = 1;
    // The coin goes with the answer, but the knife comes with the next greeting, so the two are
    // checked on either side of it.
    stage.Agree();
    EXPECT_EQ(stage.carried.money, 0);
    EXPECT_TRUE(stage.GreetsWith(CrakeGetsCoin));
    EXPECT_EQ(stage.carried.inventory[ItemIndex::Knife], 1);
    EXPECT_TRUE(stage.GreetsWith(CrakeIsFriendly));
}

TEST(Story, WhoAsksInVainSpeaksOfOtherThingsInBetween) {
    // One person with the line in which he asks, and the line he puts in between.
    struct Row {
        int32_t chapter, person;
        Lines question, other;
    };
    for (const Row& row : {Row{1, Person::Tom, TomAsksForDrawing, TomSendsForDrawing},
                           Row{6, Person::Sten, StenOffersKey, StenSpeaksOfHimself}}) {
        StoryStage stage(row.chapter, row.person, Kinds::Bruiser);
        // The first three greetings may hold introductions and are not counted.
        for (int i = 0; i < 3; ++i)
            stage.Greet();
        int questions = 0, others = 0;
        for (int i = 0; i < 8; ++i) {
            stage.Greet();
            // Said gives a bool, which adds 0 or 1. Nobody answers the question here, so the eight
            // greetings have to split evenly, four with the question and four with the other line.
            questions += stage.Said(row.question);
            others += stage.Said(row.other);
        }
        EXPECT_EQ(questions, 4);
        EXPECT_EQ(others, 4);
    }
}

TEST(Story, FlagsOpenTheJournal) {
    StoryStage stage(3, Person::Stranger, Kinds::Thug);
    Story().SetStoryFlag(CopperFlag::HeardOfDunn);
    auto journal = Progress().Journal();
    // The size is asserted rather than expected, because entry 5 is read right after and a shorter
    // journal would be read past its end.
    ASSERT_EQ(journal.size(), 9u);
    EXPECT_TRUE(journal[5].isCurrent);
    EXPECT_FALSE(journal[0].isCurrent);
    EXPECT_EQ(Level().journalSignBrightness, 255) << "the HUD shows it";
}

TEST(Story, JournalDropsWhatIsOver) {
    // One journal entry with what opens it and what closes it. A 0 in ends or item, or an empty
    // map name, means that this way of closing doesn't apply, and each row uses one of the three.
    struct Row {
        int32_t chapter;
        size_t entry;
        int32_t opens, ends; // story flags
        int32_t item = 0;    // that it speaks of
        std::string_view behind{};
    };
    constexpr Row rows[] = {{1, 5, AmberFlag::HeardOfOfficer, AmberFlag::HandedInSignet},
                            {1, 11, AmberFlag::ReeveMadeKey, 0, ItemIndex::RedKey},
                            {3, 5, CopperFlag::HeardOfDunn, CopperFlag::DunnDied},
                            {4, 5, DuneFlag::HeardOfCistern, 0, 0, "dune_2"}};
    for (const auto& [chapter, entry, opens, ends, item, behind] : rows) {
        SCOPED_TRACE(fmt::format("objective_{}_{}", chapter, entry));
        StoryStage stage(chapter, Person::Stranger, Kinds::Thug);
        // No map name at first, so that an entry which is over behind a certain map can't be
        // closed before its turn.
        Level().mapName = "";
        const JournalEntry& line = Progress().Journal()[entry];
        EXPECT_FALSE(line.IsOpen());
        Story().SetStoryFlag(opens);
        // An entry about an item needs the flag and the item together. Rows without an item write
        // to slot 0, which isn't cleared again below.
        stage.carried.inventory[item] = 1;
        EXPECT_TRUE(line.IsOpen());
        if (ends) Story().SetStoryFlag(ends);
        // The red key shows this case: its entry is open while the key is carried, and closes when
        // the key is gone, with no flag to end it.
        if (item) stage.carried.inventory[item] = 0;
        if (!behind.empty()) Level().mapName = behind;
        EXPECT_FALSE(line.IsOpen());
    }
}

TEST(Story, JournalIsTheSameBesideTheWay) {
    StoryStage stage(4, Person::Stranger, Kinds::Thug);
    Story().SetStoryFlag(DuneFlag::HeardOfCistern);
    const JournalEntry& line = Progress().Journal()[5]; // over behind dune_1
    // Trials and shops are no steps of the way themselves, so their exit has to tell where the
    // player is. The same shop therefore comes twice: with an exit to dune_1 the entry is open,
    // with one to dune_2 it is over.
    for (const auto& [map, exit, isOpen] : {std::tuple{"trial_1", "dune_0$from_trial_1", true},
                                            {"shop_dune_5", "dune_1$from_shop_dune_5", true},
                                            {"shop_dune_5", "dune_2$from_shop_dune_5", false}}) {
        LevelRecord& level = Level();
        level.mapName = map;
        // Derived from the name, as in trial_1, which gives false, and shop_dune_5, which gives
        // true.
        level.isShop = level.mapName.starts_with("shop_");
        Entity* door =
            World().SpawnByClassName(MapKeys(std::vector<MapKeys::Pair>{{"classname", "map_exit"}, {"map", exit}}));
        EXPECT_EQ(line.IsOpen(), isOpen) << exit;
        // The exit is freed in each round, or the next row would find two exits that lead to
        // different maps.
        World().Free(*door);
    }
}

TEST(Story, AbbotWantsAProof) {
    StoryStage stage(2, Person::Mirren, Kinds::Bystander);
    // Eight greetings in a fixed order, all without the passport. A line that is added, dropped or
    // moved in his talk shifts those after it and fails here.
    for (const Lines& line :
         {MirrenGreets, MirrenTellsOfBellHouse, MirrenTellsOfPilgrim, MirrenWantsProof, MirrenSendsForPassport,
          MirrenTellsOfBellringers, MirrenTellsOfCell, MirrenAsksForPassport})
        EXPECT_TRUE(stage.GreetsWith(line)) << line.first;
    stage.carried.inventory[ItemIndex::Passport] = 1;
    // Putting the passport into the inventory doesn't tell the story about it; NoteItem does, as a
    // real pickup would have to.
    Story().Now().NoteItem(ItemIndex::Passport);
    EXPECT_TRUE(stage.GreetsWith(MirrenGetsPassport));
    EXPECT_EQ(stage.carried.inventory[ItemIndex::Passport], 0);
    // The passport is taken with one greeting and the cellar key is given with another, so a
    // further greeting is needed before the key can be counted.
    stage.Greet();
    EXPECT_EQ(stage.carried.inventory[ItemIndex::CellarKey], 1);
}

TEST(Story, DunnWaitsForHisTelegram) {
    StoryStage stage(3, Person::Dunn, Kinds::Guard);
    // False here means that he answers for the story and can't be hired yet.
    EXPECT_FALSE(stage.Use());
    stage.carried.inventory[ItemIndex::Telegram] = 1;
    Story().Now().NoteItem(ItemIndex::Telegram);
    EXPECT_FALSE(stage.Use());
    EXPECT_TRUE(stage.Said(DunnGetsTelegram));
    EXPECT_EQ(stage.carried.inventory[ItemIndex::Telegram], 0);
    // The second use took the telegram; the third makes him a companion, and by then the tower key
    // has been handed over.
    EXPECT_TRUE(stage.Use());
    EXPECT_EQ(stage.carried.inventory[ItemIndex::TowerKey], 1);
    EXPECT_EQ(CountCompanions(), 1);
}

TEST(Story, NobodySendsOneToDunnWhenHeIsDead) {
    for (int32_t person : {Person::Bess, Person::Loke}) {
        StoryStage stage(3, person, Kinds::Scout);
        stage.Use();
        // While Dunn lives, both have something else to say. Once the flag of his death is set,
        // the same use must bring the line for people with nothing to tell.
        EXPECT_FALSE(stage.Said(LeaveMeAlone));
        Story().SetStoryFlag(CopperFlag::DunnDied);
        stage.Use();
        EXPECT_TRUE(stage.Said(LeaveMeAlone));
    }
}

TEST(Story, ErrandsEndWithWhomTheyLeadTo) {
    // Whom an errand leads to, the flag that starts it and the objective that has to vanish with
    // him.
    struct Errand {
        int32_t chapter, person, heard;
        uint64_t objective;
    };
    constexpr Errand errands[] = {{2, Person::Mirren, BirchFlag::WasRefused, Objective::SpeakWithAbbot},
                                  {3, Person::Dunn, CopperFlag::FoundTelegram, Objective::BringTelegram},
                                  {4, Person::Dalia, DuneFlag::HeardOfDalia, Objective::SpeakWithDalia}};
    for (const Errand& errand : errands)
        for (const bool hasBegun : {true, false})
            for (const float damage : {1.0f, 2000.0f}) { // he speaks with the player no more, or with nobody
                SCOPED_TRACE(fmt::format("chapter {}, begun {}, damage {}", errand.chapter, hasBegun, damage));
                StoryStage stage(errand.chapter, errand.person, Kinds::Bystander);
                if (hasBegun) Story().SetStoryFlag(errand.heard);
                ASSERT_EQ(Objectives().IsActive(errand.objective), hasBegun);
                // Without a side he is hurt as a bystander of the story rather than as a friend or
                // foe.
                stage.speaker.side = Side::None;
                Damage().ApplyDamage(stage.speaker,
                                     {.inflictor = &stage.player, .attacker = &stage.player, .damage = damage});
                // Hearing of the errand comes after the harm this time. The objective must stay
                // closed even then, since it would send the player to somebody who can't end it.
                Story().SetStoryFlag(errand.heard);
                EXPECT_FALSE(Objectives().IsActive(errand.objective));
            }
}

TEST(Story, ScoutWantsToBeAskedOften) {
    StoryStage stage(4, Person::Farid, Kinds::Guard);
    // The first two uses are answered with words, one line each; the third passes through and
    // hires him, with the player as his leader.
    for (const Lines& line : {FaridWasLeftBehind, FaridWentAlone}) {
        EXPECT_FALSE(stage.Use());
        EXPECT_TRUE(stage.Said(line));
    }
    EXPECT_TRUE(stage.Use());
    EXPECT_TRUE(stage.Said(FaridComesAlong));
    EXPECT_EQ(stage.speaker.leader, &stage.player);
    EXPECT_EQ(CountCompanions(), 1);
}

TEST(Story, KeepersTellWhatIsBroken) {
    StoryStage stage(5, Person::Riva, Kinds::Bystander);
    // Trouble, cause and advice come in this order, one for each greeting.
    EXPECT_TRUE(stage.GreetsWith(RivaSays.trouble));
    EXPECT_TRUE(stage.GreetsWith(RivaSays.cause));
    EXPECT_TRUE(stage.GreetsWith(RivaSays.advice));
}

TEST(Story, SurveyorTellsWhatHeKnowsBeforeHeSpeaksOfMoney) {
    StoryStage stage(5, Person::Pim, Kinds::Scout);
    // Both of his stories have to be told before a use is left to the hiring.
    for (const Lines& words : {PimIsFree, PimTellsOfCart}) {
        EXPECT_FALSE(stage.Use());
        EXPECT_TRUE(stage.Said(words));
    }
    EXPECT_TRUE(stage.Use()) << "he comes along";
}

TEST(Story, DoctorWelcomesThePlayerHome) {
    StoryStage stage(0, Person::Nadir, Kinds::Bystander);
    Relation& relation = *Relations().FindRelation(stage.speaker, stage.player);
    // Meet is called directly, without a greeting: it alone has to make him say his first line and
    // follow the player. His second line then waits for the use.
    Story().Now().Meet(stage.speaker, stage.player, relation);
    EXPECT_TRUE(stage.Said(NadirIsAtHome.Line(0)));
    EXPECT_TRUE(Follows(stage.speaker, stage.player));
    // He follows already, yet a use must still be answered by the story, or the player would be
    // offered to hire him.
    EXPECT_FALSE(stage.Use()) << "he is nobody to be hired";
    EXPECT_TRUE(stage.Said(NadirIsAtHome.Line(1)));
}

TEST(Story, PrisonersComeAlongWhenTheirGuardsAreGone) {
    StoryStage stage(6, Person::Brisk, Kinds::Bruiser);
    // The partner is spawned after the stage is built, and the level runs a second so that both
    // are settled before anyone is asked.
    Character& partner =
        *ToCharacter(stage.level.Spawn({.kind = Kinds::Scout,
                                        .keys = {{"name", std::string(CharacterNames::Key(Person::Jute))}},
                                        .origin = {0, 200, 30}}));
    stage.level.RunSeconds(1);
    EXPECT_FALSE(stage.Use());
    EXPECT_FALSE(stage.Use());
    EXPECT_TRUE(stage.Said(BriskSays.ofGuards));
    // All three guards have to be dead. The flags are set directly, as no guard stands in this
    // level.
    for (int32_t guardDied : {FjordFlag::AlphaDied, FjordFlag::BravoDied, FjordFlag::CarrowDied})
        Story().SetStoryFlag(guardDied);
    EXPECT_TRUE(stage.Use());
    // Hiring one counts two, because the partner joins with him.
    EXPECT_EQ(CountCompanions(), 2);
    EXPECT_TRUE(IsCompanion(partner)) << "she comes with him, and takes orders too";
}

TEST(Story, OnlyPeopleOfTheFjordSendOneToItsPrisoners) {
    for (int32_t person : {Person::Orla, Person::Stranger}) {
        StoryStage stage(6, person, Kinds::Guard);
        // Orla belongs to the place, so the story answers and Use is false. The stranger gets no
        // answer from it, and Use is true.
        EXPECT_EQ(stage.Use(), person == Person::Stranger);
    }
}

// Lamplighter Hale waits on the landing, and later in the town.
TEST(Story, WhoeverDiesIsNotMetAgain) {
    StoryStage hale(AmberChapter::Number, Person::Hale, Kinds::Bystander);
    const PlacedKind inTown{.kind = Kinds::Bystander, .keys = {{"name", "lamplighterhale"}}, .origin = {0, 200, 30}};
    // The control case: while he lives, the same placement yields an active character. Without it
    // the check after his death would prove nothing.
    EXPECT_TRUE(hale.level.Spawn(inTown)->isActive);
    const Entity* voice =
        hale.level.Spawn({.kind = Kinds::Marker, .keys = {{"second_label", "hale_speaks"}}, .origin = {200, 0, 30}});
    Damage().ApplyDamage(hale.speaker, {.inflictor = &hale.player, .attacker = &hale.player, .damage = 1000});
    EXPECT_FALSE(hale.level.Spawn(inTown)->isActive);
    // The marker was placed before he died, so it has to be switched off by the death itself,
    // while the new copy of him is refused as it spawns.
    EXPECT_FALSE(voice->isActive) << "nor heard";
}

TEST(Story, HoltGoesToTheDoorThatThePlayerPointsAt) {
    StoryStage stage(2, Person::Holt, Kinds::Bruiser);
    Entity& door = *stage.level.Find(Kinds::TurningDoor);
    door.label = "order_door";
    // The door names the marker as its target. He has to walk to that place beside the door, not
    // to the door itself.
    door.labels.target = "beside_it";
    const Entity* place =
        stage.level.Spawn({.kind = Kinds::Marker, .keys = {{"label", "beside_it"}}, .origin = {200, 0, 30}});
    // Marks his orders as the story's before the player points at anything.
    stage.speaker.orders.isForStory = true;
    Story().Now().PointAt(door);
    EXPECT_EQ(stage.speaker.walk.target, place);
}

// They may have died in a map without that door.
TEST(Story, DoorOpensWhenNobodyIsLeftWhoCould) {
    StoryStage stage(2, Person::Mirren, Kinds::Bystander);
    Relation& relation = *Relations().FindRelation(stage.speaker, stage.player);
    constexpr int32_t bothDied = BirchFlag::HoltDied | BirchFlag::BrayDied;
    Story().SetStoryFlag(BirchFlag::HoltDied);
    Story().SetStoryFlag(BirchFlag::BrayDied);
    Story().SetStoryFlag(BirchFlag::PaidGuide);
    Story().Now().Meet(stage.speaker, stage.player, relation);
    // No door with the fitting label exists yet, so the first meeting must leave both flags
    // standing for a later map.
    EXPECT_EQ(stage.player.storyFlags & bothDied, bothDied);
    Entity* door = stage.level.Find(Kinds::TurningDoor);
    door->label = "both_dead";
    Story().Now().Meet(stage.speaker, stage.player, relation);
    // The whole word is compared: both flags of the dead are used up once the door is found, and
    // the flag of the paid guide, set beside them, must survive the clearing.
    EXPECT_EQ(stage.player.storyFlags, BirchFlag::PaidGuide); // his door stays open, too
}

TEST(Story, ForemanThreatensWhoeverSaysNothingAndThenFights) {
    StoryStage stage(3, Person::Brandt, Kinds::Guard);
    EXPECT_TRUE(stage.GreetsWith(BrandtStopsPlayer));
    // One warning, three provocations and then the attack make five greetings, none of them
    // answered by the player.
    for (int32_t times = 0; times < 3; ++times)
        EXPECT_TRUE(stage.GreetsWith(BrandtIsProvoked));
    EXPECT_TRUE(stage.GreetsWith(BrandtAttacks));
}

TEST(Story, ForemanComesHimselfWhenHisHelpersHarmNobody) {
    StoryStage stage(3, Person::Brandt, Kinds::Guard);
    stage.level.Spawn({.kind = Kinds::Bystander,
                       .keys = {{"name", std::string(CharacterNames::Key(Person::Hagen))}},
                       .origin = {-200, 0, 30}});
    // The cast holds because the kind asked for is ForemanSpot's own. Expect tells the spot whom
    // it waits for, before any time runs.
    static_cast<ForemanSpot*>(stage.level.Spawn({.kind = ForemanSpot::Kind, .origin = {0, 0, 25}}))
        ->Expect(stage.speaker);
    // Two checks bracket his patience: after 5 seconds he must not have attacked, after 20 in all
    // he must have.
    stage.level.RunSeconds(5);
    EXPECT_NE(stage.speaker.enemy, &stage.player);
    stage.level.RunSeconds(15);
    EXPECT_EQ(stage.speaker.enemy, &stage.player);
}

TEST(Story, WhoHasToldAllHeKnowsWaitsForAQuestionOrForNews) {
    StoryStage stage(3, Person::YoungerDunn, Kinds::Bystander);
    // He is greeted as often as he has lines, after which one more greeting must stay without
    // them. News, here the telegram, gives him one new line, and then he is silent again.
    for (int32_t line = 0; line < YoungerDunnSpeaksOfStrike.count; ++line)
        EXPECT_TRUE(stage.GreetsWith(YoungerDunnSpeaksOfStrike));
    EXPECT_FALSE(stage.GreetsWith(YoungerDunnSpeaksOfStrike));
    Story().SetStoryFlag(CopperFlag::DunnHasTelegram);
    EXPECT_TRUE(stage.GreetsWith(YoungerDunnIsHappy));
    EXPECT_FALSE(stage.GreetsWith(YoungerDunnIsHappy));
    // Greet sets the speaker's partner but not the player's. With the player turned to him and his
    // speech ending just now, it counts as a question, and the last line may be said again.
    stage.player.dialogue.partner = &stage.speaker;
    stage.player.voice.spokeUntil = Level().levelTime;
    EXPECT_TRUE(stage.GreetsWith(YoungerDunnIsHappy));
}

TEST(Story, StenHearsWhatIsSaidWhileHeSpeaks) {
    constexpr float restOfHisLine = 4, pause = 1;
    StoryStage stage(6, Person::Sten, Kinds::Bruiser);
    stage.carried.money = 50;
    stage.Greet();
    stage.Greet(); // the offer
    // The speaker is made to be still talking for 4 seconds, so that the yes falls into the middle
    // of his line.
    stage.speaker.voice.spokeUntil = Level().levelTime + restOfHisLine;
    stage.Agree();
    // Time moves on by 4 + 1 = 5 seconds, past the end of his line. The answer must have been kept
    // until then, or he would hand over no key.
    Level().levelTime += restOfHisLine + pause;
    stage.Greet();
    EXPECT_EQ(stage.carried.inventory[ItemIndex::BrassKey], 1);
}

TEST(Story, NobodyPaysForAKeyThatHeHas) {
    StoryStage stage(6, Person::Sten, Kinds::Bruiser);
    stage.carried.money = 50;
    stage.carried.inventory[ItemIndex::BrassKey] = 1;
    stage.Greet();
    stage.Greet(); // the offer
    // Agree fails when nothing is asked, so the offer still has to be made to a player who has the
    // key. It is the yes that must cost nothing: 50 stays 50.
    stage.Agree();
    stage.Greet();
    EXPECT_EQ(stage.carried.money, 50);
}

// Whom it hasn't to do with doesn't hear it: he is behind many walls.
TEST(Story, AShotBringsTheGuardsOfThePrisoners) {
    StoryStage stage(6, Person::Jute, Kinds::Scout);
    // Both guards stand at x = 400, turned to the player's side, and differ in their label and in
    // the sign of y. So a difference between them comes from the watcher's target.
    const auto placeGuard = [&](const char* label, float y) {
        return ToCharacter(stage.level.Spawn({.kind = Kinds::Thug,
                                              .keys = {{"side", "2"}, {"label", label}, {"angle", "180"}},
                                              .origin = {400, y, 30}}));
    };
    const Character *guard = placeGuard("posts", 300), *other = placeGuard("elsewhere", -300);
    stage.level.Spawn({.kind = Kinds::ShotWatcher, .keys = {{"target", "posts"}}, .origin = {0, 300, 30}});
    stage.player.storyFlags |= FjordFlag::BeyondSilentLine;
    stage.level.RunSeconds(1);
    EXPECT_FALSE(guard->enemy);
    // Just the time of the shot is recorded and no noise is made, so the guards can't have heard
    // it themselves; the watcher has to bring it to those it targets.
    stage.player.Record().lastNoisyShotTime = Level().levelTime;
    stage.level.RunSeconds(1);
    EXPECT_EQ(guard->enemy, &stage.player);
    EXPECT_FALSE(other->enemy);
}

TEST(Story, TheMarshalsMenStopFightingWhenHeFalls) {
    StoryStage stage(6, Person::Voss, Kinds::Bruiser);
    // The marshal and the soldier share side 2, which makes the soldier one of his men.
    stage.speaker.side = 2;
    Character& soldier =
        *ToCharacter(stage.level.Spawn({.kind = Kinds::Thug,
                                        .keys = {{"side", "2"}, {"angle", "180"}, {"temperament", "5"}},
                                        .origin = {300, 60, 30}}));
    stage.level.PlacePlayer({100, 0, 25}, ItemIndex::Pistol);
    MakeHostile(soldier, stage.player);
    stage.level.RunSeconds(1);
    // The soldier must really be fighting first, otherwise the checks below would pass without
    // anything having stopped him.
    ASSERT_EQ(soldier.enemy, &stage.player);
    // Only the story is told of the death; the marshal's body stays as it is.
    Story().Now().RememberDead(stage.speaker);
    // Checked after each second and not just at the end, since the armed player remains near and
    // the soldier might take him for an enemy again.
    for (int second = 0; second < 8; ++second) {
        stage.level.RunSeconds(1);
        EXPECT_FALSE(soldier.enemy) << "after " << second + 1 << " s";
    }
}

TEST(Story, ShotsMakePrisonersExpensive) {
    StoryStage stage(6, Person::Jute, Kinds::Scout);
    // The flag stands for the shot. It is set before the first word, so that the price is named in
    // the second.
    Story().SetStoryFlag(FjordFlag::GuardsHeardShot);
    EXPECT_FALSE(stage.Use());
    EXPECT_FALSE(stage.Use());
    EXPECT_TRUE(stage.Said(JuteSays.price));
    EXPECT_TRUE(Relations().HasFlag(stage.speaker, stage.player, RelationFlag::HireOffered)) << "the ring says so";
    // The price is tried from both sides: 499 is refused, and 500 hires her and leaves 0.
    stage.carried.money = 499;
    EXPECT_FALSE(stage.Use());
    stage.carried.money = 500;
    EXPECT_TRUE(stage.Use());
    EXPECT_EQ(stage.carried.money, 0);
}

} // namespace

// Who has something to say or to give isn't lost to a player who once came too near with a weapon.
TEST(Story, SomeForgiveAWeaponThatIsPutAway) {
    const std::pair<int32_t, int32_t> people[] = {{1, Person::Tom},  {3, Person::Quint}, {4, Person::Dalia},
                                                  {4, Person::Noor}, {4, Person::Bez},   {6, Person::Gale}};
    for (const auto& [chapter, person] : people) {
        StoryStage stage(chapter, person, Kinds::Bystander);
        Relation& relation = *Relations().FindRelation(stage.speaker, stage.player);
        Relations().SetRelationState(relation, RelationState::Hostile);
        // Meeting him with a pistol in hand must keep the hostility. The same meeting with no
        // weapon, right after, turns the relation neutral, so the weapon is the one thing that
        // differs.
        stage.carried.weapon = ItemTable::Find(ItemIndex::Pistol);
        Story().Now().Meet(stage.speaker, stage.player, relation);
        EXPECT_EQ(relation.state, RelationState::Hostile) << person;
        stage.carried.weapon = nullptr;
        Story().Now().Meet(stage.speaker, stage.player, relation);
        EXPECT_EQ(relation.state, RelationState::Neutral) << person;
    }
}
