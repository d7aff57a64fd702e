/*
 * Looks a style up by name in its class's file and writes its members into the owner through a
 * DataReader.
 */
#include "engine/ui/NamedStyle.h"

#include "engine/object/DataReader.h"
#include "engine/system/DataFiles.h"

namespace Engine {

void NamedStyle::Apply(std::string_view name) {
    DataReader reader;
    ReadData(JsonValue(std::string(name)), reader);
    reader.Finish();
}

void NamedStyle::ReadData(const JsonValue& name, DataReader& reader) {
    const JsonValue styles = DataFiles::Read(Format("styles/{0}.json", className));
    const JsonValue& style = styles[name.AsText()];
    // An unknown name is an error and changes nothing: not even the default's members are set.
    if (!style.IsObject()) return reader.Error(name, Format("{0} has no style {1}", className, name.ToJson()));
    for (const JsonValue& members : {styles["default"], style})
        if (members.IsObject()) reader.ReadMembers(owner.DynamicType(), &owner, members);
}

}
