/*
 * Fixes the byte format that StoreArchive writes and LoadArchive reads, since both ends of a
 * connection must agree on it. One table compares single writes with exact bytes, a round trip
 * reads a mixture back in the same order, and another table feeds in damaged data. Reads report
 * failure by returning false, never by throwing in these cases.
 */
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Values;

public class ArchiveTests
{
    private static readonly ObjectID s_id = new(1, 2);

    /// <summary>
    /// Numbers are little-endian. The length before a string counts bytes including the terminator,
    /// so "ab" gives 3, its wide form 6, and an empty string 1. WriteUnicodeLen fills exactly the
    /// given number of bytes: 7 leaves room for two characters, a two-byte terminator and one byte
    /// of padding.
    /// </summary>
    public static TheoryData<string, Action<StoreArchive>> Layouts => new()
    {
        { "FF", ar => ar.WriteInt8(-1) },
        { "FEFF", ar => ar.WriteInt16(-2) },
        { "0100000000000080", ar => ar.WriteInt64(long.MinValue + 1) },
        { "0000C03F", ar => ar.WriteFloat(1.5f) },
        { "03000000616200", ar => ar.WriteString("ab") },
        { "0100000000", ar => ar.WriteString("") },
        { "616200", ar => ar.WriteStringNoLen("ab") },
        { "06000000610062000000", ar => ar.WriteWideStr("ab") },
        { "610062000000", ar => ar.WriteWideStrNoLen("ab") },
        { "6100620063000000", ar => ar.WriteUnicodeLen("abcdef", 8) },
        { "61006200000000", ar => ar.WriteUnicodeLen("abcdef", 7) },
        { "0000", ar => ar.WriteUnicodeLen("abcdef", 2) },
        { "6100000000000000", ar => ar.WriteUnicodeLen("a", 8) },
        { "0100000002000000", ar => ar.WriteObject(s_id) },
        { "020000000708", ar => ar.WriteUserData([7, 8]) },
    };

    [Theory]
    [MemberData(nameof(Layouts))]
    public void WritesTheExpectedBytes(string expected, Action<StoreArchive> write)
    {
        // With room for a single byte, almost every layout also makes the archive grow while it
        // writes.
        var ar = new StoreArchive(1);

        write(ar);

        Assert.Equal(expected, Convert.ToHexString(ar.GetData(), 0, ar.GetOffset()));
    }

    [Fact]
    public void ReadsBackWhatWasWritten()
    {
        var store = new StoreArchive(4);
        store.WriteUInt16(0xFFFF);
        store.WriteInt16(-1);
        store.WriteUInt64(ulong.MaxValue);
        store.WriteDouble(-0.1);
        store.WriteString("päper 紙");
        store.WriteWideStr("墨 ink");
        store.WriteWideStrNoLen("x");
        // This form stores no length, so the reader has to be given the same 66.
        store.WriteUnicodeLen("name", 66);
        store.WriteObject(s_id);
        store.WriteUserData([]);
        var load = new LoadArchive(store.GetData(), store.GetOffset());

        // The same two bytes FFFF come back as 65535 or -1, depending on the sign of the type
        // read.
        Assert.True(load.ReadUInt16(out uint word) && load.ReadInt16(out int signed) && (word, signed) == (65535, -1));
        Assert.True(load.ReadUInt64(out ulong big) && big == ulong.MaxValue);
        Assert.True(load.ReadDouble(out double number) && number == -0.1);
        Assert.True(load.ReadString(out string text) && text == "päper 紙");
        Assert.True(load.ReadWideStr(out text) && text == "墨 ink");
        Assert.True(load.ReadWideStrNoLen(out text) && text == "x");
        Assert.True(load.ReadUnicodeLen(out text, 66) && text == "name");
        // The first number is the upper half of the id: 1 * 4294967296 + 2.
        Assert.True(load.ReadObject(out ObjectID id) && id == s_id && id.ToString() == "4294967298");
        Assert.True(load.ReadUserData(out byte[] data) && data.Length == 0);
        Assert.Equal(load.GetLength(), load.GetOffset());
    }

    /// <summary>
    /// The number is the offset after the failure. A failed read doesn't go back: a length or the
    /// first half of an id stays consumed, which gives 4, while a value that fails at its first
    /// step leaves 0. A string length of 0 is refused, as even an empty string has its terminator.
    /// </summary>
    public static TheoryData<string, int, Func<LoadArchive, bool>> Malformed => new()
    {
        { "010203", 0, ar => ar.ReadInt32(out _) },
        { "00000000", 4, ar => ar.ReadString(out _) },
        { "09000000616200", 4, ar => ar.ReadString(out _) },
        { "FFFFFFFF6100", 4, ar => ar.ReadWideStr(out _) },
        { "FFFFFFFF6100", 4, ar => ar.ReadUserData(out _) },
        { "6162", 0, ar => ar.ReadStringNoLen(out _) },
        { "610062", 0, ar => ar.ReadWideStrNoLen(out _) },
        { "0100000002", 4, ar => ar.ReadObject(out _) },
    };

    [Theory]
    [MemberData(nameof(Malformed))]
    public void RefusesMalformedBytes(string bytes, int consumed, Func<LoadArchive, bool> read)
    {
        byte[] data = Convert.FromHexString(bytes);
        var ar = new LoadArchive(data, data.Length);

        Assert.False(read(ar));
        Assert.Equal(consumed, ar.GetOffset());
    }

    [Fact]
    public void AFailedReadDoesNotChangeTheVariable()
    {
        var ar = new LoadArchive([1, 2, 3], 3);
        int number = 7;

        // C# makes a method assign its out parameters, so the old 7 survives only as long as
        // ReadInt32 avoids that assignment on failure. Setting it to 0 there would break callers
        // that rely on their default.
        Assert.False(ar.ReadInt32(out number));
        Assert.Equal(7, number);
    }

    [Fact]
    public void AtLeastDoublesItsSize()
    {
        var ar = new StoreArchive(64);
        ar.WriteUserDataNoLen(new byte[100]);
        // GetLength is the capacity here, not the 100 bytes written. Doubling 64 suffices for 100,
        // but doubling 128 gives only 256, so the second write grows to the needed 400.
        Assert.Equal(128, ar.GetLength());
        ar.WriteUserDataNoLen(new byte[300]);
        Assert.Equal(400, ar.GetLength());
    }
}
