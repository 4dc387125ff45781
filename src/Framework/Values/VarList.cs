/*
 * Keeps a list of VarData entries and leaves the conversion between types to them. Reads look up
 * the entry and ask it for the wanted type; writes replace its payload and its type, so neither
 * throws for a mismatch. Only the list object is pooled, through GetVarList and Collect, while the
 * entries are ordinary objects that are dropped when the list is cleared. After Collect the list
 * must no longer be used, since the pool may hand it to another caller.
 */
using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

/// <summary>
/// A list of values that converts between types, where <see cref="ValueList"/> throws. Take one with <see cref="GetVarList"/> and return it
/// with <see cref="Collect"/>.
/// </summary>
public class VarList
{
    private readonly List<VarData> _values = [];

    public static VarList GetVarList() => TObjectPool<VarList>.GetObject();

    public void Collect()
    {
        // Emptied before it goes back, so the pool doesn't keep the entries alive and the next
        // user doesn't find them.
        Clear();
        TObjectPool<VarList>.FreeObject(this);
    }

    /// <summary>
    /// The entries aren't released anywhere, so one obtained from GetData stays usable afterwards.
    /// </summary>
    public void Clear() => _values.Clear();

    public int GetCount() => _values.Count;

    public VarType GetType(int index) => GetData(index)?.Type ?? VarType.VT_NONE;

    /// <summary>The entry itself, or null past the end.</summary>
    public VarData? GetData(int index) => index < _values.Count ? _values[index] : null;

    /// <summary>
    /// Texts such as "true" and nonzero numbers give true. The text "1" can't be parsed as a bool
    /// and gives false.
    /// </summary>
    public bool GetBool(int index, bool defValue = false) => GetData(index)?.GetBool() ?? defValue;
    /// <summary>
    /// The default applies only past the end. An entry that can't be converted gives 0 instead:
    /// with defValue 5, the text "12" gives 12 and "abc" gives 0. A fraction is rounded to the
    /// nearest integer, with halves going to the even one, so 2.5 gives 2. A long outside the int
    /// range gives 0.
    /// </summary>
    public int GetInt32(int index, int defValue = 0) => GetData(index)?.GetInt32() ?? defValue;
    public long GetInt64(int index, long defValue = 0) => GetData(index)?.GetInt64() ?? defValue;
    public float GetFloat(int index, float defValue = 0) => GetData(index)?.GetFloat() ?? defValue;
    public double GetDouble(int index, double defValue = 0) => GetData(index)?.GetDouble() ?? defValue;
    /// <summary>
    /// Numbers are formatted with the invariant culture, and an entry without a payload gives empty
    /// text.
    /// </summary>
    public string GetString(int index, string defValue = "") => GetData(index)?.GetString() ?? defValue;
    public string GetWideStr(int index, string defValue = "") => GetData(index)?.GetWideStr() ?? defValue;
    /// <summary>
    /// Nothing is converted to an ObjectID, so an entry of another type gives ObjectID.zero.
    /// </summary>
    public ObjectID GetObject(int index, ObjectID defValue = default) => GetData(index)?.GetObject() ?? defValue;
    /// <summary>
    /// Checks the index itself rather than using the null operator as the others do, because an
    /// entry may hold null bytes, and that null must be returned instead of defValue. Bytes come
    /// back as a copy.
    /// </summary>
    public byte[]? GetUserData(int index, byte[]? defValue = null) => index < _values.Count ? _values[index].GetUserData() : defValue;

    /// <summary>
    /// Changes the type of the entry to that of the setter, and returns false if the index doesn't
    /// exist. The value travels as an argument, so the static lambda captures nothing and needs no
    /// new delegate for each call.
    /// </summary>
    public bool SetBool(int index, bool value) => Set(index, value, static (entry, payload) => entry.SetBool(payload));
    public bool SetInt(int index, int value) => Set(index, value, static (entry, payload) => entry.SetInt32(payload));
    public bool SetInt64(int index, long value) => Set(index, value, static (entry, payload) => entry.SetInt64(payload));
    public bool SetFloat(int index, float value) => Set(index, value, static (entry, payload) => entry.SetFloat(payload));
    public bool SetDouble(int index, double value) => Set(index, value, static (entry, payload) => entry.SetDouble(payload));
    public bool SetString(int index, string value) => Set(index, value, static (entry, payload) => entry.SetString(payload));
    public bool SetWideStr(int index, string value) => Set(index, value, static (entry, payload) => entry.SetWideStr(payload));
    public bool SetObject(int index, ObjectID value) => Set(index, value, static (entry, payload) => entry.SetObject(payload));
    public bool SetUserData(int index, byte[]? value) => Set(index, value, static (entry, payload) => entry.SetUserData(payload));

    public void AddBool(bool value) => _values.Add(new VarData(VarType.VT_BOOL, value));
    public void AddInt(int value) => _values.Add(new VarData(VarType.VT_INT32, value));
    public void AddInt64(long value) => _values.Add(new VarData(VarType.VT_INT64, value));
    public void AddFloat(float value) => _values.Add(new VarData(VarType.VT_F32, value));
    public void AddDouble(double value) => _values.Add(new VarData(VarType.VT_F64, value));
    public void AddString(string value) => _values.Add(new VarData(VarType.VT_STRING, value));
    public void AddWideStr(string value) => _values.Add(new VarData(VarType.VT_WIDESTR, value));
    public void AddObject(ObjectID value) => _values.Add(new VarData(VarType.VT_OBJECT, value));

    /// <summary>Appends the array itself, not a copy.</summary>
    public void AddUserData(byte[]? value) => _values.Add(new VarData(VarType.VT_DATA, value));

    /// <summary>Appends a copy of some of the bytes.</summary>
    public void AddUserData(byte[] value, int start, int size) => AddUserData(value.AsSpan(start, size).ToArray());

    /// <summary>Appends an entry with the type's default value. For a type that has no values, the entry has no type.</summary>
    public bool Add(VarType type)
    {
        // The suffixes matter: each literal is boxed, and its runtime type should match the
        // VarType stored beside it.
        _values.Add(type switch
        {
            VarType.VT_BOOL => new VarData(type, false),
            VarType.VT_INT32 => new VarData(type, 0),
            VarType.VT_INT64 => new VarData(type, 0L),
            VarType.VT_F32 => new VarData(type, 0f),
            VarType.VT_F64 => new VarData(type, 0d),
            VarType.VT_STRING or VarType.VT_WIDESTR => new VarData(type, ""),
            VarType.VT_OBJECT => new VarData(type, ObjectID.zero),
            VarType.VT_DATA => new VarData(type, null),
            _ => new VarData(),
        });
        // An entry was appended in every case, so the count has grown by one even for a type
        // without values.
        return true;
    }

    /// <summary>Appends copies of all entries of another list.</summary>
    public bool Copy(VarList source) => Copy(source, 0, source.GetCount());

    /// <summary>Appends copies of up to <paramref name="count"/> entries. False if there is none at <paramref name="start"/>.</summary>
    public bool Copy(VarList source, int start, int count)
    {
        // An empty source also ends here, so copying it returns false even from 0.
        if (start >= source.GetCount())
            return false;

        // The sum is taken as a long because start + count can exceed an int. With start 2, count
        // int.MaxValue and 5 entries, the end is 5 and entries 2, 3 and 4 are copied. The end is
        // fixed before the loop, so a list can be appended to itself without running on. A count
        // of 0 or less copies nothing but still returns true.
        int end = (int)Math.Min((long)start + count, source.GetCount());
        for (int i = start; i < end; i++)
            _values.Add(source._values[i].Clone());
        return true;
    }

    public VarList Clone()
    {
        VarList copy = GetVarList();
        // The result is ignored, because false only means that this list is empty, and then the
        // empty copy is right. Byte arrays are duplicated with their entries.
        copy.Copy(this);
        return copy;
    }

    private bool Set<T>(int index, T value, Action<VarData, T> set)
    {
        // As a uint, a negative index becomes a huge number, -1 for example 4294967295, so one
        // comparison rejects both ends.
        if ((uint)index >= (uint)_values.Count)
            return false;
        set(_values[index], value);
        return true;
    }
}
