using System.IO;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Net;

/// <summary>Reads a client's message. Throws an <see cref="InvalidDataException"/> if a value is missing.</summary>
internal sealed class MessageReader(byte[] message)
{
    private const int NameField = 66;

    private readonly LoadArchive _archive = new(message, message.Length);

    public int Byte() => _archive.ReadInt8(out int value) ? value : throw Lacks("a byte");

    public int Short() => _archive.ReadInt16(out int value) ? value : throw Lacks("a 16-bit number");

    public int Int() => _archive.ReadInt32(out int value) ? value : throw Lacks("a 32-bit number");

    public float Float()
        => _archive.ReadFloat(out float value) && float.IsFinite(value) ? value : throw Lacks("a finite number");

    public string Text() => _archive.ReadString(out string value) ? value : throw Lacks("a text");

    public string Wide() => _archive.ReadWideStr(out string value) ? value : throw Lacks("a wide text");

    public string WideToEnd() => _archive.ReadWideStrNoLen(out string value) ? value : throw Lacks("a closed wide text");

    /// <summary>A role's name, which has a field of fixed size.</summary>
    public string Name() => _archive.ReadUnicodeLen(out string value, NameField) ? value : throw Lacks("a name");

    public void Skip(int count)
    {
        if (!_archive.Seek(_archive.GetOffset() + count))
            throw Lacks($"{count} bytes");
    }

    /// <summary>A count followed by that many values, each with a tag for its type. Texts of both kinds are returned as strings.</summary>
    public object[] Values()
    {
        var values = new List<object>();
        for (int count = Short(); count > 0; count--)
            values.Add(Tagged());
        return [.. values];
    }

    private object Tagged() => (VarType)Byte() switch
    {
        VarType.VT_BOOL => Int(),
        VarType.VT_INT32 => Int(),
        VarType.VT_INT64 => _archive.ReadInt64(out long value) ? value : throw Lacks("a 64-bit number"),
        VarType.VT_F32 => Float(),
        VarType.VT_F64 => _archive.ReadDouble(out double value) && double.IsFinite(value) ? value : throw Lacks("a finite number"),
        VarType.VT_STRING => Text(),
        VarType.VT_WIDESTR => Wide(),
        VarType.VT_OBJECT => _archive.ReadObject(out ObjectID value) ? value : throw Lacks("an identity"),
        _ => throw Lacks("a value of a known kind"),
    };

    private InvalidDataException Lacks(string what) => new($"byte {_archive.GetOffset()} should begin {what}");
}
