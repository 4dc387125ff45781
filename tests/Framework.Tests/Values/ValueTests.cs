/*
 * Covers the typed values of the framework and the helpers around them. ValueList is strict and
 * throws when a value is read as another type, whereas VarList converts between types as well as
 * it can. Both are pooled: Get and GetVarList take a list, Release and Collect give it back, after
 * which its contents must no longer be used. The rest checks ids, bits, hashes and number parsing.
 */
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Values;

public class ValueTests
{
    [Fact]
    public void RefusesOtherTypes()
    {
        ValueList list = ValueList.Get();
        list.AddString("12");
        list.AddInt64(7);
        list.AddWideStr("wide");

        // The message names the stored type, not the requested one. Text isn't parsed, so "12" is
        // no number here.
        Assert.Equal("type not match, couldn't get value, type is:VT_STRING", Message(() => list.GetInt32(0)));
        Assert.Equal("type not match, couldn't set value, type is:VT_INT64", Message(() => list.SetInt(1, 5)));
        Assert.Equal("type not match, couldn't get value, type is:VT_STRING", Message(() => list.GetWideStr(0)));
        // Wide text can be read as plain text, but not the other way round, as the line above
        // shows.
        Assert.Equal("wide", list.GetString(2));
        list.Release();
    }

    [Fact]
    public void ReturnsTheDefaultBeyondTheEnd()
    {
        ValueList list = ValueList.Get();
        list.AddBool(true);

        Assert.Equal(7, list.GetInt32(1, 7));
        Assert.Equal(VarType.VT_NONE, list.GetType(-1));
        // A wrong index makes a setter return false and a getter return the caller's default. Only
        // a wrong type throws.
        Assert.False(list.SetInt(1, 5));
        Assert.False(list.Add(VarType.VT_POINTER));
        Assert.Equal(1, list.GetCount());
        // For a null list GetBool answers false even if true is passed, while GetInt32 hands back
        // the given 7.
        Assert.False(ValueListHelper.GetBool(null, 0, true));
        Assert.Equal(7, ValueListHelper.GetInt32(null, 0, 7));
        list.Release();
    }

    /// <summary>
    /// A count that reaches too far is cut off: ten from index 3 yields the seven that exist. A
    /// start just beyond the last element copies nothing and returns false.
    /// </summary>
    [Theory]
    [InlineData(3, 10, "3456789")]
    [InlineData(0, 3, "012")]
    [InlineData(2, 3, "234")]
    [InlineData(10, 1, null)]
    public void CopiesARange(int start, int count, string? expected)
    {
        ValueList source = ValueList.Get();
        for (int i = 0; i < 10; i++)
            source.AddInt32(i);
        ValueList copy = ValueList.Get();

        Assert.Equal(expected != null, copy.Copy(source, start, count));
        // Released before the copy is read, so the copy passes only if it has values of its own.
        source.Release();

        string text = "";
        for (int i = 0; i < copy.GetCount(); i++)
            text += copy.GetInt32(i);
        Assert.Equal(expected ?? "", text);
    }

    [Fact]
    public void CopiesTheBytesItIsGiven()
    {
        byte[] bytes = [1, 2, 3];
        ValueList list = ValueList.Get();
        // Takes two bytes from index 1 on, that is 2 and 3.
        list.AddUserData(bytes, 1, 2);
        Value clone = list.GetValue(0)!.Clone();

        bytes[1] = 9;
        // The list copied its input, so the change to bytes doesn't reach it. GetUserData returns
        // the list's own array, though, so this write does change the list, but not the clone made
        // before.
        list.GetUserData(0)![1] = 9;

        Assert.Equal([2, 9], list.GetUserData(0));
        Assert.Equal([2, 3], clone.GetUserData());
    }

    [Fact]
    public void ReleasedValuesAreReusedEmpty()
    {
        ValueHelper.InitilizePools();
        var value = Value.Create<StringValue>();
        value.SetString("secret");
        value.Release();

        // Getting the same object back proves that the pool reuses it. Its text must be gone by
        // then, or one user would see the data of another.
        Assert.Same(value, Value.Create<StringValue>());
        Assert.Equal("", value.GetString());
    }

    [Fact]
    public void APoolKeepsALimitedNumber()
    {
        var pool = new TPool<object>(new TPoolFactory<object>(), max: 4, init: 2);
        var taken = new object[6];
        for (int i = 0; i < taken.Length; i++)
            taken[i] = pool.Create();
        // Six objects come back to a pool for four, so the first four are kept and the last two
        // are turned away. The partial purge then leaves only the first two.
        foreach (object obj in taken)
            pool.Destory(obj);

        Assert.True(pool.InPool(taken[3]));
        Assert.False(pool.InPool(taken[4]));
        pool.Purge(all: false);
        Assert.True(pool.InPool(taken[1]));
        Assert.False(pool.InPool(taken[2]));
    }

    [Fact]
    public void ComparesIdsWithoutTheirText()
    {
        ObjectID wire = default;
        // Both halves at their maximum make 2^64 - 1, the largest id. One more, as in the last
        // assertion, overflows.
        wire.Set(uint.MaxValue, uint.MaxValue);

        ObjectID read = ObjectID.FromString("18446744073709551615");

        Assert.Equal(wire, read);
        // FromString leaves the text of the id empty. Equality must therefore look at the numbers
        // alone, or the two ids would differ.
        Assert.Equal(("18446744073709551615", ""), (wire.ToString(), read.ToString()));
        Assert.Equal(ObjectID.zero, ObjectID.FromString(""));
        Assert.Throws<FormatException>(() => ObjectID.FromString("abc"));
        Assert.Throws<OverflowException>(() => ObjectID.FromString("18446744073709551616"));
    }

    [Fact]
    public void RemoveBitReturnsTheRemovedBits()
    {
        ushort bits = 0xABCD;
        // Bits are counted from the lowest and both ends are included, so 4 to 7 hold the digit C.
        // It is returned shifted down, and its place is set to zero.
        Assert.Equal(0xC, BitUtils.RemoveBit(ref bits, 4, 7));
        Assert.Equal(0xAB0D, bits);
    }

    [Fact]
    public void HashesTexts()
    {
        // 3014 is (97 * 5 + 98) * 5 + 99, from the character codes of "abc".
        Assert.Equal(3014u, Framework.Values.Tools.GetHashValueCase("abc"));
        Assert.Equal("900150983CD24FB0D6963F7D28E17F72", StringUtil.GetMD5String("abc"));
    }

    [Fact]
    public void FloatEqualDistinguishesCloseNumbers()
    {
        Assert.True(Framework.Values.Tools.FloatEqual(1000, 1000));
        // The numbers differ by about a millionth, so the tolerance has to be smaller than that.
        Assert.False(Framework.Values.Tools.FloatEqual(0.5f, 0.500001f));
    }

    [Fact]
    public void InvalidNumbersAreZero() =>
        Assert.Equal((42, 0, 0f), (StringUtil.StringToInt(" 42 "), StringUtil.StringToInt("12x"), StringUtil.StringToFloat("1e99")));

    /// <summary>
    /// Halves round to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. A number too large for
    /// an int gives 0. A text is true only if it says so, so " 12 " is false, whereas a number
    /// other than 0 is true.
    /// </summary>
    [Theory]
    [InlineData(" 12 ", 12, " 12 ", false)]
    [InlineData("abc", 0, "abc", false)]
    [InlineData(" TRUE ", 0, " TRUE ", true)]
    [InlineData(2.5f, 2, "2.5", true)]
    [InlineData(3.5f, 4, "3.5", true)]
    [InlineData(1e300, 0, "1E+300", true)]
    [InlineData(true, 1, "True", true)]
    [InlineData(null, 0, "", false)]
    public void VariantsConvert(object? payload, int number, string text, bool flag)
    {
        VarList list = VarList.GetVarList();
        switch (payload)
        {
            case string word: list.AddString(word); break;
            case float real: list.AddFloat(real); break;
            case double real: list.AddDouble(real); break;
            case bool sign: list.AddBool(sign); break;
            // Null stands for a pointer, which VarList accepts and ValueList refuses.
            default: Assert.True(list.Add(VarType.VT_POINTER)); break;
        }

        Assert.Equal((number, text, flag), (list.GetInt32(0), list.GetString(0), list.GetBool(0)));
        Assert.Equal((ObjectID.zero, null), (list.GetObject(0), list.GetUserData(0)));
        VarList copy = list.Clone();
        // Setting replaces the type as well, where ValueList would throw. The clone, made before,
        // keeps the old text.
        Assert.True(list.SetInt(0, 3));
        Assert.Equal((VarType.VT_INT32, text, 7), (list.GetType(0), copy.GetString(0), VarListHelper.GetInt32(null, 0, 7)));
        list.Collect();
        Assert.Same(list, VarList.GetVarList());
        Assert.Equal(0, list.GetCount());
    }

    /// <summary>
    /// Assert.Throws wants exactly this exception type; a derived one fails the test.
    /// </summary>
    private static string Message(Action action) => Assert.Throws<InvalidOperationException>(action).Message;
}
