/*
 * Checks the binary form that StoredObjects gives to objects: what a round trip keeps, what a
 * reader skips or converts, and what is refused on writing or reading. The nested classes are
 * samples with awkward members, such as names that differ only in case or hide an inherited one.
 * Copy writes and reads in one go, while Replace patches a name inside a written file, which
 * imitates a file from a program whose classes have other members.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using Orrin.Engine.Storage;
using Orrin.Framework;

namespace Orrin.Engine.Tests.Storage;

public class StoredObjectsTests
{
    /// <summary>
    /// High lies above 127 and Low is zero, so Low is also what a member has when its stored name
    /// is unknown.
    /// </summary>
    public enum Tone : byte { Low, High = 200 }

    /// <summary>
    /// The defaults -1, true and 1 differ from the zero values of their types, so a test can tell a
    /// default that was kept from a member that was cleared. Text starts as null but reads back as
    /// an empty text.
    /// </summary>
    public class Row
    {
        public int id { get; set; } = -1;
        public int ID { get; set; }
        public string Text { get; set; } = null!;
        public bool CanBuy { get; set; } = true;
        public float Rate = 1;
    }

    public class WideRow : Row
    {
        /// <summary>
        /// Hides the int of the same name, so an object of this class has two members called "id"
        /// with different types and values.
        /// </summary>
        public new long id { get; set; }
        public double? Limit { get; set; }
        public Tone Tone { get; set; }
        public char Letter { get; set; }
        public ulong Most { get; set; }
        public Vector3 Place;
        public Row[]? Parts { get; set; }
        public List<List<string>> Lines { get; set; } = [];
        public Dictionary<int, Row?>? ByNumber { get; set; }
        public int[]? Numbers { get; set; }
        public Vector2[]? Path { get; set; }

        private int _level;
        /// <summary>
        /// Limits what is assigned, so 99 is already 10 before the object is written.
        /// </summary>
        public int Level { get => _level; set => _level = Math.Min(value, 10); }

        [NotStored]
        public int Seen { get; set; }
        /// <summary>
        /// Comes back as null without needing the attribute; a delegate doesn't make writing fail,
        /// unlike the object in Node.Anything.
        /// </summary>
        public Action? Changed;
    }

    private class Table
    {
        public Table() { }
        public WideRow[]? data { get; set; }
    }

    /// <summary>
    /// Next allows a cycle, and Anything can hold a value whose declared type says nothing about
    /// how to store it.
    /// </summary>
    public class Node
    {
        public Node? Next { get; set; }
        public object? Anything { get; set; }
    }

    [Fact]
    public void StoresAllKindsOfMembers()
    {
        var row = new WideRow
        {
            id = long.MinValue,
            ID = 7,
            Text = "名\0\"",
            CanBuy = false,
            Rate = float.NaN,
            Limit = 0,
            Tone = Tone.High,
            Letter = '道',
            Most = ulong.MaxValue,
            Place = new Vector3(1, -2, 3e30f),
            Parts = [new Row(), new WideRow { ID = 3 }],
            Lines = [["a", ""], [], ["a"]],
            ByNumber = new() { [-1] = null, [5] = new Row { id = 0 } },
            Numbers = [int.MinValue, 0],
            Path = [],
            Level = 99,
            Seen = 4,
            Changed = () => { },
        };
        ((Row)row).id = 12;

        // The hidden int was set to 12 last, yet the long must come back as long.MinValue, so the
        // two may not be mixed up.
        var read = Copy(row);

        Assert.Equal((long.MinValue, 7, "名\0\"", false), (read.id, read.ID, read.Text, read.CanBuy));
        Assert.Equal((0d, Tone.High, '道', ulong.MaxValue, 10), (read.Limit, read.Tone, read.Letter, read.Most, read.Level));
        Assert.True(float.IsNaN(read.Rate));
        Assert.Equal(row.Place, read.Place);
        // The array is declared as Row[], but each element returns as the class that it had when
        // written.
        Assert.Equal([typeof(Row), typeof(WideRow)], read.Parts!.Select(part => part.GetType()));
        Assert.Equal((-1, true, 1f), (read.Parts![0].id, read.Parts[0].CanBuy, read.Parts[0].Rate));
        Assert.Equal(row.Lines, read.Lines);
        Assert.Equal([-1, 5], read.ByNumber!.Keys);
        Assert.Null(read.ByNumber[-1]);
        Assert.Equal(0, read.ByNumber[5]!.id);
        Assert.Equal(row.Numbers, read.Numbers);
        Assert.Empty(read.Path!);
        Assert.Equal((0, null), (read.Seen, read.Changed));
    }

    [Fact]
    public void OmittedTextsAreEmptyAndOmittedListsNull()
    {
        // Lines is empty rather than null because its initializer creates a list; Parts and
        // ByNumber have none.
        var read = Copy(new WideRow());
        Assert.Equal("", read.Text);
        Assert.Null(read.Parts);
        Assert.Null(read.ByNumber);
        Assert.Null(read.Limit);
        Assert.Empty(read.Lines);
    }

    /// <summary>A file describes its members, so the program can skip those that it doesn't know.</summary>
    [Fact]
    public void SkipsUnknownMembers()
    {
        byte[] file = StoredObjects.Write(new WideRow
        {
            Text = "kept",
            Limit = 2,
            Place = Vector3.One,
            Parts = [new WideRow { Numbers = [1] }],
            Lines = [["a"]],
            ByNumber = new() { [1] = new Row { ID = 2 } },
            ID = 9,
        });
        // Upper case keeps each name's length, so the rest of the file stays intact, and names are
        // compared by case, so the new ones are unknown. The reader must then step over a number,
        // a vector, nested objects, lists and a dictionary to the exact byte where the next member
        // begins.
        foreach (string gone in new[] { "Limit", "Place", "Parts", "Lines", "ByNumber", "Numbers" })
            Replace(file, gone, gone.ToUpperInvariant());

        var read = StoredObjects.Read<WideRow>(file, "rows");

        Assert.Equal(("kept", 9, 0), (read.Text, read.ID, read.Lines.Count));
        Assert.Null(read.Parts);
    }

    [Fact]
    public void ConvertsNumbersAndStoresEnumerationsByName()
    {
        byte[] file = StoredObjects.Write(new WideRow { Rate = 3, Tone = Tone.High });
        // Both names have four letters. The float 3 now belongs to a ulong member and must be
        // converted to 3.
        Replace(file, "Rate", "Most");
        Assert.Equal((3ul, Tone.High), (StoredObjects.Read<WideRow>(file, "rows").Most, StoredObjects.Read<WideRow>(file, "rows").Tone));
        // A name that the enumeration lacks is no error; the member reads as Low.
        Replace(file, "High", "Gone");
        Assert.Equal(Tone.Low, StoredObjects.Read<WideRow>(file, "rows").Tone);
    }

    [Fact]
    public void RefusesObjectsThatCannotBeStored()
    {
        var circle = new Node();
        // Following Next would never end, so the writer has to notice the object that it is
        // already inside.
        circle.Next = circle;
        Assert.Contains("contains itself", Assert.Throws<NotSupportedException>(() => _ = StoredObjects.Write(circle)).Message);
        var odd = Assert.Throws<NotSupportedException>(() => _ = StoredObjects.Write(new Node { Next = new Node { Anything = 1 } }));
        // The message names the class and member that hold the value, not the path from the
        // outermost object.
        Assert.Equal("Node.Anything: a System.Object has no stored form", odd.Message);
    }

    /// <summary>Some damaged files can still be read. Reading them never takes much memory.</summary>
    [Fact]
    public void DamagedFilesThrowOneKindOfException()
    {
        byte[] intact = StoredObjects.Write(new WideRow { Text = "text", Parts = [new Row { id = 3 }], ByNumber = new() { [1] = null },
            Numbers = [1, 2, 3], Limit = 4, Tone = Tone.High });
        // Tries each length short of the whole, from 0 up, so a cut at any byte must be noticed.
        for (int length = 0; length < intact.Length; length++)
            Assert.Throws<InvalidDataException>(() => StoredObjects.Read<WideRow>(intact.AsMemory(0, length), "cut"));

        // Counts the bytes allocated by this thread in total, not those still in use. A damaged
        // length that was believed before being checked against the file would show up here.
        long before = GC.GetAllocatedBytesForCurrentThread();
        int broken = 0;
        for (int position = 0; position < intact.Length; position++)
        {
            // The lowest and highest bytes and the two on either side of the top bit are put at
            // each position in turn.
            foreach (byte wrong in new byte[] { 0, 1, 0x7F, 0x80, 0xFF })
            {
                byte[] damaged = (byte[])intact.Clone();
                damaged[position] = wrong;
                // Another type of exception isn't caught and fails the test. No exception is fine
                // too, since a changed digit or letter can still be valid.
                try
                {
                    StoredObjects.Read<WideRow>(damaged, "flipped");
                }
                catch (InvalidDataException error)
                {
                    Assert.StartsWith("\"flipped\" can't be read: ", error.Message);
                    broken++;
                }
            }
        }

        // Ensures that the loop really met damage; if nearly all the files were readable, the
        // checks above would prove little.
        Assert.InRange(broken, 100, int.MaxValue);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000_000);
    }

    [Fact]
    public void RefusesOtherClassesThanRequested()
    {
        byte[] file = StoredObjects.Write(new Row());
        Assert.Contains("Row in place of a WideRow",
            Assert.Throws<InvalidDataException>(() => StoredObjects.Read<WideRow>(file, "row")).Message);
        // The file names its own class, so asking for object yields a Row, whereas a Row can't
        // stand in for the derived WideRow.
        Assert.IsType<Row>(StoredObjects.Read<object>(file, "row"));
    }

    private static T Copy<T>(T value) where T : class => StoredObjects.Read<T>(StoredObjects.Write(value), "copy");

    /// <summary>
    /// Overwrites the first occurrence in place. Both names need the same number of UTF-8 bytes, or
    /// the bytes that follow would be damaged or part of the old name left. A name that doesn't
    /// occur gives the index -1, at which CopyTo throws.
    /// </summary>
    private static void Replace(byte[] file, string name, string other)
    {
        int at = file.AsSpan().IndexOf(System.Text.Encoding.UTF8.GetBytes(name));
        System.Text.Encoding.UTF8.GetBytes(other).CopyTo(file, at);
    }
}
