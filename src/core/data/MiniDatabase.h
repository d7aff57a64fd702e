#pragma once

#include "engine/scene/Component.h"

// The base of a MiniDatabase's rows: RECORD(Row, MiniDatabaseSettings).
struct MiniDatabaseSettings {
    RECORD(MiniDatabaseSettings)
    std::string Name;
    int Index = 0;
};

// A small table that lives in a scene. The derived class lists `Rows` in its FIELDS.
template <class TRow> class MiniDatabase : public Component {
public:
    // The one that woke last.
    static MiniDatabase* Instance() { return instance; }

    // Null when no row has that index; of several, the last.
    const TRow* operator[](int index) const {
        for (size_t i = Rows.size(); index >= 0 && i-- > 0;)
            if (Rows[i].Index == index) return &Rows[i];
        return nullptr;
    }

    void OnWake() override { instance = this; }

protected:
    std::vector<TRow> Rows;

private:
    static inline Ref<MiniDatabase> instance;
};
