/*
 * Walks through one message from front to back: each call takes the next value from a shared
 * archive and moves its position, so callers must ask for fields in the order they were sent.
 * Every read that fails ends in Missing, which builds an exception naming the expected value and
 * the position. Session.Receive catches that exception type, logs the text and drops the message,
 * so callers need no checks of their own.
 */
using System.IO;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Net;

/// <summary>Reads a client's message. Throws an <see cref="InvalidDataException"/> if a value is missing or invalid.</summary>
internal sealed class MessageReader(byte[] message)
{
    private const int NameFieldBytes = 66;

    private readonly LoadArchive _archive = new(message, message.Length);

    public int Byte() => _archive.ReadInt8(out int value) ? value : throw Missing("a byte");

    public int Short() => _archive.ReadInt16(out int value) ? value : throw Missing("a 16-bit number");

    public int Int() => _archive.ReadInt32(out int value) ? value : throw Missing("a 32-bit number");

    /// <summary>
    /// NaN and the infinities are refused although they can be read, so later calculations never
    /// get them from here.
    /// </summary>
    public float Float()
        => _archive.ReadFloat(out float value) && float.IsFinite(value) ? value : throw Missing("a finite number");

    public string Text() => _archive.ReadString(out string value) ? value : throw Missing("a text");

    public string Wide() => _archive.ReadWideStr(out string value) ? value : throw Missing("a wide text");

    public string WideToEnd() => _archive.ReadWideStrNoLen(out string value) ? value : throw Missing("a closed wide text");

    /// <summary>A role's name, which has a field of fixed size.</summary>
    public string Name() => _archive.ReadUnicodeLen(out string value, NameFieldBytes) ? value : throw Missing("a name");

    public void Skip(int count)
    {
        if (!_archive.Seek(_archive.GetOffset() + count))
            throw Missing($"{count} bytes");
    }

    /// <summary>A count followed by that many values, each with a tag for its type. Texts of both kinds are returned as strings.</summary>
    public object[] Values()
    {
        // A count of zero or less gives an empty array, because the loop then doesn't run.
        var values = new List<object>();
        for (int count = Short(); count > 0; count--)
            values.Add(TaggedValue());
        return [.. values];
    }

    /// <summary>
    /// The tag byte is taken first and decides how much is read next. Each value is boxed as its
    /// own type, so a VT_BOOL comes out as an int, not a bool.
    /// </summary>
    private object TaggedValue() => (VarType)Byte() switch
    {
        VarType.VT_BOOL => Int(),
        VarType.VT_INT32 => Int(),
        VarType.VT_INT64 => _archive.ReadInt64(out long value) ? value : throw Missing("a 64-bit number"),
        VarType.VT_F32 => Float(),
        VarType.VT_F64 => _archive.ReadDouble(out double value) && double.IsFinite(value) ? value : throw Missing("a finite number"),
        VarType.VT_STRING => Text(),
        VarType.VT_WIDESTR => Wide(),
        VarType.VT_OBJECT => _archive.ReadObject(out ObjectID value) ? value : throw Missing("an object id"),
        _ => throw Missing("a value of a known type"),
    };

    /// <summary>
    /// The position is taken after the failed attempt, not before it.
    /// </summary>
    private InvalidDataException Missing(string what) => new($"{what} is expected at byte {_archive.GetOffset()}");
}
