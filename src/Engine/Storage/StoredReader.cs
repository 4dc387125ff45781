/*
 * Walks once through the bytes of a stored file and builds objects from them. The constructor
 * checks the signature and version and loads the tables of texts, classes and asset paths, which
 * leaves the position at the root object for ReadRecord or ReadInto. These bind the file's class
 * to one of the program, then read numbered members, and the serializer of each member calls back
 * into this reader for its value. All methods share one position that only moves forward, so each
 * value must be read or skipped in full before the next. Bad data ends in an exception, after
 * which the reader can't go on.
 */
using System.Buffers.Binary;
using System.Globalization;
using System.Text;

namespace Orrin.Engine.Storage;

/// <summary>
/// Reads a stored file. Every count is checked against the remaining bytes, so damaged data can't cause large allocations.
/// </summary>
internal sealed class StoredReader
{
    /// <summary>Higher than for writing, since lists and maps that are skipped count, too.</summary>
    private const int MaxDepth = StoredObjects.MaxDepth * 4;

    private readonly ReadOnlyMemory<byte> _data;
    private readonly IStoredReferences? _references;
    private readonly string[] _texts;
    private readonly FileClass[] _classes;
    private int _position;
    private int _depth;

    public StoredReader(ReadOnlyMemory<byte> data, IStoredReferences? references)
    {
        _data = data;
        _references = references;
        if (!ReadBytes(StoredObjects.Signature.Length).SequenceEqual(StoredObjects.Signature))
            StoredObjects.Fail("it is no stored object");
        // Only this exact version is accepted; older and newer ones are both refused.
        if (ReadByte() is var version && version != StoredObjects.Version)
            StoredObjects.Fail($"it has the format {version}, this program reads {StoredObjects.Version}");

        // The texts must be loaded first, since names, shapes and paths in the tables behind them
        // are indexes into this one.
        _texts = new string[ReadCount()];
        for (int i = 0; i < _texts.Length; i++)
            _texts[i] = Encoding.UTF8.GetString(ReadBytes(ReadCount()));

        _classes = new FileClass[ReadCount()];
        for (int i = 0; i < _classes.Length; i++)
        {
            // Arguments are evaluated from left to right, so the name is read before the number of
            // members, and further down a member's name before its shape. The slots stay null
            // until FileClass.Bind fills them.
            _classes[i] = new FileClass(ReadText(), new FileMember[ReadCount()]);
            foreach (ref var member in _classes[i].Members.AsSpan())
                member = new FileMember(ReadText(), ReadText());
        }

        AssetPaths = new string[ReadCount()];
        foreach (ref string path in AssetPaths.AsSpan())
            path = ReadText();
    }

    public string[] AssetPaths { get; }

    public string[] ClassNames => Array.ConvertAll(_classes, static fileClass => fileClass.Name);

    public byte ReadByte() => ReadBytes(1)[0];

    public ReadOnlySpan<byte> ReadBytes(int count)
    {
        // As an unsigned number, a negative count becomes huge, so one comparison refuses it along
        // with counts that are too large.
        if ((uint)count > (uint)(_data.Length - _position))
            StoredObjects.Fail($"it ends too early, at byte {_data.Length}");
        var bytes = _data.Span.Slice(_position, count);
        _position += count;
        return bytes;
    }

    public long ReadInteger()
    {
        ulong value = ReadVarint();
        // Signs are folded into the lowest bit, which keeps small negative numbers short: 0, 1, 2,
        // 3 stand for 0, -1, 1, -2.
        return (long)(value >> 1) ^ -(long)(value & 1);
    }

    /// <summary>Reads a count, such as the length of a list. It can't be greater than the number of remaining bytes.</summary>
    private int ReadCount()
    {
        ulong count = ReadVarint();
        // Works for counts of things that take at least one byte each. Sizes are stored one
        // higher, but still pass at the end of a file, because the 0 that closes the object
        // follows them.
        if (count > (ulong)(_data.Length - _position))
            StoredObjects.Fail($"it names {count} things at byte {_position}, more than the rest can hold");
        return (int)count;
    }

    public string ReadText() => ItemAt(_texts, ReadVarint());

    public object? ReadReference(Type type)
    {
        string name = ReadText();
        object? found = name.Length == 0 ? null : _references?.Find(name, type);
        // A placeholder of another type becomes null here, since setting it on the member would
        // throw.
        return type.IsInstanceOfType(found) ? found : null;
    }

    public float ReadSingle() => BinaryPrimitives.ReadSingleLittleEndian(ReadBytes(sizeof(float)));

    public double ReadDouble() => BinaryPrimitives.ReadDoubleLittleEndian(ReadBytes(sizeof(double)));

    /// <summary>Returns false if null was stored.</summary>
    public bool TryReadSize(out int size)
    {
        // A stored 0 gives -1 and means null, 1 is an empty list, and 4 is a list of three.
        size = ReadCount() - 1;
        return size >= 0;
    }

    public bool TryReadBlock(out ReadOnlySpan<byte> bytes)
    {
        bytes = TryReadSize(out int size) ? ReadBytes(size) : default;
        return size >= 0;
    }

    /// <summary>An object of the expected class or one derived from it; null where none was stored.</summary>
    public object? ReadRecord(Type expected)
    {
        ulong number = ReadVarint();
        // Class numbers start at 1, which leaves 0 for null.
        if (number == 0)
            return null;
        var fileClass = ItemAt(_classes, number - 1);
        var type = fileClass.Bind(expected);
        object record = type.Create();
        ReadMembers(record, fileClass);
        return record;
    }

    /// <summary>Reads the stored values into an existing object. If it is null, they are skipped.</summary>
    public void ReadInto(object? target)
    {
        if (target == null)
        {
            // Skipping goes by the shapes in the file alone, so the stored class needn't exist in
            // the program.
            Skip([StoredShape.Record]);
            return;
        }

        // Null isn't allowed here: a stored 0 wraps around to the largest ulong, which ItemAt
        // refuses.
        var fileClass = ItemAt(_classes, ReadVarint() - 1);
        fileClass.Bind(target.GetType());
        ReadMembers(target, fileClass);
    }

    /// <summary>
    /// Expects that Bind has run for this class, as members without a slot are skipped. Members
    /// that the file doesn't mention keep the value they have in the record.
    /// </summary>
    private void ReadMembers(object record, FileClass fileClass)
    {
        EnterLevel();
        // Each value follows the number of its member, counted from 1, and a 0 ends the object.
        while (ReadVarint() is var number and not 0)
        {
            ref readonly var member = ref ItemAt(fileClass.Members, number - 1);
            if (member.Slot is { } slot)
                slot.Member.Set(record, member.IsConverted ? ReadConverted(member.Shape, slot.Member.Type) : slot.Serializer.Read(this));
            else
                Skip(member.Shape);
        }

        _depth--;
    }

    private object ReadConverted(string shape, Type type)
    {
        // The stored shape decides how many bytes are taken, not the member's type. Converting to
        // an integer rounds halves to the even neighbour, so 2.5 becomes 2, and throws if the
        // number is out of range.
        object number = shape[0] switch
        {
            StoredShape.Integer => ReadInteger(),
            StoredShape.Single => ReadSingle(),
            _ => ReadDouble(),
        };
        return type.IsEnum ? Enum.ToObject(type, Convert.ToInt64(number)) : Convert.ChangeType(number, type, CultureInfo.InvariantCulture);
    }

    private void EnterLevel()
    {
        // The caller must lower the depth again when its level is done.
        if (++_depth > MaxDepth)
            StoredObjects.Fail("its objects are nested too deep");
    }

    /// <summary>Skips a value that the program has no place for.</summary>
    private void Skip(ReadOnlySpan<char> shape)
    {
        EnterLevel();
        switch (shape.Length == 0 ? '\0' : shape[0])
        {
            case StoredShape.Integer or StoredShape.Text or StoredShape.Reference:
                ReadVarint();
                break;
            case StoredShape.Single:
                ReadBytes(sizeof(float));
                break;
            case StoredShape.Double:
                ReadBytes(sizeof(double));
                break;
            case StoredShape.Block:
                TryReadBlock(out _);
                break;
            case StoredShape.List:
                // The count is one above the size, so a 4 skips three items, while 0 for null and
                // 1 for empty skip none.
                for (int remaining = ReadCount(); remaining > 1; remaining--)
                    Skip(shape[1..]);
                break;
            case StoredShape.Map:
                // The shape of the key starts behind the map's own sign and that of the value
                // follows it directly. With a key shape of one character, the key is at 1 and the
                // value starts at 2.
                int keyEnd = 1 + StoredShape.LengthOf(shape[1..]);
                for (int remaining = ReadCount(); remaining > 1; remaining--)
                {
                    Skip(shape[1..keyEnd]);
                    Skip(shape[keyEnd..]);
                }

                break;
            case StoredShape.Record:
                if (ReadVarint() is var number and not 0)
                {
                    // The member shapes come from the file's class table, so no class has to be
                    // bound.
                    var members = ItemAt(_classes, number - 1).Members;
                    while (ReadVarint() is var next and not 0)
                        Skip(ItemAt(members, next - 1).Shape);
                }

                break;
            default:
                StoredObjects.Fail($"it holds a value of the unknown shape \"{shape}\"");
                break;
        }

        _depth--;
    }

    private ulong ReadVarint()
    {
        ulong value = 0;
        // Each byte holds seven bits, lowest first, and its top bit says that more follow: 0xAC
        // 0x02 is 44 + 2 * 128 = 300. Ten bytes are the most that a ulong can need.
        for (int shift = 0; shift < 64; shift += 7)
        {
            byte next = ReadByte();
            value |= (ulong)(next & 0x7F) << shift;
            if (next < 0x80)
                return value;
        }

        StoredObjects.Fail($"it holds a broken number at byte {_position}");
        // Never reached, since Fail throws, but the language demands a return value.
        return 0;
    }

    private ref T ItemAt<T>(T[] items, ulong index)
    {
        // Compares as ulong before indexing, so a huge index isn't cut down to a valid one.
        if (index >= (ulong)items.Length)
            StoredObjects.Fail($"it points at {typeof(T).Name} {index} of {items.Length} at byte {_position}");
        return ref items[index];
    }
}
