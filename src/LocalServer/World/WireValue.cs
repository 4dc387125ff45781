using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.World;

/// <summary>
/// Converts values to the types that clients read, and writes them. A <see cref="WideStr"/> becomes a UTF-16 text.
/// </summary>
internal static class WireValue
{
    /// <summary>
    /// From an <see cref="OuterDataType"/> to its <see cref="VarType"/>. Both have the same order, from the 32-bit number to the object id.
    /// </summary>
    private const int TagOffset = (int)VarType.VT_INT32 - OuterDataType.OUTER_TYPE_DWORD;

    /// <summary>The <see cref="OuterDataType"/> for a value.</summary>
    public static int TypeOf(object value) => Plain(value) switch
    {
        int => OuterDataType.OUTER_TYPE_DWORD,
        long => OuterDataType.OUTER_TYPE_QWORD,
        float => OuterDataType.OUTER_TYPE_FLOAT,
        double => OuterDataType.OUTER_TYPE_DOUBLE,
        string => OuterDataType.OUTER_TYPE_STRING,
        WideStr => OuterDataType.OUTER_TYPE_WIDESTR,
        ObjectID => OuterDataType.OUTER_TYPE_OBJECT,
        _ => throw new ArgumentException($"{value.GetType().Name} has no form on the wire"),
    };

    /// <summary>Converts a value to a type, if that takes such values. Otherwise, the error names <paramref name="owner"/>.</summary>
    public static object Fit(object value, int type, string owner) => (type, Plain(value)) switch
    {
        (OuterDataType.OUTER_TYPE_DWORD, int number) => number,
        (OuterDataType.OUTER_TYPE_QWORD, int number) => (long)number,
        (OuterDataType.OUTER_TYPE_QWORD, long number) => number,
        (OuterDataType.OUTER_TYPE_FLOAT, int number) => (float)number,
        (OuterDataType.OUTER_TYPE_FLOAT, float number) => number,
        (OuterDataType.OUTER_TYPE_DOUBLE, int number) => (double)number,
        (OuterDataType.OUTER_TYPE_DOUBLE, float number) => (double)number,
        (OuterDataType.OUTER_TYPE_DOUBLE, double number) => number,
        (OuterDataType.OUTER_TYPE_STRING or OuterDataType.OUTER_TYPE_WIDESTR, string text) => text,
        (OuterDataType.OUTER_TYPE_WIDESTR, WideStr text) => text.Content,
        (OuterDataType.OUTER_TYPE_OBJECT, ObjectID id) => id,
        _ => throw new ArgumentException($"{owner} does not take {value} ({value.GetType().Name})"),
    };

    /// <summary>Writes a value that has this type already.</summary>
    public static bool Write(StoreArchive archive, int type, object value) => value switch
    {
        int number => archive.WriteInt32(number),
        long number => archive.WriteInt64(number),
        float number => archive.WriteFloat(number),
        double number => archive.WriteDouble(number),
        string text when type == OuterDataType.OUTER_TYPE_WIDESTR => archive.WriteWideStr(text),
        string text => archive.WriteString(text),
        ObjectID id => archive.WriteObject(id),
        _ => throw new ArgumentException($"{value.GetType().Name} has no form on the wire"),
    };

    /// <summary>Writes a value with a tag in front that says its type.</summary>
    public static void WriteTagged(StoreArchive archive, object value)
    {
        int type = TypeOf(value);
        archive.WriteUInt8((uint)(type + TagOffset));
        Write(archive, type, Fit(value, type, "A message"));
    }

    /// <summary>The value as a reader gets it from a message.</summary>
    public static object Read(object value) => value is WideStr text ? text.Content : Plain(value);

    private static object Plain(object value) => value switch
    {
        bool flag => flag ? 1 : 0,
        Enum member => Convert.ToInt32(member),
        byte or sbyte or short or ushort => Convert.ToInt32(value),
        _ => value,
    };
}
