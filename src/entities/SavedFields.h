#pragma once

#include "entities/CallbackIds.h"
#include "entities/EntityRef.h"
#include "entities/EntityTable.h"
#include "entities/SaveRecords.h"

#include <concepts>

// What a class saves, named in one list that is gone through three times: to write the record, to read it into a new
// entity, and once all entities are there, to find again whom it names.
class SavedFields {
public:
    enum class Pass { Write, Read, Link };

    explicit SavedFields(SaveRecordGroup& written) : written(&written), group(written), pass(Pass::Write) {}
    SavedFields(const SaveRecordGroup& group, Pass pass) : group(group), pass(pass) {}

    // The fields of each type keep their order for good.
    template <class... Fields> void Record(int32_t id, Fields&... fields) {
        if (pass == Pass::Write) {
            EntitySaveRecord record{.id = id};
            (Write(record, fields), ...);
            written->AddRecord(std::move(record));
        } else {
            Reader reader{group.FindRecord(id)};
            (Read(reader, fields), ...);
        }
    }

private:
    struct Reader {
        const EntitySaveRecord& record;
        size_t ints = 0, floats = 0, strings = 0, vectors = 0;
    };

    static void Write(EntitySaveRecord& record, float value) { record.floats.push_back(value); }
    static void Write(EntitySaveRecord& record, const std::string& value) { record.strings.push_back(value); }
    static void Write(EntitySaveRecord& record, Vector3 value) { record.vectors.push_back(value); }
    static void Write(EntitySaveRecord& record, const EntityRef& value) {
        record.ints.push_back(Entities().SlotForSave(value));
    }
    template <class Number> static void Write(EntitySaveRecord& record, Number value) {
        record.ints.push_back(static_cast<int32_t>(value));
    }

    template <class Field> void Read(Reader& reader, Field& field) const {
        if constexpr (std::same_as<Field, EntityRef>) {
            const int32_t slot = reader.record.Int(reader.ints++);
            if (pass == Pass::Link) field = Entities().Get(slot);
        } else if (pass == Pass::Link) {
            if constexpr (std::integral<Field> || std::is_enum_v<Field>) ++reader.ints;
        } else if constexpr (std::same_as<Field, float>) {
            field = reader.record.Float(reader.floats++);
        } else if constexpr (std::same_as<Field, std::string>) {
            field = reader.record.String(reader.strings++);
        } else if constexpr (std::same_as<Field, Vector3>) {
            field = reader.record.Vector(reader.vectors++);
        } else {
            field = FromSave<Field>(reader.record.Int(reader.ints++));
        }
    }

    template <class Field> static Field FromSave(int32_t value) {
        if constexpr (std::same_as<Field, ThinkId>) return ThinkFromSave(value);
        else if constexpr (std::same_as<Field, TouchId>) return TouchFromSave(value);
        else if constexpr (std::same_as<Field, UseId>) return UseFromSave(value);
        else return static_cast<Field>(value);
    }

    SaveRecordGroup* written = nullptr;
    const SaveRecordGroup& group;
    Pass pass;
};
