/*
 * Holds a server object's identity, its properties and the one listener for their changes.
 * Properties are pooled Value instances that the object owns: the typed setters wrap their
 * argument in one and pass it to SetProp, which stores it and calls Notify. The typed getters go
 * through Query, which turns a missing, null or unreadable value into false and a default. Table
 * changes use the same Notify and the same switch. Reset releases the values and empties both
 * dictionaries.
 */
using System.Runtime.InteropServices;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameObject"/>
public partial class LGameObject : IGameObject
{
    private readonly Dictionary<string, Value> _props = [];

    private IGameObjectDataListener? _dataListener;
    private bool _bEnableDataListener = true;
    private string _strIdent = "";
    private ObjectID _perID;
    private uint _nHasValue;

    public string Ident => _strIdent;

    public string GetIdent() => _strIdent;

    /// <summary>
    /// Null and empty are ignored, so an identity can be replaced but not cleared.
    /// </summary>
    public void SetIdent(string? ident)
    {
        if (!string.IsNullOrEmpty(ident))
            _strIdent = ident;
    }

    public ObjectID GetObjId() => _perID;

    public void SetObjId(ObjectID id) => _perID = id;

    public uint GetHash() => _nHasValue;

    public void SetHash(uint hash) => _nHasValue = hash;

    public void SetDataListener(IGameObjectDataListener? listener) => _dataListener = listener;

    public IGameObjectDataListener? GetDataListener() => _dataListener;

    public void EnableDataListener(bool enable) => _bEnableDataListener = enable;

    public bool IsEnableDataListener() => _bEnableDataListener;

    /// <summary>Removes all properties and tables without notifying the listener. The identity stays.</summary>
    public void Reset()
    {
        // The listener is detached before Clear, so that the clearing can't come back through
        // OnTableClear. Anyone still holding such a table has one that is no longer linked to this
        // object.
        foreach (GameTable table in _tables.Values)
        {
            table.Listener = null;
            table.Clear();
        }
        _tables.Clear();

        foreach (Value value in _props.Values)
            value.Release();
        _props.Clear();
    }

    /// <summary>
    /// The first value fixes a property's type: one stored as VT_INT32 refuses a VT_INT64 value and
    /// stays as it was. Reset lifts this by removing the property.
    /// </summary>
    public bool SetProp(string name, Value value)
    {
        if (string.IsNullOrEmpty(name))
            return false;

        // One lookup serves both reading and writing. A missing name gets a null entry at once,
        // which is filled below. The reference is valid only while no entries are added or
        // removed, so it must not be used after Notify, where a listener may add properties.
        ref Value? stored = ref CollectionsMarshal.GetValueRefOrAddDefault(_props, name, out bool exists);
        if (exists && stored!.ValueType != value.ValueType)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"set prop failed, prop type not match(name:{name} type:{stored.ValueType})");
            return false;
        }

        // A caller may pass the instance it got from QueryProp back in. Releasing it then would
        // return a value to its pool while it is still stored here.
        if (stored != value)
            stored?.Release();
        stored = value;
        if (exists)
            Notify((name, value), static (listener, self, prop) => listener.OnPropValueChanged(self, prop.name, prop.value));
        else
            Notify((name, value), static (listener, self, prop) => listener.OnPropAdd(self, prop.name, prop.value));
        return true;
    }

    public VarType GetPropType(string name) => QueryProp(name)?.ValueType ?? VarType.VT_NONE;

    public bool FindProp(string name) => QueryProp(name) != null;

    public Value? QueryProp(string name) => string.IsNullOrEmpty(name) ? null : _props.GetValueOrDefault(name);

    public bool QueryPropBool(string name, out bool result) => Query(name, false, static value => value.GetBool(), out result);
    public bool QueryPropInt(string name, out int result) => Query(name, 0, static value => value.GetInt32(), out result);
    public bool QueryPropInt64(string name, out long result) => Query(name, 0, static value => value.GetInt64(), out result);
    public bool QueryPropFloat(string name, out float result) => Query(name, 0, static value => value.GetFloat(), out result);
    public bool QueryPropDouble(string name, out double result) => Query(name, 0, static value => value.GetDouble(), out result);
    public bool QueryPropString(string name, out string result) => Query(name, "", static value => value.GetString(), out result);
    public bool QueryPropWideStr(string name, out string result) => Query(name, "", static value => value.GetWideStr(), out result);
    public bool QueryPropObject(string name, out ObjectID result)
        => Query(name, ObjectID.zero, static value => value.GetObject(), out result);

    public bool SetPropBool(string name, bool value) => SetOrRelease(name, Pooled.Bool(value));
    public bool SetPropInt(string name, int value) => SetOrRelease(name, Pooled.Int32(value));
    public bool SetPropInt64(string name, long value) => SetOrRelease(name, Pooled.Int64(value));
    public bool SetPropFloat(string name, float value) => SetOrRelease(name, Pooled.Float(value));
    public bool SetPropDouble(string name, double value) => SetOrRelease(name, Pooled.Double(value));
    public bool SetPropString(string name, string value) => SetOrRelease(name, Pooled.String(value));
    public bool SetPropWideStr(string name, string value) => SetOrRelease(name, Pooled.WideStr(value));
    public bool SetPropObject(string name, ObjectID value) => SetOrRelease(name, Pooled.Object(value));

    /// <summary>
    /// The returned count includes what the list held before: 2 entries and 3 properties give 5.
    /// </summary>
    public int GetPropList(ValueList list)
    {
        foreach (string name in _props.Keys)
            list.AddString(name);
        return list.GetCount();
    }

    public int GetPropCount() => _props.Count;

    public Dictionary<string, Value> GetGameProps() => _props;

    private bool Query<T>(string name, T fallback, Func<Value, T> read, out T result)
    {
        result = fallback;
        if (QueryProp(name) is not { IsNull: false } value)
            return false;

        try
        {
            // If read throws, result keeps the fallback, because the assignment never happens.
            result = read(value);
            return true;
        }
        catch (Exception exception)
        {
            LogSystem.LogErrorFormat("query prop value exception(name:{0} ex:{1})", name, exception);
            return false;
        }
    }

    private bool SetOrRelease(string name, Value value)
    {
        // SetProp leaves a refused value with its caller, and the typed setters keep no reference
        // to it, so it must be released here.
        bool isSet = SetProp(name, value);
        if (!isSet)
            value.Release();
        return isSet;
    }

    // An exception in the listener must not stop the changes that follow.
    private void Notify<T>(T change, Action<IGameObjectDataListener, LGameObject, T> notify)
    {
        if (!_bEnableDataListener || _dataListener == null)
            return;

        try
        {
            // Called synchronously, so a setter returns only after the listener has finished.
            notify(_dataListener, this, change);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, exception.ToString());
        }
    }
}
