/*
 * Implements the concrete kinds of Value, each passing its VarType to the base constructor. A
 * class overrides the accessors that fit its payload, so a call to another accessor reaches the
 * base class and throws. Clone takes a second object from the pools and fills it with the payload,
 * while Release puts the default payload back and then hands the object to the pool of its own
 * class. That order matters, because Destory doesn't reset anything and the object may be given
 * out again as soon as it is back.
 */
using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>
/// Has no payload, so Release has nothing to reset. No accessor is overridden, so even
/// GetAndToString throws for it.
/// </summary>
public sealed class NullValue() : Value(VarType.VT_NONE)
{
    public override Value Clone() => Create<NullValue>();
    public override void Release() => Destory(this);
}

public sealed class BooleanValue() : Value(VarType.VT_BOOL)
{
    private bool _bValue;

    public override bool GetBool() => _bValue;
    public override void SetBool(bool value) => _bValue = value;
    public override string GetAndToString() => _bValue ? "true" : "false";

    public override Value Clone() => Pooled.Bool(_bValue);

    public override void Release()
    {
        _bValue = false;
        Destory(this);
    }
}

public sealed class IntValue() : Value(VarType.VT_INT32)
{
    private int _nValue;

    public override int GetInt32() => _nValue;
    public override void SetInt32(int value) => _nValue = value;
    /// <summary>
    /// The invariant culture keeps the sign of a negative number the same on every machine.
    /// </summary>
    public override string GetAndToString() => _nValue.ToString(CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Int32(_nValue);

    public override void Release()
    {
        _nValue = 0;
        Destory(this);
    }
}

public sealed class LongValue() : Value(VarType.VT_INT64)
{
    private long _nValue;

    public override long GetInt64() => _nValue;
    public override void SetInt64(long value) => _nValue = value;
    public override string GetAndToString() => _nValue.ToString(CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Int64(_nValue);

    public override void Release()
    {
        _nValue = 0;
        Destory(this);
    }
}

public sealed class FloatValue() : Value(VarType.VT_F32)
{
    private float _fValue;

    public override float GetFloat() => _fValue;
    public override void SetFloat(float value) => _fValue = value;
    /// <summary>
    /// Rounds to 7 significant digits, so the text can differ from the stored number: 16777216
    /// becomes 1.677722E+07.
    /// </summary>
    public override string GetAndToString() => _fValue.ToString("G7", CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Float(_fValue);

    public override void Release()
    {
        _fValue = 0;
        Destory(this);
    }
}

public sealed class DoubleValue() : Value(VarType.VT_F64)
{
    private double _dValue;

    public override double GetDouble() => _dValue;
    public override void SetDouble(double value) => _dValue = value;
    /// <summary>
    /// Rounds to 15 significant digits, which hides binary noise: 0.1 + 0.2 is shown as 0.3.
    /// </summary>
    public override string GetAndToString() => _dValue.ToString("G15", CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Double(_dValue);

    public override void Release()
    {
        _dValue = 0;
        Destory(this);
    }
}

/// <summary>A text that goes over the wire as UTF-8.</summary>
public class StringValue : Value
{
    private string _strValue = "";

    public StringValue() : base(VarType.VT_STRING)
    {
    }

    /// <summary>
    /// Lets WideStrValue share the text storage but report its own type.
    /// </summary>
    protected StringValue(VarType type) : base(type)
    {
    }

    public override string GetString() => _strValue;
    public override void SetString(string value) => _strValue = value;
    public override string GetAndToString() => _strValue;

    public override Value Clone() => Pooled.String(_strValue);

    public override void Release()
    {
        _strValue = "";
        Destory(this);
    }
}

/// <summary>A text that goes over the wire as UTF-16.</summary>
public sealed class WideStrValue() : StringValue(VarType.VT_WIDESTR)
{
    public override string GetWideStr() => GetString();
    public override void SetWideStr(string value) => SetString(value);

    public override Value Clone() => Pooled.WideStr(GetString());

    /// <summary>
    /// Doesn't call the base method, whose Destory infers StringValue as the type and would put
    /// this object into the pool of plain texts.
    /// </summary>
    public override void Release()
    {
        SetString("");
        Destory(this);
    }
}

public sealed class ObjectValue() : Value(VarType.VT_OBJECT)
{
    private ObjectID _id = ObjectID.zero;

    public override ObjectID GetObject() => _id;
    public override void SetObject(ObjectID value) => _id = value;
    public override string GetAndToString() => _id.ToString();

    public override Value Clone() => Pooled.Object(_id);

    public override void Release()
    {
        _id = ObjectID.zero;
        Destory(this);
    }
}

public sealed class ByteValue() : Value(VarType.VT_DATA)
{
    private byte[]? _btValue;

    public override byte[]? GetUserData() => _btValue;
    /// <summary>
    /// Null passes a count of 0, which leaves the entry without an array.
    /// </summary>
    public override void SetUserData(byte[]? value) => SetUserData(value, 0, value?.Length ?? 0);

    public override void SetUserData(byte[]? value, int offset, int count)
    {
        // GetUserData hands out the stored array, so a caller may pass that same array back; it is
        // then kept as it is.
        if (value != null && value == _btValue)
            return;

        // Without bytes to copy, the payload stays null, so an empty array is also read back as
        // null.
        _btValue = null;
        if (value == null || count < 1)
            return;

        // A new array is made for each change, so one that GetUserData returned earlier keeps its
        // content. With offset 1 and count 3, the bytes at 1, 2 and 3 land at 0, 1 and 2.
        _btValue = new byte[count];
        Array.Copy(value, offset, _btValue, 0, count);
    }

    public override string GetAndToString() => "byte data";

    public override Value Clone() => Pooled.Data(_btValue, 0, _btValue?.Length ?? 0);

    public override void Release()
    {
        _btValue = null;
        Destory(this);
    }
}
