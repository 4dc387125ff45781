namespace Orrin.Framework.Tools.Maths;

/// <summary>Random numbers (xorshift-128) that are the same for the same seed on every device.</summary>
public sealed class Rand
{
    private uint _x, _y, _z, _w;

    public Rand(uint seed) => SetSeed(seed);

    public void SetSeed(uint seed)
    {
        _x = seed;
        _y = Next(_x);
        _z = Next(_y);
        _w = Next(_z);

        static uint Next(uint word) => (word * 1812433253) + 1;
    }

    /// <summary>The seed, until the first number is drawn.</summary>
    public uint GetSeed() => _x;

    public uint Get()
    {
        uint t = _x ^ (_x << 11);
        (_x, _y, _z) = (_y, _z, _w);
        return _w = _w ^ (_w >> 19) ^ t ^ (t >> 8);
    }

    /// <summary>0 to 1, both included.</summary>
    public float GetFloat() => GetFloatFromInt(Get());

    /// <summary>−1 to 1, both included.</summary>
    public float GetSignedFloat() => (2 * GetFloat()) - 1;

    /// <summary>The low 23 bits as 0 to 1, both included.</summary>
    public static float GetFloatFromInt(uint value) => (value & 0x7FFFFF) * BitConverter.UInt32BitsToSingle(0x34000001);

    public static byte GetByteFromInt(uint value) => (byte)(value >> 15);
}
