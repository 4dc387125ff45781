/*
 * Builds typed values in one step: each method gets an instance of its type from Value.Create,
 * then stores the payload through that type's own setter before returning it. The class keeps no
 * state, so callers may use the methods in any order.
 */
namespace Orrin.Framework.Values;

/// <summary>Takes values from their pools and sets their payload.</summary>
internal static class Pooled
{
    public static BooleanValue Bool(bool payload)
    {
        var value = Value.Create<BooleanValue>();
        value.SetBool(payload);
        return value;
    }

    public static IntValue Int32(int payload)
    {
        var value = Value.Create<IntValue>();
        value.SetInt32(payload);
        return value;
    }

    public static LongValue Int64(long payload)
    {
        var value = Value.Create<LongValue>();
        value.SetInt64(payload);
        return value;
    }

    public static FloatValue Float(float payload)
    {
        var value = Value.Create<FloatValue>();
        value.SetFloat(payload);
        return value;
    }

    public static DoubleValue Double(double payload)
    {
        var value = Value.Create<DoubleValue>();
        value.SetDouble(payload);
        return value;
    }

    public static StringValue String(string payload)
    {
        var value = Value.Create<StringValue>();
        value.SetString(payload);
        return value;
    }

    /// <summary>
    /// Takes the same C# type as String, so the choice of method alone decides which value type
    /// carries the text.
    /// </summary>
    public static WideStrValue WideStr(string payload)
    {
        var value = Value.Create<WideStrValue>();
        value.SetWideStr(payload);
        return value;
    }

    /// <summary>
    /// Passes the identity on with its text as it stands: one from the constructor or FromString
    /// still has an empty text here.
    /// </summary>
    public static ObjectValue Object(ObjectID payload)
    {
        var value = Value.Create<ObjectValue>();
        value.SetObject(payload);
        return value;
    }

    /// <summary>Holds a copy of some of the bytes.</summary>
    public static ByteValue Data(byte[]? payload, int start, int size)
    {
        // Null and the range go on unchecked to SetUserData.
        var value = Value.Create<ByteValue>();
        value.SetUserData(payload, start, size);
        return value;
    }
}
