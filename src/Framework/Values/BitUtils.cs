namespace Orrin.Framework.Values;

public static class BitUtils
{
    /// <summary>
    /// Removes the bits from <paramref name="begin"/> to <paramref name="end"/> from a value and returns them. Bit 0 is the lowest.
    /// </summary>
    public static ushort RemoveBit(ref ushort value, int begin, int end)
    {
        int field = ((value << (15 - end)) & 0xFFFF) >> (15 - end + begin);
        value &= (ushort)~(field << begin);
        return (ushort)field;
    }
}
