#pragma once

#include "modelwriter/FigureMotion.h"
#include "modelwriter/ModelWriter.h"

#include <filesystem>
#include <span>
#include <vector>

class Materials;

// The pictures that all models share: of things, and of people.
std::vector<Materials> ReadAllMaterials(const std::filesystem::path& sources);
// How people and beasts move.
Figures ReadAllFigures(const std::filesystem::path& sources);

// Reads the models from texts like this, a line for each body:
//
//     model characters/thug/legs figure=thug    its parts move like the limbs of this figure; size=0.5 ground=0: half
//                                               as large, and standing at that height; ahead=90 yaw=180: so far
//                                               ahead, and turned round
//     model weapons/pistol/view weapon=pistol   a view model that moves like this weapon
//       box steel  8 -7 -9  20 -5.6 -7.6 top=0.9
//       rod dark   20 -6.3 -8  22 -6.3 -8 radius=0.5
//       part 1                                  what follows moves by itself
//       ball brass 12 -6.3 -7 radius=0.4
//       tube skin  1 0 0 0.5  2 1 0 0.5  2 2 0 0.4   round, from place to place, each with its radius
//       bar walnut 0 -6 -9  0.8 1.4  6 -6 -7  0.7 1 edge=0.2   runs along x over cross-sections, given by their middle
//                                               and half their width and height, from the back; its edges are cut off
//       skin coat  0 0 36 2 3  0 0 30 5 8  0 0 12 5 7 below=0   drawn over level rings, given by their middle and half
//                                               their length and width, from the top down; the last one (above=: the
//                                               first) bends half with another part, and joint=20 gives that part all
//                                               that is lower; front=0.6 crowds its sides in front
//       hand hand left                          of a person, with fingers that close as his figure does
//       push 5 0 39  3 1 2  1.5 0 0             what lies that near to the point in all that stands above is moved
//       mask face  2 -3 41  7 3 42 right=0.25 down=0.5   the skin within this box once more, with another piece of its
//                                               picture; hidden until the figure shuts its eyes, opens its mouth or
//                                               frowns; frown=0.05 draws the picture down between the brows
//       use weapons/pistol/gun 0 0 0 yaw=90 pitch=0 scale=1   the bodies of an earlier model;
//                                               part=2 gives them all to that part, mesh=0 to that mesh
//       turn 1  12 0 4 yaw=360 frames=20        part 1 turns about this point while these frames pass; with
//                                               swings=3 it turns so often to both sides
//       slide all  0 0 -40 from=5 frames=20 ease=2   all parts move that far meanwhile, here ever faster
//       show 1 12 15                            it is seen in these frames only
//       offers 3 76.5                           on the shelf of the trader, at this height: the third thing that he
//                                               sells of each sort
//       wears a/fine                            an outfit in place of the picture of people, once all bodies are there
//       tag 100  22 -6.3 -8                     where an effect of this kind begins; 100 is the fire of a muzzle, in
//                                               the hand at each shot, also when the code says `Flash(0)`
//     dress thug guard torso_coat characters/body/coat   a model for each of these kinds of people, out of earlier ones
//
// The figures must outlive the models.
std::vector<ModelSource> ReadAllModels(const std::filesystem::path& sources, std::span<const Materials> materials,
                                       const Figures& figures);
