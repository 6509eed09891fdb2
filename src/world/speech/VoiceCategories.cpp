/*
 * Holds a table of spoken lines by category and answers questions about its rows. MakeCategories
 * writes the rows, VoiceCategories completes them at its first call, with pitches by speaker and
 * numbers for lines that need a sound of their own, and the other functions read the result. A row
 * is found by its place, so ids must run from 1 without a gap, which is checked while compiling.
 * Lines are counted from 0 within their row, and answers are lines of the category in answeredBy.
 * A row with answersLike borrows the answers of another.
 */
#include "world/speech/VoiceCategories.h"

#include "assets/sounds/SoundEventCatalogue.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>

using namespace Saying;
using enum SpeakerFace;

namespace {

constexpr int32_t Silence = SoundEventCatalogue::Silence;

// What the traveller says to anything else that he is told: he asks on, and excuses himself with who is angry.
constexpr int32_t AsksOn[] = {7, 12, 13, 14}, ExcusesHimself[] = {20, 21};

// clang-format off
constexpr std::vector<VoiceCategory> MakeCategories() { return {
    {.id = Greeting, .name = "greeting", .sounds = {519, 527, 528, 529, 530, 531, 532, 533, 534, 520, 521, 522, 523,
     524, 220, 224}, .answeredBy = PlayerIsKind, .answers = {{0, {2, 4}}, {1, {3, 4, 6}}, {2, {7, 8}}, {3, {0, 1}},
     {4, {20}}, {5, {7, 8, 9}}, {6, {20, 22}}, {7, {22}}, {8, {6, 7}}, {9, {7, 8, 9}}, {10, {16, 17}}, {11, {16, 22}},
     {12, {0, 16}}, {13, {7, 8}}, {14, {16, 1}}, {15, {16, 1}}}, .answersOnly = {4, 6, 7, 11}},
    {.id = SecondGreeting, .name = "second_greeting", .face = Angry, .sounds = {530, 532}, .answeredBy =
     PlayerIsKind},
    {.id = PlayerIsKind, .name = "player_is_kind", .speaker = Person::Traveller, .lines = 25, .sounds = {772, 774,
     775, 776, 777, 778, 779, 780, 781, 773}, .answeredBy = Greeting, .answers = {{2, {7, 8, 2, 13}}, {3, {13, 9, 7,
     2}}, {4, {3, 10, 12, 15, 14}}, {5, {10, 3}}, {6, {8, 2}}, {7, {11, 7, 10}}, {8, {11, 7, 10}}, {9, {11, 7,
     10}}, {10, {1}}, {11, {2, 9, 13, 7}}, {12, {11, 2, 13}}, {13, {11, 2, 13}}, {14, {11, 2, 13}}, {15, {10, 3}},
     {16, {10, 3, 14}}, {17, {3, 14}}, {18, {8, 2}}, {19, {3, 11}}, {20, {0, 10}}, {21, {0, 10}}, {22, {10, 3, 14}},
     {23, {11, 7}}, {24, {10, 3}}}, .roughAnswers = {{2, {9, 15, 1}}, {3, {3, 12, 15}}, {4, {8, 10, 4}}, {10, {0,
     13, 6}}, {11, {9, 12, 14}}}, .answersOnly = {0, 1, 5, 6, 7, 8, 9, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21,
     22, 23, 24}},
    {.id = Chat, .name = "chat", .sounds = {213, 214, 225, 226, 227, 228, 229, 230, 231, 232, 215, 216, 217, 218, 219,
     220, 221, 222, 223, 224}, .answeredBy = Chat, .answers = {{0, {1, 5, 2, 10, 17}}, {1, {0}}, {3, {4, 0, 13, 9,
     11}}, {4, {0, 5, 13}}, {5, {0}}, {6, {3}}, {7, {12, 9}}, {8, {18, 3, 0, 11}}, {10, {11}}, {12, {0, 3, 18}}, {15,
     {18, 16, 11, 0, 13}}, {16, {11, 13}}, {17, {0, 2}}, {18, {16}}, {19, {18, 0, 6}}}, .answersOnly = {0, 3, 12,
     18}},
    {.id = ToStranger, .name = "to_stranger", .face = Angry, .sounds = {587, 589, 590, 591, 592, 593, 594, 595, 596,
     588, 586}, .answeredBy = PlayerIsKind},
    {.id = ToPest, .name = "to_pest", .face = Angry, .sounds = {597, 606, 607, 608, 609, 610, 611, 612, 613, 598, 599,
     600, 601, 602, 603, 604, 605}, .answeredBy = PlayerIsKind},
    {.id = LastWarning, .name = "last_warning", .face = Angry, .sounds = {614, 615}},
    {.id = PlayerIsRude, .name = "player_is_rude", .speaker = Person::Traveller, .face = Angry, .sounds = {793, 795,
     796, 797, 798, 799, 800, 801, 802, 794, 792}, .answeredBy = SecondGreeting},
    {.id = PlayerInsults, .name = "player_insults", .speaker = Person::Traveller, .sounds = {803, 812, 813, 814, 815,
     816, 817, 818, 819, 804, 805, 806, 807, 808, 809, 810, 811}},
    {.id = PlayerThreatens, .name = "player_threatens", .speaker = Person::Traveller, .face = Angry, .sounds = {820,
     821}},
    {.id = PlayerCalls, .name = "player_calls", .speaker = Person::Traveller, .sounds = {748, 749, 750, 751, 752}},
    {.id = PlayerHurries, .name = "player_hurries", .speaker = Person::Traveller, .sounds = {767, 768, 769, 770,
     771}},
    {.id = PlayerTellsToWait, .name = "player_tells_to_wait", .speaker = Person::Traveller, .sounds = {759, 760, 761,
     762, 763}},
    {.id = PlayerSendsAhead, .name = "player_sends_ahead", .speaker = Person::Traveller, .sounds = {329, 330, 331,
     332, 333}},
    {.id = CompanionFights, .name = "companion_fights", .sounds = {310, 311, 312, 313, 314}, .range = 190},
    {.id = CompanionIsHit, .name = "companion_is_hit", .face = Angry, .sounds = {340, 341}},
    {.id = CompanionIsHurt, .name = "companion_is_hurt", .sounds = {342, 346}},
    {.id = HirePrices, .name = "hire_prices", .sounds = {296, 297, 298, 299, 300, 301, 302, 303, 294, 295, 326, 328,
     327, 325, 304, 305, 315, 316, 336, 1078, 1079, 1084, 1085}},
    {.id = PlayerPoints, .name = "player_points", .speaker = Person::Traveller, .sounds = {738, 739, 740, 741, 742}},
    {.id = HireAnswers, .name = "hire_answers", .sounds = {319, 320, 306, 307, 334, 335, 317, 318, 321, 322, 323, 308,
     307, 309}, .otherFaces = {{6, Angry}, {7, Angry}}},
    {.id = Attack, .name = "attack", .face = Angry, .sounds = {256, 244, 245, 243, 255, 254, 242, 247, 248, 246},
     .range = 190},
    {.id = Challenge, .name = "challenge", .face = Angry, .sounds = {646, 647, 648, 649, 882, 822, 823, 875, 879, 881,
     866, 873, 868, 869, 870, 871, 872, 867, 1053, 1054, 1106, 1226, 888, 878, 877, 874, 1232, 1234, Silence, 876},
     .otherFaces = {{4, Friendly}, {5, Calm}, {6, Calm}, {7, Calm}, {8, Calm}, {9, Friendly}, {10, Calm}, {11, Calm},
     {12, Calm}, {22, Calm}, {28, Calm}}, .answeredBy = PlayerIsKind, .answers = {{7, {3, 4}}, {8, {20, 22}}, {12,
     {22}}, {13, {22}}, {14, {22}}, {26, {9}}, {27, {9, 8}}}},
    {.id = WeaponWarning, .name = "weapon_warning", .face = Angry, .sounds = {651, 652, 653}},
    {.id = Grumbling, .name = "grumbling", .sounds = {855, 858, 859, 860, 861, 862, 863, 864, 865, 856, 857},
     .answeredBy = Chat, .answers = {{0, {18, 0, 6}}, {1, {18, 0, 6}}, {2, {18, 0, 6}}, {3, {18, 0, 6}}, {4, {18, 0,
     6}}, {5, {18, 0, 6}}, {6, {18, 0, 6}}, {7, {18, 0, 6}}, {8, {18, 0, 6}}, {9, {18, 0, 6}}, {10, {18, 0, 6}}}},
    {.id = OfMerrow, .name = "merrow", .speaker = Person::Merrow, .lines = 25, .sounds = {514, 501, 502, 503, 513,
     505, 506, 499, 500, 507, 504, 512, 508, 509, 510, 511, 513, 517, 515, 516, 518}, .otherFaces = {{1, Friendly},
     {2, Friendly}, {3, Friendly}, {4, Angry}, {5, Angry}, {6, Angry}, {9, Friendly}, {11, Angry}, {12, Friendly},
     {16, Angry}, {21, Angry}, {22, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {8, 14}}, {7, {22}}, {8,
     {22}}, {10, {16}}, {12, {8, 14}}, {13, {0}}, {14, {22}}, {15, {8}}, {17, {8, 14}}, {18, {8}}, {19, {8}}, {20,
     {8}}, {23, {16, 22}}, {24, {0, 22}}}},
    {.id = OfCrake, .name = "crake", .speaker = Person::Crake, .sounds = {883, 884, 885, 886}, .answeredBy =
     PlayerIsKind, .answers = {{0, {3, 4}}, {1, {0, 14}}, {2, {17, 1}}, {3, {0, 14}}}},
    {.id = Pain, .name = "pain", .face = Angry, .sounds = {1115, 1116, 1121, 1122, 1119, 1120, 1117, 1118, 1051, 1052,
     257, 258, 259}, .otherFaces = {{10, Calm}, {11, Calm}, {12, Calm}}},
    {.id = ToReeve, .name = "to_reeve", .speaker = Person::Traveller, .face = Angry, .lines = 3, .sounds = {782, 828},
     .otherFaces = {{1, Calm}}},
    {.id = OfKolb, .name = "kolb", .speaker = Person::Kolb, .face = Angry, .sounds = {392, 393, 403, 397, 398, 399,
     400, 402, 395, 396, 401, 394, 404, 405, 406}, .answeredBy = PlayerIsKind, .answers = {{0, {22}}, {1, {22}}, {2,
     {22}}, {3, {24}}, {5, {8}}, {8, {22}}}},
    {.id = Strike, .name = "strike", .sounds = {249, 250, 251, 252, 253}},
    {.id = OfReeve, .name = "reeve", .speaker = Person::Reeve, .sounds = {412, 413, 422, 414, 421, 419, 423, 426, 424,
     425, 428, 429, 430, 427, 431, 432, 431, 415, 417, 418, 420, 416, 434, 435, 436}, .answeredBy = PlayerIsKind,
     .answers = {{2, {16}}, {10, {12}}, {11, {18}}, {12, {0}}, {13, {22}}, {14, {16}}, {15, {16}}, {16, {16}}, {17,
     {19, 22}}, {18, {22}}, {19, {22}}, {20, {22}}, {21, {22}}}},
    {.id = OfIvo, .name = "ivo", .speaker = Person::Ivo, .sounds = {368, 371, 367, 365, 366, 369, 370}, .answeredBy =
     PlayerIsKind, .answers = {{0, {8, 14}}, {1, {7, 8}}, {2, {7, 8}}, {3, {0, 16}}, {4, {0, 16}}, {5, {1, 16}}, {6,
     {3, 4}}}},
    {.id = OfBystanders, .name = "bystanders", .speaker = Person::Tom, .sounds = {6, 4, 5, 0, 616, 617, 618, 619, 620,
     621, 622, 623, 624, 625, 626, 627}, .answeredBy = PlayerIsKind, .answers = {{0, {17}}, {1, {22}}, {2, {20, 22}},
     {3, {16}}, {4, {3, 4}}, {5, {3, 4}}, {10, {18}}, {11, {1, 15}}, {13, {0, 15}}, {14, {3, 4}}, {15, {0, 14}}}},
    {.id = Agreement, .name = "agreement", .speaker = Person::Traveller, .sounds = {765, 766}},
    {.id = Refusal, .name = "refusal", .speaker = Person::Traveller, .face = Angry, .lines = 3, .sounds = {784, 785}},
    {.id = OfMirren, .name = "mirren", .speaker = Person::Mirren, .sounds = {438, 455, Silence, 451, 453, 450, 443,
     444, 445, 442, 447, 441, 446, 437, 439, 449, 448, 452, 440, 454}, .otherFaces = {{6, Angry}, {7, Angry}, {8,
     Angry}, {19, Friendly}}, .answeredBy = PlayerIsKind, .answers = {{0, {5}}, {1, {7, 14}}, {3, {7, 14}}, {4, {15}},
     {5, {22}}, {9, {0, 8}}, {10, {8, 14}}, {11, {0, 16}}, {12, {16, 17}}, {13, {0, 14}}, {14, {0, 15}}, {15, {12,
     14}}, {16, {16}}, {17, {22}}, {18, {15}}}},
    {.id = OfKrell, .name = "krell", .speaker = Person::Krell, .face = Angry, .sounds = {349, 349, 361, 362, 363, 364,
     351, 352, 353, 354, 355, 356, 357, 358, 359, 360, 348}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3,
     Calm}, {4, Calm}, {5, Calm}}},
    {.id = OfBrandt, .name = "brandt", .speaker = Person::Brandt, .face = Angry, .lines = 12, .sounds = {482, 474,
     475, 476, 477, 478, 479, 480, 481, 1229}, .answeredBy = PlayerIsKind, .answers = {{0, {11, 24}}, {1, {22}}, {2,
     {24}}, {3, {19, 22}}, {4, {20, 24}}, {6, {16}}}},
    {.id = OfHagen, .name = "hagen", .speaker = Person::Hagen, .sounds = {324}},
    {.id = OfQuint, .name = "quint", .speaker = Person::Quint, .lines = 24, .sounds = {568, 583, 582, 577, 578, 579,
     580, 581, 567, 572, 573, 574, 575, 576, 566, 584, 569, 570, 571, 563, 564, 565, 585},
     .otherFaces = {{16, Angry}, {17, Angry},
     {18, Angry}, {19, Angry}, {20, Angry}, {21, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {12, 18}}, {2,
     {14, 16}}, {3, {1}}, {4, {0, 16}}, {5, {0, 14}}, {6, {0, 14}}, {7, {15, 16}}, {8, {15, 16}}, {9, {4}}, {10,
     {15}}, {11, {0, 16}}, {12, {0}}, {13, {0, 16}}, {14, {16, 17}}, {15, {8, 16}}, {22, {13}}, {23, {15}}}},
    {.id = OfTove, .name = "tove", .speaker = Person::Tove, .sounds = {631, 632, 629, 628, 633}},
    {.id = OfDunn, .name = "dunn", .speaker = Person::Dunn, .lines = 16, .sounds = {689, 690, 691, 692, 693, 687, 688,
     682, 683, 684, 685, 686, 1088, 1105}, .answeredBy = PlayerIsKind, .answers = {{0, {14, 15}}, {1, {18}}, {2,
     {17}}, {3, {15}}, {4, {16}}, {14, {0}}, {15, {0}}}},
    {.id = OfJann, .name = "jann", .speaker = Person::Jann, .sounds = {237, 238, 239, 240, 241}, .answeredBy =
     PlayerIsKind, .answers = {{0, {8}}, {1, {17}}, {2, {0, 17}}, {3, {18}}, {4, {6}}}},
    {.id = OfBess, .name = "bess", .speaker = Person::Bess, .lines = 7, .sounds = {409, 410, 411, 407, 408}},
    {.id = OfMalk, .name = "malk", .speaker = Person::Malk, .face = Angry, .sounds = {666, 667, 678, 679, 680, 681,
     668, 669, 670, 671, 672, 673, 674, 675, 676, 677}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3, Calm}, {4,
     Calm}, {5, Calm}}},
    {.id = OfSabo, .name = "sabo", .speaker = Person::Sabo, .sounds = {456, 457, 461, 462, 463, 464, 458, 459, 460},
     .otherFaces = {{6, Angry}, {7, Angry}, {8, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {7, 14}}, {1,
     {19}}, {2, {15}}, {3, {0, 15}}, {4, {0, 8}}, {5, {12, 14}}}},
    {.id = OfRiva, .name = "riva", .speaker = Person::Riva, .sounds = {260, 261, 265, 266, 267, 268, 262, 263, 264},
     .otherFaces = {{6, Angry}, {7, Angry}, {8, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {7, 14}}, {1,
     {19}}, {2, {15}}, {3, {15, 18}}, {4, {16, 17}}, {5, {0}}}},
    {.id = OfKesh, .name = "kesh", .speaker = Person::Kesh, .face = Angry, .sounds = {483, 484, 495, 496, 497, 498,
     485, 486, 487, 488, 489, 490, 491, 492, 493, 494}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3, Calm}, {4,
     Calm}, {5, Calm}}},
    {.id = OfDiggers, .name = "diggers", .speaker = Person::Clay, .sounds = {658, 659, 660, 661, 662, 663, 664, 665,
     654, 655, 656, 657}, .otherFaces = {{8, Angry}, {9, Angry}, {10, Angry}, {11, Angry}}, .answeredBy =
     PlayerIsKind, .answers = {{0, {18}}, {1, {6}}, {2, {8, 18}}, {3, {8, 14}}, {4, {0, 16}}, {5, {22}}, {6, {8, 14}},
     {7, {17}}}},
    {.id = OfNoor, .name = "noor", .speaker = Person::Noor, .sounds = {53, 54, 55, 56, 50, 51, 52}, .otherFaces = {{1,
     Angry}, {2, Angry}, {3, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {18}}, {4, {0, 16}}, {5, {16}}, {6,
     {0}}}},
    {.id = OfBez, .name = "bez", .speaker = Person::Bez, .sounds = {469, 473, 465, 466, 467, 468, 470, 471, 472},
     .otherFaces = {{6, Angry}, {7, Angry}, {8, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {15, 16}}, {1,
     {0, 17}}, {2, {0, 14}}, {3, {0, 17}}, {4, {16}}, {5, {1}}}},
    {.id = OfLune, .name = "lune", .speaker = Person::Lune, .face = Angry, .sounds = {269, 270, 282, 283, 284, 285,
     271, 272, 273, 274, 275, 276, 277, 278, 279, 280, 281}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3,
     Calm}, {4, Calm}, {5, Calm}}, .range = 190},
    {.id = OfIld, .name = "ild", .speaker = Person::Ild, .face = Angry, .sounds = {535, 536, 547, 548, 549, 550, 537,
     538, 539, 540, 541, 542, 543, 544, 545, 546}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3, Calm}, {4,
     Calm}, {5, Calm}}, .range = 190},
    {.id = OfFarid, .name = "farid", .speaker = Person::Farid, .sounds = {233, 234, 235, 337}},
    {.id = OfSim, .name = "sim", .speaker = Person::Sim, .sounds = {559, 560, 561, 562, 555, 556, 557, 558},
     .otherFaces = {{4, Angry}, {5, Angry}, {6, Angry}, {7, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {8,
     14}}, {1, {0, 14}}, {2, {0}}, {3, {16, 17}}}},
    {.id = OfYusra, .name = "yusra", .speaker = Person::Yusra, .sounds = {391, 390}, .otherFaces = {{1, Angry}},
     .answeredBy = PlayerIsKind},
    {.id = OfDalia, .name = "dalia", .speaker = Person::Dalia, .sounds = {12, 23, 24, 25, 20, 21, 22, 13, 14, 15, 26,
     16, 17, 18, 19}, .otherFaces = {{1, Angry}, {7, Angry}, {8, Angry}, {9, Angry}}, .answeredBy = PlayerIsKind,
     .answers = {{0, {15}}, {2, {16}}, {3, {20}}, {4, {15}}, {5, {15}}, {6, {1, 15}}, {10, {16}}, {11, {16}}, {12,
     {16}}, {13, {17}}, {14, {22}}}},
    {.id = OfSten, .name = "sten", .speaker = Person::Sten, .sounds = {637, 638, 644, 645, 642, 643, 634, 635, 636,
     639, 640, 641}, .otherFaces = {{9, Angry}, {10, Angry}, {11, Angry}}, .answeredBy = PlayerIsKind, .answers = {{2,
     {16}}, {3, {16}}, {4, {22}}, {5, {22}}, {6, {0, 8}}, {7, {0}}, {8, {12, 14}}}},
    {.id = FjordGreeting, .name = "fjord_greeting", .sounds = {1099, 1107, 1108, 1109, 1110, 1111, 1112, 1113, 1114,
     1100, 1101, 1102, 1103, 1104, 1022, 1026}, .answeredBy = PlayerIsKind, .answersLike = Greeting},
    {.id = FjordSecondGreeting, .name = "fjord_second_greeting", .face = Angry, .sounds = {1110, 1112}, .answeredBy =
     PlayerIsKind},
    {.id = FjordReply, .name = "fjord_reply", .sounds = {1191, 1193, 1194, 1195, 1196, 1197, 1198, 1199, 1200, 1192},
     .answeredBy = FjordGreeting, .answersLike = PlayerIsKind},
    {.id = FjordChat, .name = "fjord_chat", .sounds = {1015, 1016, 1027, 1028, 1029, 1030, 1031, 1032, 1033, 1034,
     1017, 1018, 1019, 1020, 1021, 1022, 1023, 1024, 1025, 1026}, .answeredBy = FjordChat, .answersLike = Chat},
    {.id = FjordGrumbling, .name = "fjord_grumbling", .sounds = {1201, 1204, 1205, 1206, 1207, 1208, 1209, 1210, 1211,
     1202, 1203}, .answeredBy = FjordChat, .answersLike = Grumbling},
    {.id = FjordToStranger, .name = "fjord_to_stranger", .face = Angry, .sounds = {1147, 1149, 1150, 1151, 1152, 1153,
     1154, 1155, 1156, 1148, 1146}, .answeredBy = PlayerIsKind},
    {.id = FjordToPest, .name = "fjord_to_pest", .face = Angry, .sounds = {1157, 1166, 1167, 1168, 1169, 1170, 1171,
     1172, 1173, 1158, 1159, 1160, 1161, 1162, 1163, 1164, 1165}, .answeredBy = PlayerIsKind},
    {.id = FjordLastWarning, .name = "fjord_last_warning", .face = Angry, .sounds = {1174, 1175}},
    {.id = FjordCompanionFights, .name = "fjord_companion_fights", .sounds = {1073, 1074, 1075, 1076, 1077}},
    {.id = FjordCompanionIsHit, .name = "fjord_companion_is_hit", .face = Angry, .sounds = {1081, 1082}},
    {.id = FjordCompanionIsHurt, .name = "fjord_companion_is_hurt", .sounds = {1083, 1087}},
    {.id = FjordAttack, .name = "fjord_attack", .face = Angry, .sounds = {1069, 1057, 1058, 1056, 1068, 1067, 1055,
     1060, 1061, 1059}},
    {.id = FjordChallenge, .name = "fjord_challenge", .face = Angry, .sounds = {1184, 1185, 1186, 1187, 1228, Silence,
     Silence, 1221, 1225, 1227, 1212, 1219, 1214, 1215, 1216, 1217, 1218, 1213, 1053, 1054, 1106, 1226, 1233, 1224,
     1223, 1220, 1232, 1234, Silence, 1222}, .otherFaces = {{4, Friendly}, {5, Calm}, {6, Calm}, {7, Calm}, {8, Calm},
     {9, Friendly}, {10, Calm}, {11, Calm}, {12, Calm}, {22, Calm}, {28, Calm}}},
    {.id = FjordWeaponWarning, .name = "fjord_weapon_warning", .face = Angry, .sounds = {1188, 1189, 1190}},
    {.id = OfBrisk, .name = "brisk", .speaker = Person::Brisk, .sounds = {1035, 1036, 1037, 1049, 1050, 1038, 1039,
     1040, 1041, 1043, 1044, 1046, 1047, 1048}},
    {.id = OfJute, .name = "jute", .speaker = Person::Jute, .sounds = {1123, 1124, 1125, 1137, 1138, 1126, 1127, 1128,
     1129, 1131, 1132, 1134, 1135, 1136}},
    {.id = OfVolunteers, .name = "volunteers", .sounds = {1089, 1090, 1091, 1092, 1093, 1094, 1095, 1096, 1097,
     1098}},
    {.id = FjordPain, .name = "fjord_pain", .face = Angry, .sounds = {1115, 1116, 1121, 1122, 1119, 1120, 1117, 1118,
     1051, 1052, 1070, 1071, 1072}, .otherFaces = {{10, Calm}, {11, Calm}, {12, Calm}}},
    {.id = FjordStrike, .name = "fjord_strike", .sounds = {1062, 1063, 1064, 1065, 1066}},
    {.id = ToTom, .name = "to_tom", .speaker = Person::Traveller, .sounds = {827, 786}, .otherFaces = {{1, Angry}}},
    {.id = ToSten, .name = "to_sten", .speaker = Person::Traveller, .sounds = {829, 783}, .otherFaces = {{1, Angry}}},
    {.id = OfVoss, .name = "voss", .speaker = Person::Voss, .face = Angry, .sounds = {372, 373, 386, 387, 388, 389,
     374, 375, 376, 377, 378, 379, 380, 381, 382, 383}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3, Calm}, {4,
     Calm}, {5, Calm}}},
    {.id = RoughGreeting, .name = "rough_greeting", .pitch = RoughPitch, .sounds = {151, 147, 152, 154, 153, 150, 155,
     148, 158, 149, 156, 146, 145, 159, 160, 157}, .answeredBy = PlayerIsKind, .answers = {{0, {4, 20}}, {1, {8}}, {2,
     {16}}, {3, {7, 8, 9}}, {4, {20}}, {5, {7, 18}}, {6, {2, 4}}, {7, {8, 7}}, {8, {16, 17}}, {9, {6, 18}}, {10, {1,
     0}}, {11, {6}}, {12, {8}}, {13, {22}}, {14, {20}}, {15, {18, 6}}}},
    {.id = RoughSecondGreeting, .name = "rough_second_greeting", .pitch = RoughPitch, .sounds = {69, 60, 61, 62, 63}},
    {.id = RoughReply, .name = "rough_reply", .pitch = RoughPitch, .sounds = {862, 863, 866}, .answeredBy =
     RoughGreeting},
    {.id = RoughChat, .name = "rough_chat", .pitch = RoughPitch, .sounds = {156, 155, 153, 151, 152, 146, 145, 159,
     160, 154, 158, 149, 147, 150, 148, 157}, .answeredBy = RoughGreeting, .answers = {{0, {2, 1, 0}}, {1, {2, 3, 4,
     5, 6}}, {2, {3}}, {3, {0, 1, 2}}, {4, {1, 5, 8}}, {5, {1, 5, 8}}, {6, {1, 5, 8}}, {8, {6, 3}}, {9, {7, 8, 9}},
     {12, {7, 8, 9, 1}}, {13, {7, 8, 9, 1}}, {14, {18, 3, 11, 0, 13}}, {15, {18, 0, 6}}}, .answersOnly = {1, 3, 4, 7,
     8}},
    {.id = RoughToStranger, .name = "rough_to_stranger", .pitch = RoughPitch, .face = Angry, .sounds = {1003, 1004,
     1005, 1006, 1007}, .answeredBy = PlayerIsKind},
    {.id = RoughToPest, .name = "rough_to_pest", .pitch = RoughPitch, .face = Angry, .sounds = {1008, 1009, 1010,
     1011}, .answeredBy = PlayerIsKind},
    {.id = RoughLastWarning, .name = "rough_last_warning", .pitch = RoughPitch, .face = Angry, .sounds = {1012, 1013,
     1014}},
    {.id = PlayerCallsRough, .name = "player_calls_rough", .pitch = RoughPitch, .sounds = {748, 749, 750, 751, 752}},
    {.id = PlayerHurriesRough, .name = "player_hurries_rough", .pitch = RoughPitch, .sounds = {767, 768, 769, 770,
     771}},
    {.id = PlayerTellsRoughToWait, .name = "player_tells_rough_to_wait", .pitch = RoughPitch, .sounds = {759, 760,
     761, 762, 763}},
    {.id = RoughAttack, .name = "rough_attack", .pitch = RoughPitch, .face = Angry, .sounds = {69, 60, 63, 59, 60, 61,
     62, 63}, .range = 190},
    {.id = RoughChallenge, .name = "rough_challenge", .pitch = RoughPitch, .face = Angry, .sounds = {1008, 1009, 1010,
     1011}},
    {.id = RoughWarning, .name = "rough_warning", .pitch = RoughPitch, .face = Angry, .sounds = {964, 958, 960, 963}},
    {.id = OfWick, .name = "wick", .speaker = Person::Wick, .sounds = {113, 114, 110, 111, 112, 115, 116, 117},
     .answeredBy = PlayerIsKind, .answers = {{0, {16}}, {1, {17}}, {2, {12, 14}}, {3, {8}}, {4, {16}}, {5, {17}}, {6,
     {0}}, {7, {17}}}},
    {.id = OfHale, .name = "hale", .speaker = Person::Hale, .sounds = {959, 961, 962, 965, 115, 116, 117, 958, 964,
     1230, 1231}, .otherFaces = {{7, Angry}, {8, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {14, 23}}, {1,
     {23}}, {2, {17}}, {3, {8, 14}}, {4, {17}}, {5, {0}}, {6, {17}}, {9, {15, 19}}, {10, {3}}}},
    {.id = RoughPain, .name = "rough_pain", .pitch = RoughPitch, .sounds = {161, 162, 163, 164, 57, 58, 70, 71, 72}},
    {.id = OfThane, .name = "thane", .speaker = Person::Thane, .lines = 21, .sounds = {141, 142, 143, 144, 134, 135,
     136, 137, 132, 133, 138, 139, 140, 130, 131, 125, 126, 127, 128, 129}, .otherFaces = {{15, Angry}, {16, Angry},
     {17, Angry}, {18, Angry}, {19, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {15, 23}}, {1, {15, 19}}, {2,
     {15}}, {3, {1}}, {4, {15}}, {5, {0}}, {6, {15}}, {7, {15}}, {8, {15}}, {9, {15}}, {10, {16}}, {11, {0, 16}}, {12,
     {0, 15}}, {13, {8}}, {14, {8, 17}}, {20, {16}}}},
    {.id = RoughStrike, .name = "rough_strike", .pitch = RoughPitch, .sounds = {64, 65, 66, 67, 68}},
    {.id = OfAldous, .name = "aldous", .speaker = Person::Aldous, .sounds = {166, 169, 168, 193, 211, 167, 173, 174,
     184, 208, 175, 181, 212, 209, 183, 192, 186, 165, 177, 210, 195, 194, 176, 172, 185, 187}, .otherFaces = {{8,
     Friendly}, {17, Angry}, {18, Angry}, {19, Angry}, {20, Angry}, {21, Angry}, {22, Angry}, {23, Angry}, {24,
     Angry}, {25, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {0, 16}}, {1, {0, 16}}, {2, {15}}, {3, {0, 8}},
     {4, {13}}, {5, {22}}, {11, {13}}, {16, {15}}}},
    {.id = RoughHire, .name = "rough_hire", .pitch = RoughPitch, .sounds = {89, 90, 83, 84, 108, 109, 87, 88, 91, 92,
     93, 85}, .otherFaces = {{6, Angry}, {7, Angry}}},
    {.id = OfAbbeyPeople, .name = "abbey_people", .pitch = RoughPitch, .lines = 27, .sounds = {75, 76, 77, 78, 79, 80,
     81, 82, 73, 74}},
    {.id = FjordRoughGreeting, .name = "fjord_rough_greeting", .pitch = RoughPitch, .sounds = {989, 984, 990, 992,
     991, 988, 993, 985, 996, 987, 994, 983, 982, 997, 998, 995}, .answeredBy = PlayerIsKind, .answersLike =
     RoughGreeting},
    {.id = FjordRoughSecondGreeting, .name = "fjord_rough_second_greeting", .pitch = RoughPitch, .sounds = {978, 969,
     970, 971, 972}},
    {.id = FjordRoughReply, .name = "fjord_rough_reply", .pitch = RoughPitch, .sounds = {1208, 1209, 1212},
     .answeredBy = FjordRoughGreeting},
    {.id = FjordRoughChat, .name = "fjord_rough_chat", .pitch = RoughPitch, .sounds = {994, 993, 991, 989, 990, 983,
     982, 997, 998, 992, 996, 987, 984, 988, 985, 995}, .answeredBy = FjordRoughGreeting, .answersLike = RoughChat},
    {.id = FjordRoughToStranger, .name = "fjord_rough_to_stranger", .pitch = RoughPitch, .face = Angry, .sounds =
     {1003, 1004, 1005, 1006, 1007}, .answeredBy = PlayerIsKind},
    {.id = FjordRoughToPest, .name = "fjord_rough_to_pest", .pitch = RoughPitch, .face = Angry, .sounds = {1008, 1009,
     1010, 1011}, .answeredBy = PlayerIsKind},
    {.id = FjordRoughLastWarning, .name = "fjord_rough_last_warning", .pitch = RoughPitch, .face = Angry, .sounds =
     {1012, 1013, 1014}},
    {.id = FjordRoughAttack, .name = "fjord_rough_attack", .pitch = RoughPitch, .face = Angry, .sounds = {978, 969,
     972, 968, 969, 970, 971, 972}, .range = 190},
    {.id = FjordRoughChallenge, .name = "fjord_rough_challenge", .pitch = RoughPitch, .face = Angry, .sounds = {1008,
     1009, 1010, 1011}},
    {.id = FjordRoughWarning, .name = "fjord_rough_warning", .pitch = RoughPitch, .face = Angry, .sounds = {964, 958,
     960, 963}},
    {.id = FjordRoughPain, .name = "fjord_rough_pain", .pitch = RoughPitch, .face = Angry, .sounds = {999, 1000, 1001,
     1002, 966, 967, 979, 980, 981}, .otherFaces = {{6, Calm}, {7, Calm}, {8, Calm}}},
    {.id = FjordRoughStrike, .name = "fjord_rough_strike", .pitch = RoughPitch, .sounds = {973, 974, 975, 976, 977}},
    {.id = OfGale, .name = "gale", .speaker = Person::Gale, .sounds = {121, 118, 119, 120, 122, 123, 124}, .otherFaces
     = {{4, Angry}, {5, Angry}, {6, Angry}}, .answeredBy = PlayerIsKind, .answers = {{0, {8, 14}}, {1, {0, 16}}, {2,
     {17}}, {3, {12, 14}}}},
    {.id = OfKade, .name = "kade", .speaker = Person::Kade, .face = Angry, .sounds = {46, 46, 46, 47, 48, 49, 35, 36,
     37, 38, 40, 41, 42, 43, 44, 45}, .otherFaces = {{0, Calm}, {1, Calm}, {2, Calm}, {3, Calm}, {4, Calm}, {5,
     Calm}}, .range = 190},
    {.id = OfNadir, .name = "nadir", .speaker = Person::Nadir, .sounds = {338, 339}},
    {.id = OfMaud, .name = "maud", .speaker = Person::Maud, .lines = 1},
    {.id = OfFinch, .name = "finch", .speaker = Person::Finch, .face = Angry, .lines = 10},
    {.id = OfTorr, .name = "torr", .speaker = Person::Torr, .face = Angry, .lines = 10},
    {.id = OfBirdie, .name = "birdie", .speaker = Person::OldBirdie, .lines = 6, .answeredBy = PlayerIsKind},
    {.id = OfOrr, .name = "orr", .speaker = Person::Orr, .lines = 3, .answeredBy = PlayerIsKind},
    {.id = OfPrisonWatch, .name = "prison_watch", .speaker = Person::CustomsMan, .face = Angry, .lines = 3},
    {.id = OfBode, .name = "bode", .speaker = Person::Bode, .lines = 4, .answeredBy = PlayerIsKind, .answers = {{0,
     {23}}, {1, {7, 14}}, {2, {16, 17}}, {3, {15}}}},
    {.id = Plea, .name = "plea", .lines = 6, .answeredBy = PlayerIsKind, .answers = {{0, {20}}, {1, {20}}, {2, {20}},
     {3, {20, 22}}, {4, {20, 22}}, {5, {20}}}},
    {.id = OfTarek, .name = "tarek", .speaker = Person::Tarek, .lines = 4, .answeredBy = PlayerIsKind},
    {.id = Ultimatum, .name = "ultimatum", .face = Angry, .lines = 4},
    {.id = OfPim, .name = "pim", .speaker = Person::Pim, .lines = 2, .answeredBy = PlayerIsKind},
    {.id = OfSamir, .name = "samir", .speaker = Person::Samir, .lines = 3, .answeredBy = PlayerIsKind},
    {.id = OfHadi, .name = "hadi", .speaker = Person::Hadi, .lines = 3, .answeredBy = PlayerIsKind},
    {.id = OfImra, .name = "imra", .speaker = Person::Imra, .lines = 3, .answeredBy = PlayerIsKind},
}; }
// clang-format on

constexpr bool AreInOrder(const std::vector<VoiceCategory>& categories) {
    // The row at index i must have the id i + 1, so Greeting at 0 is 1 and SecondGreeting at 1 is
    // 2. FindVoiceCategory counts on this when it takes id - 1 as the index: two rows that changed
    // places would each be found under the other's id, with no error at run time. The first row
    // out of place settles it.
    for (size_t i = 0; i < categories.size(); ++i)
        if (categories[i].id != static_cast<int32_t>(i) + 1) return false;
    // Rows missing at the end pass the loop, since those before them are still in order, so the
    // number is compared as well. Ids begin at 1, and therefore Count has to be one more than the
    // number of rows: three rows would need a Count of 4.
    return categories.size() + 1 == Saying::Count;
}
// A new row goes to the place that its id has in Saying, not beside rows that resemble it, or the
// program doesn't compile. The table is made here for the check alone: memory that a vector takes
// in a constant expression must be given back before the expression ends, so these rows can't be
// kept, and VoiceCategories makes them again at run time.
static_assert(AreInOrder(MakeCategories()), "each name of Saying has one row here, in the same order");

} // namespace

// Completes the rows at the first call and gives the same ones from then on. A static in a
// function is initialised once, even when two threads arrive together, and lives until the program
// ends, so spans and pointers into the rows may be kept. It is const because a vector that grew
// could move its rows and leave those pointers behind. Nothing in the lambda may call
// FindVoiceCategory, or AnswersTo, which can lead there: entering the initialisation again from
// inside is undefined.
std::span<const VoiceCategory> VoiceCategories() {
    static const std::vector<VoiceCategory> categories = [] {
        std::vector<VoiceCategory> all = MakeCategories();
        // The next number for a line that needs one of its own. It counts on through the rows and
        // isn't set back between them, so no two lines get the same new number. It also makes
        // these numbers depend on the rows above: one more line wanted by OfBrandt moves the new
        // numbers of the later rows up by one.
        int32_t next = SoundEventCatalogue::FirstLine;
        // For each sound the pitch of the first row that named it, and that row keeps the number.
        // Later rows are compared with the first and not with each other, so two later rows with
        // an equal pitch still get separate numbers if it differs from the first one's. New
        // numbers aren't entered, as each is given out once.
        std::map<int32_t, float> recorded;
        for (VoiceCategory& category : all) {
            // Has to come before the sounds are looked at, since they are compared by this pitch.
            // A named speaker overrides the pitch that the row was written with: Wick's becomes
            // 110 and Hale's 119. Clay, who speaks in OfDiggers, has no entry in PersonalVoices
            // and gets UsualPitch, 126. A row whose speaker is Stranger keeps the pitch it came
            // with.
            if (category.speaker != Person::Stranger) category.pitch = PitchOf(category.speaker);
            // The result of try_emplace leads to the first entry for the sound, whether just made
            // or found. Wick's row enters 115 with 110; Hale's names 115 too, but 119 isn't 110,
            // so his line gets a new number. Krell's row names 349 twice at the same 88 and keeps
            // both, and Pain and FjordPain share 1115 because their pitch is the same. Without the
            // test for Silence, a gap would be given a number like a recording as soon as a row of
            // another pitch had one before it.
            for (int32_t& sound : category.sounds) // two people have two recordings of the same words
                if (recorded.try_emplace(sound, category.pitch).first->second != category.pitch && sound != Silence)
                    sound = next++;
            while (category.Count() < category.lines)
                category.sounds.push_back(next++);
        }
        return all;
    }();
    // The span looks into the static vector and not at a copy, so it stays valid after the return.
    return categories;
}

// The id 0 stands for nothing to say and gives null; CategoryInLastChapter answers it for what
// nobody says there, and a Lines made without values has it too. Any other id must belong to a
// row, from 1 to Saying::Count - 1, which is up to the caller. The id 1 leads to index 0,
// Greeting. The pointer stays valid until the program ends, and the first call may also have to
// make the rows.
const VoiceCategory* FindVoiceCategory(int32_t id) {
    return id == 0 ? nullptr : &VoiceCategories()[id - 1];
}

std::string VoiceCategory::TextKey(int32_t line) const {
    return fmt::format("{}_{}", name, line);
}

SpeakerFace VoiceCategory::FaceOf(int32_t line) const {
    auto other = std::ranges::find(otherFaces, line, &std::pair<int32_t, SpeakerFace>::first);
    return other == otherFaces.end() ? face : other->second;
}

// No entry for the line and an entry with nothing in it come out alike, as an empty span, which
// AnswersTo takes as having no fitting answer. The span looks into the list it was given and
// copies nothing, so that list must outlive it, as those in the rows of VoiceCategories do.
static std::span<const int32_t> FindAnswers(const std::vector<VoiceAnswers>& answers, int32_t line) {
    auto found = std::ranges::find(answers, line, &VoiceAnswers::line);
    return found == answers.end() ? std::span<const int32_t>{} : found->lines;
}

std::span<const int32_t> VoiceCategory::AnswersTo(int32_t line) const {
    if (answersLike != 0) return FindVoiceCategory(answersLike)->AnswersTo(line);
    const auto fitting = FindAnswers(answers, line);
    // The fallback numbers are places in PlayerIsKind. In another category they would be other
    // words or lie beyond its end: ExcusesHimself is 20 and 21, while Chat's last line is 19. A
    // row that somebody else answers therefore gets the empty span.
    if (!fitting.empty() || answeredBy != PlayerIsKind) return fitting;
    // ToStranger lists no answers and is Angry throughout, so each of its lines is met with 20 or
    // 21. Both fallback lists are constants of the namespace, and so a span of them outlives the
    // call.
    if (FaceOf(line) == Angry) return ExcusesHimself;
    return AsksOn;
}

std::span<const int32_t> VoiceCategory::RoughAnswersTo(int32_t line) const {
    return FindAnswers(roughAnswers, line);
}

bool VoiceCategory::IsAnswerOnly(int32_t line) const {
    // Goes one step, while AnswersTo follows answersLike as far as it leads. Both agree as long as
    // a pattern has no pattern of its own, which holds for the six in the table. Zero has to be
    // ruled out first, as FindVoiceCategory gives null for it and the result is dereferenced at
    // once.
    const VoiceCategory& pattern = answersLike != 0 ? *FindVoiceCategory(answersLike) : *this;
    return std::ranges::find(pattern.answersOnly, line) != pattern.answersOnly.end();
}
