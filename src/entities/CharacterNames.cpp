#include "entities/CharacterNames.h"

#include "foundation/Numbers.h"

#include <algorithm>
#include <array>
#include <string>

namespace {

// clang-format off
constexpr std::array<std::string_view, CharacterNames::Count> Names{
    "Stranger", "Osric", "Lamplighter Hale", "Bosun Crake", "Dockhand Wick",
    "Abbot Mirren", "Old Tamsin", "Fenn", "Ferryman Lodd", "Jory",
    "Sister Ansa", "Cooper Brill", "Ledger Voice", "Netmaker Pell", "Netmaker Sorrel",
    "Captain Varr", "Sergeant Holt", "Ines", "Guide Merrow", "Rook",
    "Magpie", "First Clerk", "Second Clerk", "Pilot Ansel", "Smuggler Dace",
    "Sentry Kolb", "Officer Thane", "Quartermaster Reeve", "Old Birdie", "Marten",
    "Hob", "Widow Sark", "Nell", "Beggar Tom", "Beggar Ivo",
    "Warden Krell", "Novice Aldous", "Brother Lambert", "Brother Quill", "Bellringer Odo",
    "Bellringer Maud", "Cellarer Finch", "Porter Gess", "Sexton Rusk", "Watchman Bray",
    "Gardener Ulm", "Scribe Tolan", "Mother Wenna", "Pilgrim Asa", "Radio Call",
    "Marshal Voss", "Engineer Kade", "Commander Ild", "Foreman Brandt", "Stoker Hagen",
    "Stoker Ruul", "Tallyman Orr", "Paymaster Quint", "Smelter Jann", "Caster Luth",
    "Caster Imre", "Boiler Sam", "Rigger Dunn", "Rigger Tove", "Hammer Bess",
    "Rigger Dunn", "Coalman Eck", "Overseer Malk", "Templekeeper Sabo", "Templekeeper Riva",
    "Guide Yusra", "Digger One", "Digger Two", "Digger Three", "Digger Four",
    "Digger Five", "Gravel", "Flint", "Shale", "Digger Nine",
    "Scout Farid", "Merchant Dalia", "Wellkeeper Noor", "Camel Hand Bez", "Tracker Sim",
    "Raider Kesh", "Mechanic Lune", "Operator Brisk", "Signaller Jute", "Guard Alpha",
    "Guard Bravo", "Guard Carrow", "Turbineman Loke", "Ranger Sten", "Medic Orla",
    "Surveyor Pim", "Prisoner Gale", "Doctor Nadir", "Steward Ebb", "Archivist Moll",
    "Harbourmaster", "Traveller", "Customs Voice", "Docks Voice", "Gallery Voice",
    "First Monk", "Second Monk", "Mill Voice", "Smith Voice", "Last Caller",
    "Crowd", "Loudspeaker",
};
// clang-format on

std::string MakeKey(std::string_view name) {
    std::string key = ToLower(name);
    std::erase(key, ' ');
    return key;
}

// Two brothers bear the same name.
const std::array<std::string, Names.size()>& Keys() {
    constexpr size_t younger = 65;
    static const auto keys = [] {
        std::array<std::string, Names.size()> made;
        std::ranges::transform(Names, made.begin(), MakeKey);
        made[younger] += "younger";
        return made;
    }();
    return keys;
}

} // namespace

std::string_view CharacterNames::DisplayName(int32_t number) {
    return number >= 0 && number < Count ? Names[number] : Names[0];
}

std::string_view CharacterNames::Key(int32_t number) {
    return Keys()[number];
}

int32_t CharacterNames::Find(std::string_view name) {
    auto found = std::ranges::find(Keys(), MakeKey(name));
    return found == Keys().end() ? 0 : static_cast<int32_t>(found - Keys().begin());
}
