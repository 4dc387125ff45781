using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>
/// The local mirror of a server object: properties and record tables by name, and one listener for their changes. Reading a missing
/// property or cell, or one of another type, returns false and a default value; but a wide string can also be read as a string.
/// </summary>
public interface IGameObject
{
    /// <summary>
    /// Sets a property. After true the object owns the value. After false, for example if the property has another type, the caller still
    /// owns it.
    /// </summary>
    bool SetProp(string name, Value value);

    VarType GetPropType(string name);
    bool FindProp(string name);

    /// <summary>The stored value itself. Callers must neither release nor keep it.</summary>
    Value? QueryProp(string name);

    bool QueryPropBool(string name, out bool result);
    bool QueryPropInt(string name, out int result);
    bool QueryPropInt64(string name, out long result);
    bool QueryPropFloat(string name, out float result);
    bool QueryPropDouble(string name, out double result);
    bool QueryPropString(string name, out string result);
    bool QueryPropWideStr(string name, out string result);
    bool QueryPropObject(string name, out ObjectID result);

    bool SetPropBool(string name, bool value);
    bool SetPropInt(string name, int value);
    bool SetPropInt64(string name, long value);
    bool SetPropFloat(string name, float value);
    bool SetPropDouble(string name, double value);
    bool SetPropString(string name, string value);
    bool SetPropWideStr(string name, string value);
    bool SetPropObject(string name, ObjectID value);

    /// <summary>Appends the names of all properties and returns the list's count.</summary>
    int GetPropList(ValueList list);

    int GetPropCount();

    bool AddTable(string name, GameTable table);
    GameTable? GetTable(string name);
    int GetTableCols(string name);
    int GetTableRows(string name);
    bool FindTable(string name);
    VarType GetTableColType(string name, int col);

    /// <summary>The first row whose column equals the key, letter case ignored, or -1. Starts at <paramref name="begRow"/>.</summary>
    int FindTableRowCI(string name, int col, Value key, int begRow = 0);

    /// <summary>The first row whose column equals the key, or -1. Starts at <paramref name="begRow"/>.</summary>
    int FindTableRow(string name, int col, Value key, int begRow = 0);

    /// <summary>The cell's value itself, or null. Callers must neither release nor keep it.</summary>
    Value? QueryTableData(string name, int row, int col);

    bool QueryTableBool(string name, int row, int col, out bool result);
    bool QueryTableInt(string name, int row, int col, out int result);
    bool QueryTableInt64(string name, int row, int col, out long result);
    bool QueryTableFloat(string name, int row, int col, out float result);
    bool QueryTableDouble(string name, int row, int col, out double result);
    bool QueryTableString(string name, int row, int col, out string result);
    bool QueryTableWideStr(string name, int row, int col, out string result);
    bool QueryTableObject(string name, int row, int col, out ObjectID result);

    bool SetTableBool(string name, int row, int col, bool value);
    bool SetTableInt(string name, int row, int col, int value);
    bool SetTableInt64(string name, int row, int col, long value);
    bool SetTableFloat(string name, int row, int col, float value);
    bool SetTableDouble(string name, int row, int col, double value);
    bool SetTableString(string name, int row, int col, string value);
    bool SetTableWideStr(string name, int row, int col, string value);
    bool SetTableObject(string name, int row, int col, ObjectID value);

    /// <summary>Appends the names of all tables.</summary>
    void GetTableList(ValueList list);

    /// <summary>The object's key in its container.</summary>
    string GetIdent();

    void SetIdent(string? ident);
    ObjectID GetObjId();
    void SetObjId(ObjectID id);
    uint GetHash();
    void SetHash(uint hash);

    void SetDataListener(IGameObjectDataListener? listener);
    IGameObjectDataListener? GetDataListener();

    /// <summary>Turns the listener's notifications on or off. Missed changes aren't repeated.</summary>
    void EnableDataListener(bool enable);

    bool IsEnableDataListener();

    /// <summary>The live properties by name.</summary>
    Dictionary<string, Value> GetGameProps();

    /// <summary>The live tables by name.</summary>
    Dictionary<string, GameTable> GetGameTables();
}
