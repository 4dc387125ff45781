using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>
/// An entry of a <see cref="VarList"/>. Reading it as another type converts the value, or gives that type's default. Writing it changes the
/// type.
/// </summary>
public class VarData
{
    private VarType _eType;
    private object? _value;

    public VarData()
    {
    }

    /// <summary>Keeps the payload itself, not a copy.</summary>
    public VarData(VarType type, object? value) => (_eType, _value) = (type, value);

    public VarData(VarData source) : this(source._eType, CopyOf(source._value))
    {
    }

    public VarType Type => _eType;

    public VarType GetVarType() => _eType;

    public bool IsNull() => _eType == VarType.VT_NONE;

    public VarData Clone() => new(this);

    /// <summary>Copies the type and the payload of another entry. Bytes are then shared.</summary>
    public void Assign(VarData source) => Set(source._eType, source._value);

    public bool GetBool() => ConvertTo(false);
    public int GetInt32() => ConvertTo(0);
    public long GetInt64() => ConvertTo(0L);
    public float GetFloat() => ConvertTo(0f);
    public double GetDouble() => ConvertTo(0d);
    public string GetString() => Convert.ToString(_value, CultureInfo.InvariantCulture) ?? "";
    public string GetWideStr() => GetString();
    public ObjectID GetObject() => _value is ObjectID id ? id : ObjectID.zero;

    /// <summary>A copy of the array, or null if there is none.</summary>
    public byte[]? GetUserData() => CopyOf(_value) as byte[];

    public void SetBool(bool value) => Set(VarType.VT_BOOL, value);
    public void SetInt32(int value) => Set(VarType.VT_INT32, value);
    public void SetInt64(long value) => Set(VarType.VT_INT64, value);
    public void SetFloat(float value) => Set(VarType.VT_F32, value);
    public void SetDouble(double value) => Set(VarType.VT_F64, value);
    public void SetString(string value) => Set(VarType.VT_STRING, value);
    public void SetWideStr(string value) => Set(VarType.VT_WIDESTR, value);
    public void SetObject(ObjectID value) => Set(VarType.VT_OBJECT, value);

    /// <summary>Holds a copy of the bytes.</summary>
    public void SetUserData(byte[]? value) => Set(VarType.VT_DATA, CopyOf(value));

    private static object? CopyOf(object? payload) => payload is byte[] bytes ? bytes.Clone() : payload;

    private void Set(VarType type, object? value) => (_eType, _value) = (type, value);

    private T ConvertTo<T>(T fallback) where T : struct
    {
        try
        {
            return _value == null ? fallback : (T)Convert.ChangeType(_value, typeof(T), CultureInfo.InvariantCulture);
        }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException)
        {
            return fallback;
        }
    }
}
