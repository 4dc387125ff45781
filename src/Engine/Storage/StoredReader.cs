using System.Buffers.Binary;
using System.Globalization;
using System.Text;

namespace Orrin.Engine.Storage;

/// <summary>Reads a stored file. Every count is checked against the bytes that are left, so damaged data can't ask for memory.</summary>
internal sealed class StoredReader
{
    /// <summary>Lists and maps between the objects count too.</summary>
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
        if (!Take(StoredObjects.Mark.Length).SequenceEqual(StoredObjects.Mark))
            StoredObjects.Fail("it is no stored object");
        if (ReadByte() is var version && version != StoredObjects.Version)
            StoredObjects.Fail($"it has the format {version}, this program reads {StoredObjects.Version}");

        _texts = new string[ReadCount()];
        for (int i = 0; i < _texts.Length; i++)
            _texts[i] = Encoding.UTF8.GetString(Take(ReadCount()));

        _classes = new FileClass[ReadCount()];
        for (int i = 0; i < _classes.Length; i++)
        {
            _classes[i] = new FileClass(ReadText(), new FileMember[ReadCount()]);
            foreach (ref var member in _classes[i].Members.AsSpan())
                member = new FileMember(ReadText(), ReadText());
        }

        AssetPaths = new string[ReadCount()];
        foreach (ref string path in AssetPaths.AsSpan())
            path = ReadText();
    }

    public string[] AssetPaths { get; }

    public string[] ClassNames => Array.ConvertAll(_classes, static one => one.Name);

    public byte ReadByte() => Take(1)[0];

    public ReadOnlySpan<byte> Take(int count)
    {
        if ((uint)count > (uint)(_data.Length - _position))
            StoredObjects.Fail($"it ends too early, at byte {_data.Length}");
        var taken = _data.Span.Slice(_position, count);
        _position += count;
        return taken;
    }

    public long ReadWhole()
    {
        ulong value = ReadNumber();
        return (long)(value >> 1) ^ -(long)(value & 1);
    }

    /// <summary>The number of things that follow, each of which takes a byte or more.</summary>
    private int ReadCount()
    {
        ulong count = ReadNumber();
        if (count > (ulong)(_data.Length - _position))
            StoredObjects.Fail($"it names {count} things at byte {_position}, more than the rest can hold");
        return (int)count;
    }

    public string ReadText() => Pick(_texts, ReadNumber());

    public object? ReadReference(Type type)
    {
        string name = ReadText();
        object? found = name.Length == 0 ? null : _references?.Find(name, type);
        return type.IsInstanceOfType(found) ? found : null;
    }

    public float ReadSingle() => BinaryPrimitives.ReadSingleLittleEndian(Take(sizeof(float)));

    public double ReadDouble() => BinaryPrimitives.ReadDoubleLittleEndian(Take(sizeof(double)));

    /// <summary>False for what was null.</summary>
    public bool TryReadSize(out int size)
    {
        size = ReadCount() - 1;
        return size >= 0;
    }

    public bool TryReadBlock(out ReadOnlySpan<byte> bytes)
    {
        bytes = TryReadSize(out int size) ? Take(size) : default;
        return size >= 0;
    }

    /// <summary>An object of the expected class or one derived from it; null where none was stored.</summary>
    public object? ReadRecord(Type expected)
    {
        ulong number = ReadNumber();
        if (number == 0)
            return null;
        var fileClass = Pick(_classes, number - 1);
        var type = fileClass.Bind(expected);
        object record = type.Create();
        ReadMembers(record, fileClass);
        return record;
    }

    /// <summary>Gives an object that exists already its stored values. Without one they are skipped.</summary>
    public void ReadInto(object? target)
    {
        if (target == null)
        {
            Skip([StoredShape.Record]);
            return;
        }

        var fileClass = Pick(_classes, ReadNumber() - 1);
        fileClass.Bind(target.GetType());
        ReadMembers(target, fileClass);
    }

    private void ReadMembers(object record, FileClass fileClass)
    {
        Enter();
        while (ReadNumber() is var number and not 0)
        {
            ref readonly var member = ref Pick(fileClass.Members, number - 1);
            if (member.Known is { } known)
                known.Member.Set(record, member.IsConverted ? ReadConverted(member.Shape, known.Member.Type) : known.Form.Read(this));
            else
                Skip(member.Shape);
        }

        _depth--;
    }

    private object ReadConverted(string shape, Type type)
    {
        object number = shape[0] switch
        {
            StoredShape.Whole => ReadWhole(),
            StoredShape.Single => ReadSingle(),
            _ => ReadDouble(),
        };
        return type.IsEnum ? Enum.ToObject(type, Convert.ToInt64(number)) : Convert.ChangeType(number, type, CultureInfo.InvariantCulture);
    }

    private void Enter()
    {
        if (++_depth > MaxDepth)
            StoredObjects.Fail("its objects are nested too deep");
    }

    /// <summary>Passes over a value that the program has no member for.</summary>
    private void Skip(ReadOnlySpan<char> shape)
    {
        Enter();
        switch (shape.Length == 0 ? '\0' : shape[0])
        {
            case StoredShape.Whole or StoredShape.Text or StoredShape.Reference:
                ReadNumber();
                break;
            case StoredShape.Single:
                Take(sizeof(float));
                break;
            case StoredShape.Double:
                Take(sizeof(double));
                break;
            case StoredShape.Block:
                TryReadBlock(out _);
                break;
            case StoredShape.List:
                for (int left = ReadCount(); left > 1; left--)
                    Skip(shape[1..]);
                break;
            case StoredShape.Map:
                int split = 1 + StoredShape.LengthOf(shape[1..]);
                for (int left = ReadCount(); left > 1; left--)
                {
                    Skip(shape[1..split]);
                    Skip(shape[split..]);
                }

                break;
            case StoredShape.Record:
                if (ReadNumber() is var number and not 0)
                {
                    var members = Pick(_classes, number - 1).Members;
                    while (ReadNumber() is var next and not 0)
                        Skip(Pick(members, next - 1).Shape);
                }

                break;
            default:
                StoredObjects.Fail($"it holds a value of the unknown shape \"{shape}\"");
                break;
        }

        _depth--;
    }

    private ulong ReadNumber()
    {
        ulong value = 0;
        for (int shift = 0; shift < 64; shift += 7)
        {
            byte next = ReadByte();
            value |= (ulong)(next & 0x7F) << shift;
            if (next < 0x80)
                return value;
        }

        StoredObjects.Fail($"it holds a broken number at byte {_position}");
        return 0;
    }

    private ref T Pick<T>(T[] items, ulong index)
    {
        if (index >= (ulong)items.Length)
            StoredObjects.Fail($"it points at {typeof(T).Name} {index} of {items.Length} at byte {_position}");
        return ref items[index];
    }
}
