#pragma once

#include <functional>
#include <map>

namespace engine {

// Tells everybody who asked, in the order of asking. Listeners may come and go while it does.
template <class... Args> class Event {
public:
    using Listener = std::function<void(Args...)>;

    // The id serves to remove the listener again.
    int Add(Listener listener) {
        listeners.emplace(++lastId, std::move(listener));
        return lastId;
    }
    void Remove(int id) { listeners.erase(id); }
    void Clear() { listeners.clear(); }

    void operator()(Args... args) const {
        for (int id = 0; auto next = Next(id);) {
            id = next->first;
            Listener listener = next->second; // it may remove itself
            listener(args...);
        }
    }

private:
    const std::pair<const int, Listener>* Next(int after) const {
        auto found = listeners.upper_bound(after);
        return found == listeners.end() ? nullptr : &*found;
    }

    std::map<int, Listener> listeners;
    int lastId = 0;
};

} // namespace engine
