#pragma once

#include "entities/Entity.h"
#include "entities/EntityRef.h"
#include "entities/EntityTable.h"
#include "entities/SaveRecords.h"

#include <concepts>

// Saves name a think by its number in SavedThinks.cpp; -1: none.
int32_t NumberOfThink(ThinkFunction think);
ThinkFunction ThinkOfNumber(int32_t number);

// What a class saves, named in one list that is gone through three times: to write the record, to read it into a new
// entity, and once all entities are there, to find again whom it names.
class SavedFields {
public:
    enum class Pass { Write, Read, Link };

    explicit SavedFields(SaveRecordGroup& written) : written(&written), group(written), pass(Pass::Write) {}
    SavedFields(const SaveRecordGroup& group, Pass pass) : group(group), pass(pass) {}

    // The fields of each type keep their order for good. What an earlier version didn't save yet stays as it is.
    template <class... Fields> void Record(int32_t id, Fields&... fields) {
        if (pass == Pass::Write) {
            EntitySaveRecord record{.id = id};
            (Write(record, fields), ...);
            written->AddRecord(std::move(record));
        } else {
            const EntitySaveRecord* record = group.FindOptionalRecord(id);
            if (!record) return;
            Reader reader{*record};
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
    static void Write(EntitySaveRecord& record, ThinkFunction value) { record.ints.push_back(NumberOfThink(value)); }
    template <class Number> static void Write(EntitySaveRecord& record, Number value) {
        record.ints.push_back(static_cast<int32_t>(value));
    }

    template <class Value> static const Value* Next(const std::vector<Value>& values, size_t& index) {
        return index < values.size() ? &values[index++] : nullptr;
    }

    template <class Field> void Read(Reader& reader, Field& field) const {
        const EntitySaveRecord& record = reader.record;
        if constexpr (std::same_as<Field, float>) Take(Next(record.floats, reader.floats), field);
        else if constexpr (std::same_as<Field, std::string>) Take(Next(record.strings, reader.strings), field);
        else if constexpr (std::same_as<Field, Vector3>) Take(Next(record.vectors, reader.vectors), field);
        else Take(Next(record.ints, reader.ints), field);
    }

    // Whom an entity names is only there for the last pass, and all else is read by then.
    template <class Value, class Field> void Take(const Value* value, Field& field) const {
        if (!value || (pass == Pass::Link) != std::same_as<Field, EntityRef>) return;
        if constexpr (std::same_as<Field, EntityRef>) field = Entities().Get(*value);
        else field = FromSave<Field>(*value);
    }

    template <class Field, class Value> static Field FromSave(const Value& value) {
        if constexpr (std::same_as<Field, ThinkFunction>) return ThinkOfNumber(value);
        else return static_cast<Field>(value);
    }

    SaveRecordGroup* written = nullptr;
    const SaveRecordGroup& group;
    Pass pass;
};
