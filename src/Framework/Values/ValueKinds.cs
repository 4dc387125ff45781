using System.Globalization;

namespace Orrin.Framework.Values;

public sealed class NullValue() : Value(VarType.VT_NONE)
{
    public override Value Clone() => Create<NullValue>();
    public override void Release() => Destory(this);
}

public sealed class BooleanValue() : Value(VarType.VT_BOOL)
{
    private bool m_bValue;

    public override bool GetBool() => m_bValue;
    public override void SetBool(bool value) => m_bValue = value;
    public override string GetAndToString() => m_bValue ? "true" : "false";

    public override Value Clone() => Pooled.Bool(m_bValue);

    public override void Release()
    {
        m_bValue = false;
        Destory(this);
    }
}

public sealed class IntValue() : Value(VarType.VT_INT32)
{
    private int m_nValue;

    public override int GetInt32() => m_nValue;
    public override void SetInt32(int value) => m_nValue = value;
    public override string GetAndToString() => m_nValue.ToString(CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Int32(m_nValue);

    public override void Release()
    {
        m_nValue = 0;
        Destory(this);
    }
}

public sealed class LongValue() : Value(VarType.VT_INT64)
{
    private long m_nValue;

    public override long GetInt64() => m_nValue;
    public override void SetInt64(long value) => m_nValue = value;
    public override string GetAndToString() => m_nValue.ToString(CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Int64(m_nValue);

    public override void Release()
    {
        m_nValue = 0;
        Destory(this);
    }
}

public sealed class FloatValue() : Value(VarType.VT_F32)
{
    private float m_fValue;

    public override float GetFloat() => m_fValue;
    public override void SetFloat(float value) => m_fValue = value;
    public override string GetAndToString() => m_fValue.ToString("G7", CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Float(m_fValue);

    public override void Release()
    {
        m_fValue = 0;
        Destory(this);
    }
}

public sealed class DoubleValue() : Value(VarType.VT_F64)
{
    private double m_dValue;

    public override double GetDouble() => m_dValue;
    public override void SetDouble(double value) => m_dValue = value;
    public override string GetAndToString() => m_dValue.ToString("G15", CultureInfo.InvariantCulture);

    public override Value Clone() => Pooled.Double(m_dValue);

    public override void Release()
    {
        m_dValue = 0;
        Destory(this);
    }
}

/// <summary>A text that goes over the wire as UTF-8.</summary>
public class StringValue : Value
{
    private string m_strValue = "";

    public StringValue() : base(VarType.VT_STRING)
    {
    }

    protected StringValue(VarType type) : base(type)
    {
    }

    public override string GetString() => m_strValue;
    public override void SetString(string value) => m_strValue = value;
    public override string GetAndToString() => m_strValue;

    public override Value Clone() => Pooled.String(m_strValue);

    public override void Release()
    {
        m_strValue = "";
        Destory(this);
    }
}

/// <summary>A text that goes over the wire as UTF-16.</summary>
public sealed class WideStrValue() : StringValue(VarType.VT_WIDESTR)
{
    public override string GetWideStr() => GetString();
    public override void SetWideStr(string value) => SetString(value);

    public override Value Clone() => Pooled.WideStr(GetString());

    public override void Release()
    {
        SetString("");
        Destory(this);
    }
}

public sealed class ObjectValue() : Value(VarType.VT_OBJECT)
{
    private ObjectID m_id = ObjectID.zero;

    public override ObjectID GetObject() => m_id;
    public override void SetObject(ObjectID value) => m_id = value;
    public override string GetAndToString() => m_id.ToString();

    public override Value Clone() => Pooled.Object(m_id);

    public override void Release()
    {
        m_id = ObjectID.zero;
        Destory(this);
    }
}

public sealed class ByteValue() : Value(VarType.VT_DATA)
{
    private byte[]? m_btValue;

    public override byte[]? GetUserData() => m_btValue;
    public override void SetUserData(byte[]? value) => SetUserData(value, 0, value?.Length ?? 0);

    public override void SetUserData(byte[]? value, int offset, int count)
    {
        if (value != null && value == m_btValue)
            return;

        m_btValue = null;
        if (value == null || count < 1)
            return;

        m_btValue = new byte[count];
        Array.Copy(value, offset, m_btValue, 0, count);
    }

    public override string GetAndToString() => "byte data";

    public override Value Clone() => Pooled.Data(m_btValue, 0, m_btValue?.Length ?? 0);

    public override void Release()
    {
        m_btValue = null;
        Destory(this);
    }
}
