#pragma once

#include <utility>

class Character;
class Entity;

// Shared by all references to one entity: the record lives as long as its slot or a reference names it, and releasing a
// level empties every reference to its records at once.
struct EntityLink {
    Entity* entity = nullptr;
    int references = 0;
};

// A field that names another entity. Locals and arguments are plain pointers.
class EntityRef {
public:
    EntityRef() = default;
    explicit EntityRef(Entity* entity);
    EntityRef(const EntityRef& other) : link(other.link) { Retain(); }
    EntityRef(EntityRef&& other) noexcept : link(std::exchange(other.link, nullptr)) {}
    ~EntityRef() { Release(); }

    EntityRef& operator=(const EntityRef& other) { return *this = EntityRef(other); }
    EntityRef& operator=(EntityRef&& other) noexcept {
        std::swap(link, other.link);
        return *this;
    }
    EntityRef& operator=(Entity* entity) { return *this = EntityRef(entity); }

    Entity* Get() const { return link ? link->entity : nullptr; }
    operator Entity*() const { return Get(); }
    Entity* operator->() const { return Get(); }

private:
    void Retain() {
        if (link) ++link->references;
    }
    void Release() {
        if (link && --link->references == 0 && !link->entity) delete link;
    }

    EntityLink* link = nullptr;
};

// A field that names a character and stays empty for anything else. Character.h has what it does.
class CharacterRef {
public:
    CharacterRef() = default;
    explicit CharacterRef(Entity* entity) { *this = entity; }
    CharacterRef& operator=(Entity* entity);

    Character* Get() const;
    operator Character*() const { return Get(); }
    Character* operator->() const { return Get(); }

private:
    EntityRef reference;
};
