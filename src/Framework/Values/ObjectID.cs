using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>
/// The identity of a server object. Only <see cref="Set"/> creates the text that is used as key. Identities created in another way have an
/// empty text, but still compare equal.
/// </summary>
public struct ObjectID(uint ident, uint serial) : IEquatable<ObjectID>
{
    public const uint BIT = uint.MaxValue;

    public static readonly ObjectID zero;

    private uint _nIdent = ident;
    private uint _nSerial = serial;
    private string? _sSerial;

    public readonly uint M_nIdent => _nIdent;

    public readonly uint M_nSerial => _nSerial;

    public void Set(uint ident, uint serial)
    {
        _nIdent = ident;
        _nSerial = serial;
        _sSerial = NumberText.Of((ulong)ident << 32 | serial);
    }

    public readonly bool IsNull() => _nIdent == 0 && _nSerial == 0;

    public readonly bool EqualTo(ObjectID other) => _nIdent == other._nIdent && _nSerial == other._nSerial;

    /// <summary>Parses the text of an identity. The result itself has an empty text.</summary>
    public static ObjectID FromString(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return zero;

        ulong number = ulong.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);
        return new ObjectID((uint)(number >> 32), (uint)number);
    }

    public override readonly string ToString() => _sSerial ?? "";

    public readonly bool Equals(ObjectID other) => EqualTo(other);

    public override readonly bool Equals(object? obj) => obj is ObjectID other && EqualTo(other);

    public override readonly int GetHashCode() => (int)(_nIdent + _nSerial);

    public static bool operator ==(ObjectID left, ObjectID right) => left.EqualTo(right);

    public static bool operator !=(ObjectID left, ObjectID right) => !left.EqualTo(right);
}
