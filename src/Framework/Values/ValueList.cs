using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

/// <summary>
/// An ordered list of typed values, which it owns. Take a list with <see cref="Get"/> and return it with <see cref="Release"/>. Reading
/// an entry as another type throws, but a wide text can also be read as a text.
/// </summary>
public class ValueList : IReleaseAble
{
    private readonly List<Value> _values = [];

    public static ValueList Get() => PoolMgr<ValueList>.Instance().Create();

    /// <summary>Returns the values and the list to their pools. The list must not be used afterwards.</summary>
    public void Release()
    {
        Clear();
        PoolMgr<ValueList>.Instance().Destory(this);
    }

    public void Clear()
    {
        foreach (Value value in _values)
            value.Release();
        _values.Clear();
    }

    public int GetCount() => _values.Count;

    public VarType GetType(int index) => GetValue(index)?.ValueType ?? VarType.VT_NONE;

    /// <summary>The value object itself, which still belongs to the list, or null for an invalid index.</summary>
    public Value? GetValue(int index) => HasIndex(index) ? _values[index] : null;

    public bool GetBool(int index, bool defValue = false) => index < _values.Count ? _values[index].GetBool() : defValue;
    public int GetInt32(int index, int defValue = 0) => index < _values.Count ? _values[index].GetInt32() : defValue;
    public long GetInt64(int index, long defValue = 0) => index < _values.Count ? _values[index].GetInt64() : defValue;
    public float GetFloat(int index, float defValue = 0) => index < _values.Count ? _values[index].GetFloat() : defValue;
    public double GetDouble(int index, double defValue = 0) => index < _values.Count ? _values[index].GetDouble() : defValue;
    public string GetString(int index, string defValue = "") => index < _values.Count ? _values[index].GetString() : defValue;
    public string GetWideStr(int index, string defValue = "") => index < _values.Count ? _values[index].GetWideStr() : defValue;
    public ObjectID GetObject(int index, ObjectID defValue = default) => index < _values.Count ? _values[index].GetObject() : defValue;
    public byte[]? GetUserData(int index, byte[]? defValue = null) => index < _values.Count ? _values[index].GetUserData() : defValue;

    public bool SetBool(int index, bool value) => Set(index, value, static (entry, payload) => entry.SetBool(payload));
    public bool SetInt(int index, int value) => Set(index, value, static (entry, payload) => entry.SetInt32(payload));
    public bool SetInt64(int index, long value) => Set(index, value, static (entry, payload) => entry.SetInt64(payload));
    public bool SetFloat(int index, float value) => Set(index, value, static (entry, payload) => entry.SetFloat(payload));
    public bool SetDouble(int index, double value) => Set(index, value, static (entry, payload) => entry.SetDouble(payload));
    public bool SetString(int index, string value) => Set(index, value, static (entry, payload) => entry.SetString(payload));
    public bool SetWideStr(int index, string value) => Set(index, value, static (entry, payload) => entry.SetWideStr(payload));
    public bool SetObject(int index, ObjectID value) => Set(index, value, static (entry, payload) => entry.SetObject(payload));
    public bool SetUserData(int index, byte[]? value) => Set(index, value, static (entry, payload) => entry.SetUserData(payload));

    public void AddBool(bool value) => _values.Add(Pooled.Bool(value));
    public void AddInt32(int value) => _values.Add(Pooled.Int32(value));
    public void AddInt64(long value) => _values.Add(Pooled.Int64(value));
    public void AddFloat(float value) => _values.Add(Pooled.Float(value));
    public void AddDouble(double value) => _values.Add(Pooled.Double(value));
    public void AddString(string value) => _values.Add(Pooled.String(value));
    public void AddWideStr(string value) => _values.Add(Pooled.WideStr(value));
    public void AddObject(ObjectID value) => _values.Add(Pooled.Object(value));

    /// <summary>Appends a copy of the bytes.</summary>
    public void AddUserData(byte[]? value) => AddUserData(value, 0, value?.Length ?? 0);

    /// <summary>Appends a copy of some of the bytes.</summary>
    public void AddUserData(byte[]? value, int start, int size) => _values.Add(Pooled.Data(value, start, size));

    /// <summary>Appends the object itself, which then belongs to the list.</summary>
    public void AddValue(Value value) => _values.Add(value);

    /// <summary>Appends the default value of the type. False if it has none.</summary>
    public bool Add(VarType type)
    {
        Value? entry = type switch
        {
            VarType.VT_BOOL => Value.Create<BooleanValue>(),
            VarType.VT_INT32 => Value.Create<IntValue>(),
            VarType.VT_INT64 => Value.Create<LongValue>(),
            VarType.VT_F32 => Value.Create<FloatValue>(),
            VarType.VT_F64 => Value.Create<DoubleValue>(),
            VarType.VT_STRING => Value.Create<StringValue>(),
            VarType.VT_WIDESTR => Value.Create<WideStrValue>(),
            VarType.VT_OBJECT => Value.Create<ObjectValue>(),
            VarType.VT_DATA => Value.Create<ByteValue>(),
            _ => null,
        };
        if (entry == null)
            return false;
        _values.Add(entry);
        return true;
    }

    /// <summary>Appends copies of all values of another list.</summary>
    public bool Copy(ValueList source) => Copy(source, 0, source.GetCount());

    /// <summary>Appends copies of up to <paramref name="count"/> values. False if there is none at <paramref name="start"/>.</summary>
    public bool Copy(ValueList source, int start, int count)
    {
        if (start >= source.GetCount())
            return false;

        int end = (int)Math.Min((long)start + count, source.GetCount());
        for (int i = start; i < end; i++)
            _values.Add(source._values[i].Clone());
        return true;
    }

    public ValueList Clone()
    {
        ValueList copy = Get();
        copy.Copy(this);
        return copy;
    }

    private bool Set<T>(int index, T value, Action<Value, T> set)
    {
        if (!HasIndex(index))
            return false;
        set(_values[index], value);
        return true;
    }

    private bool HasIndex(int index) => (uint)index < (uint)_values.Count;

    public class Creator : ITPoolFactory<ValueList>
    {
        public ValueList Create() => new();
    }
}
