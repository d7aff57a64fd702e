/*
 * Reads the tag rows; ReadData is defined here, so a new row type needs its own instantiation
 * below.
 */
#include "state/items/ValuesByTag.h"

#include "engine/object/Fields.h"

FIELDS(RangeForTags, value)
FIELDS(CountForTags, value)

template <class Row> void ValuesByTag<Row>::ReadData(const JsonValue& json, DataReader& reader) {
    ReadInto(rows, json, reader);
}

template class ValuesByTag<RangeForTags>;
template class ValuesByTag<CountForTags>;
