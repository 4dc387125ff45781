/*
 * Checks GameTable with one small table that the constructor fills: 7 in column 0 of rows 0 and 2,
 * "ABC" in row 1 and 1000 in row 2. The tests search it, misuse it and compare the logged warnings
 * and errors. LogCapture has to exist before the calls whose messages it should collect.
 */
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Objects;

public class GameTableTests
{
    private readonly GameTable _table = new(3);

    public GameTableTests()
    {
        _table.SetName("Friends");
        _table.SetColType(0, VarType.VT_INT32);
        _table.SetColType(1, VarType.VT_STRING);
        _table.SetColType(2, VarType.VT_F32);
        // Rows get their cells from the column types, so the types are set first.
        for (int row = 0; row < 3; row++)
            _table.InsertRow(row);
        _table.SetInt(0, 0, 7);
        _table.SetInt(2, 0, 7);
        _table.SetString(1, 1, "ABC");
        _table.SetFloat(2, 2, 1000);
    }

    [Fact]
    public void FindsRowsByTheirCells()
    {
        // The search starts at row 1 and so passes over the 7 in row 0.
        Assert.Equal(2, _table.FindRow(0, Int(7), 1));
        Assert.Equal(-1, _table.FindRow(0, Int(7), 3));
        Assert.Equal(-1, _table.FindRow(1, Text("abc")));
        Assert.Equal(1, _table.FindRow(1, Text("abc"), 0, ignoreCase: true));
        Assert.Equal(2, _table.FindRow(2, Float(1000)));
        // A value of another type than the column throws, while a missing column only gives -1.
        Assert.Throws<InvalidOperationException>(() => _table.FindRow(0, Text("7")));
    }

    [Fact]
    public void RefusesWrongTypesAndIndices()
    {
        using var log = new LogCapture();

        Assert.False(_table.SetInt(0, 3, 1));
        Assert.False(_table.GetInt(3, 0, out _));
        Assert.Equal(-1, _table.FindRow(3, Int(7)));
        // Wrong indices are warnings, one per call; wrong types, below, are errors.
        Assert.Collection(log.Warnings, _ => { }, _ => { }, _ => { });

        Assert.False(_table.SetValue(0, 0, Text("7")));
        Assert.False(_table.GetInt(0, 1, out _));
        Assert.False(_table.GetValue(0, 0, Text("")));
        Assert.Collection(log.Errors, _ => { }, _ => { }, _ => { });

        Assert.False(_table.DeleteRow(3));
        Assert.Equal(-1, _table.InsertRow(-1));
        // The refused writes left the old value in place.
        Assert.True(_table.GetInt(0, 0, out int untouched) && untouched == 7);
    }

    [Fact]
    public void AColumnWithoutATypeHasNoCells()
    {
        using var log = new LogCapture();
        var table = new GameTable(2);
        table.SetColType(1, VarType.VT_INT32);
        table.InsertRow(0);

        Assert.True(table.GetInt(0, 1, out int number) && number == 0);
        Assert.False(table.SetInt(0, 1, 5));
        Assert.False(table.SetValue(0, 1, Int(5)));
        // Column 0 has no type and gets no cell, so the row holds one cell and index 1 lies past
        // its end. Reading still succeeds with 0, but writing fails.
        Assert.Contains("row has cols:1", Assert.Single(log.Errors));
    }

    private static IntValue Int(int payload)
    {
        var value = Value.Create<IntValue>();
        value.SetInt32(payload);
        return value;
    }

    private static FloatValue Float(float payload)
    {
        var value = Value.Create<FloatValue>();
        value.SetFloat(payload);
        return value;
    }

    private static StringValue Text(string payload)
    {
        var value = Value.Create<StringValue>();
        value.SetString(payload);
        return value;
    }
}
