using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>
/// The identity of a server object. Only <see cref="Set"/> gives it the text that keys objects; identities made any other
/// way have an empty one, yet compare equal.
/// </summary>
public struct ObjectID(uint ident, uint serial) : IEquatable<ObjectID>
{
    public const uint BIT = uint.MaxValue;

    public static readonly ObjectID zero;

    private uint m_nIdent = ident;
    private uint m_nSerial = serial;
    private string? m_sSerial;

    public readonly uint M_nIdent => m_nIdent;

    public readonly uint M_nSerial => m_nSerial;

    public void Set(uint ident, uint serial)
    {
        m_nIdent = ident;
        m_nSerial = serial;
        m_sSerial = NumberText.Of((ulong)ident << 32 | serial);
    }

    public readonly bool IsNull() => m_nIdent == 0 && m_nSerial == 0;

    public readonly bool EqualTo(ObjectID other) => m_nIdent == other.m_nIdent && m_nSerial == other.m_nSerial;

    /// <summary>Reads an identity's text. The result has no text of its own.</summary>
    public static ObjectID FromString(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return zero;

        ulong number = ulong.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);
        return new ObjectID((uint)(number >> 32), (uint)number);
    }

    public override readonly string ToString() => m_sSerial ?? "";

    public readonly bool Equals(ObjectID other) => EqualTo(other);

    public override readonly bool Equals(object? obj) => obj is ObjectID other && EqualTo(other);

    public override readonly int GetHashCode() => (int)(m_nIdent + m_nSerial);

    public static bool operator ==(ObjectID left, ObjectID right) => left.EqualTo(right);

    public static bool operator !=(ObjectID left, ObjectID right) => !left.EqualTo(right);
}
