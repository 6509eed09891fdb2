#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// A sound that has a name, which says what is heard. Levels add ".snd" to it.
struct SoundEventName {
    std::string_view name;
    int32_t entry = 0; // its number; 0: it gets one by itself
};

inline constexpr auto SoundEventNames = [] {
    auto names = std::to_array<SoundEventName>({
        // music
        {"music_calm", 1338},
        {"music_dark", 1339},
        {"music_chase", 1340},
        {"music_lane", 891},
        {"music_harbour", 892},
        {"music_iron_steps", 893},
        {"music_title", 894},
        {"music_cellar", 895},
        {"music_morning", 896},
        // recordings with words
        {"talk/monks_hear_bell", 1387},
        {"talk/melt_the_bells", 1388},
        {"talk/clerks_lost_ledger", 1389},
        {"talk/at_customs_house", 1390},
        {"talk/smugglers", 1391},
        {"talk/boat_is_warm", 1392},
        {"talk/doctor_refuses", 1393},
        {"talk/let_him_wonder", 1394},
        {"talk/weapon_tomorrow", 1395},
        {"talk/every_lamp_goes_dark", 1396},
        {"talk/it_is_over", 1397},
        {"talk/tower_is_lost", 1398},
        {"talk/bring_what_he_carries", 1399},
        {"talk/you_came_back", 1400},
        {"talk/reactor_runs_alone", 1401},
        {"talk/bells_are_copper", 1402},
        {"talk/who_is_on_bridge", 1403},
        {"talk/last_page_is_yours", 1404},
        {"talk/hands_off_engine", 1405},
        {"talk/coal_first", 1406},
        {"talk/engine_purrs", 1407},
        {"talk/he_wants_engine", 1549},
        {"talk/now_the_pilot", 1550},
        {"talk/take_back_door", 1551},
        {"talk/there_he_is", 1552},
        {"talk/guest_for_ever", 1553},
        {"talk/guards_to_gates", 1554},
        {"talk/fuse_is_gone", 1555},
        {"talk/bells_of_birch", 1556},
        {"talk/opens_from_inside", 1573},
        {"talk/ledger_page_one", 1574},
        {"talk/any_station", 1575},
        {"talk/guns_obey_me"},
        {"talk/crates_went_past"},
        {"talk/men_hang_for_less"},
        {"talk/nobody_saw_this"},
        {"talk/he_has_the_ledger"},
        {"talk/nobody_at_the_rope"},
        {"talk/paid_to_finch"},
        {"talk/burn_the_books"},
        {"talk/that_bell_is_sold"},
        {"talk/double_pay"},
        {"talk/every_name_is_in_it"},
        {"talk/last_bell"},
        // what a place sounds like
        {"wind", 1532},
        {"rain", 1533},
        {"machines", 1534},
        {"fire", 1535},
        {"drips", 1536},
        {"crickets", 1537},
        {"hum", 1538},
        {"waves", 1539},
        {"voices", 1540},
        {"steam", 1541},
        {"gulls", 1542},
        {"bell", 1543},
        {"clock", 1544},
        {"fan", 1545},
        {"night", 1546},
        {"rumble", 1547},
        {"fountain", 1568},
        {"birds", 1569},
        {"snore", 1576},
        {"saw", 1578},
        {"propellers", 1579},
        {"blow", 1278},
        {"shot", 1288},
        // signals
        {"alarm_bell"},
        {"chime"},
        {"horn"},
        {"whistle"},
        {"siren"},
        {"knock"},
        // things that move
        {"train_loop", 1565},
        {"cart_loop", 1566},
        {"lift_loop", 1567},
        // more music
        {"music_caravan"},
        {"music_knell"},
        {"music_sandstorm"},
        {"music_whiteout"},
        // what the marshal says from loudspeakers
        {"talk/at_your_valves"},
        {"talk/only_what_is_owed"},
        {"talk/who_keeps_the_lamps"},
        {"talk/name_and_date"},
        {"talk/they_will_remember"},
        {"talk/old_man_in_a_coat"},
        {"talk/one_is_enough"},
        {"talk/bring_him_to_me"},
        // what the watch says over whom it has struck down
        {"talk/thief_with_a_pipe"},
        // the last word, over the lamps of the coast
        {"talk/everybody_keeps_one"},
        // the fjord
        {"talk/coil_in_the_winch"},
        {"talk/all_asleep_here"},
        {"talk/who_is_in_my_boat"},
        {"talk/if_i_fall"},
        // what the lamplighter calls out to whoever comes ashore
        {"talk/a_copper_thief"},
        // the mill's overseer, customs men in the desert, and the scout from the cistern
        {"talk/who_stopped_my_mill"},
        {"talk/one_crate_is_ours"},
        {"talk/they_heard_my_door"},
        {"talk/there_was_water"},
        {"talk/no_crate_tonight"},
        {"talk/lamp_stays_out"},
        // what the watch says below its casks
        {"talk/what_creaks"},
        // and in its tower
        {"talk/lamps_out"},
        {"talk/drop_the_weight"},
        {"talk/he_drops_my_bridge"},
        // the raiders of the dunes
        {"talk/god_gets_up"},
        {"talk/tracks_in_the_sand"},
        {"talk/nine_days_at_a_dry_well"},
        {"talk/somebody_on_the_stair"},
        // the air strip's loudspeaker
        {"talk/marshals_plane"},
        {"talk/her_tanks_are_full"},
        // what the marshal says when he puts out the lamps
        {"talk/look_in_the_dark"},
        // what the doctor says at home
        {"talk/birch_has_written"},
        {"talk/sand_in_your_scarf"},
        {"talk/last_of_the_wheel"},
        {"talk/nobody_sells_it"},
        {"talk/lune_is_on_time"},
        {"talk/tell_me_later"},
        {"talk/guests_at_beer"},
        {"talk/guests_at_cards"},
        {"talk/there_is_amber"},
        {"talk/nobody_leaves"},
        {"talk/cool_melons"},
        {"talk/behind_you"},
        {"talk/nobody_has_seen_me"},
        {"talk/there_is_their_thief"},
        // what the marshal says to the player's face
        {"talk/settle_this_account"},
        {"talk/one_entry_is_open"},
        // the radio room of the fjord, while somebody counts those in it
        {"talk/he_counts_us"},
        {"talk/one_two"},
        {"talk/one_two_three"},
        {"talk/books_are_saved"},
        {"talk/water_in_the_court"},
        {"talk/eleven_years_of_pots"},
        {"talk/gate_hangs_open"},
        // the mill's overseer, whom one hears long before one meets him, and a striker
        {"talk/nine_hours"},
        {"talk/who_gave_it_light"},
        {"talk/they_ring_for_you"},
        {"talk/do_it_by_hand"},
        {"talk/he_has_their_engine"},
        // what a newcomer says to a watch that takes him for a thief
        {"talk/only_just_landed"},
        {"talk/thief_in_that_cabin"},
        {"talk/we_have_barred_it"},
        {"talk/you_wear_no_steel"},
        {"talk/up_the_stair"},
        // the library's scribe, when it burns
        {"talk/last_two_shelves"},
        // the warden of Amber on his way home, and what people there say to a broken shutter and a lit lane
        {"talk/back_to_your_cell"},
        {"talk/bars_dont_mind"},
        {"talk/not_past_the_harbour"},
        {"talk/out_of_my_cage"},
        {"talk/my_shutter"},
        {"talk/bright_since_the_fire"},
        {"talk/gate_holds"}, // a striker, as the engine strikes the works' gate
        {"talk/they_put_them_out"},
        // the patrol at the frozen lake, and those over the shaft
        {"talk/smoke_on_the_lake"},
        {"talk/nobody_down_here"},
        {"talk/cut_his_rope"},
        // the potter of the bazaar, when its fireworks go off
        {"talk/daughters_wedding"},
        // a customs man, who sees a thief run along the roofs
        {"talk/he_runs_to_warn"},
    });
    int32_t next = 2000;
    for (SoundEventName& row : names)
        if (row.entry == 0) row.entry = next++;
    return names;
}();

// SoundNamed("bell") is what code plays. A name that isn't there doesn't compile.
consteval int32_t SoundNamed(std::string_view name) {
    for (const SoundEventName& row : SoundEventNames)
        if (row.name == name) return row.entry;
    throw "this name needs a row in SoundEventNames";
}
