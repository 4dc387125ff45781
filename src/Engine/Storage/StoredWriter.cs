using System.IO;
using System.Linq;
using System.Text;

namespace Orrin.Engine.Storage;

/// <summary>Collects the body of a stored file together with the texts and classes that it uses.</summary>
internal sealed class StoredWriter(IStoredReferences? references)
{
    private readonly MemoryStream _body = new();
    private readonly Dictionary<string, int> _texts = new(StringComparer.Ordinal);
    private readonly Dictionary<Type, UsedClass> _classes = [];
    private int _depth;

    public void WriteBytes(ReadOnlySpan<byte> bytes) => _body.Write(bytes);

    public void WriteWhole(long value) => WriteCount((ulong)(value << 1) ^ (ulong)(value >> 63));

    public void WriteCount(ulong value) => WriteCount(_body, value);

    public void WriteText(string? text) => WriteCount((ulong)TextIndex(text ?? ""));

    /// <summary>Answers whether there is anything to write behind it: null has no size.</summary>
    public bool WriteSize(int? size)
    {
        WriteCount(size == null ? 0 : (ulong)size + 1);
        return size > 0;
    }

    public void WriteBlock(ReadOnlySpan<byte> bytes)
    {
        if (WriteSize(bytes.Length))
            WriteBytes(bytes);
    }

    public void WriteReference(EngineObject? target)
    {
        string name = target == null ? "" : references?.GetName(target) ?? throw new NotSupportedException($"nothing names {target}");
        WriteText(name);
    }

    /// <summary>Writes an object under the name of its own class, or its absence.</summary>
    public void WriteRecord(object? record)
    {
        if (record == null)
        {
            WriteCount(0);
            return;
        }

        if (++_depth > StoredObjects.MaxDepth)
            throw new NotSupportedException($"{record.GetType()} contains itself");
        var stored = StoredClass.Of(record.GetType());
        if (!_classes.TryGetValue(record.GetType(), out var used))
            _classes.Add(record.GetType(), used = new UsedClass(_classes.Count));
        WriteCount((ulong)used.Index + 1);
        WriteMembers(record, stored, used);
        _depth--;
    }

    public byte[] ToFile()
    {
        var classes = new MemoryStream();
        WriteCount(classes, (ulong)_classes.Count);
        foreach (var (type, used) in _classes)
        {
            WriteCount(classes, (ulong)TextIndex(StoredTypes.NameOf(type)));
            WriteCount(classes, (ulong)used.Slots.Count);
            foreach (var slot in used.Slots.Keys)
            {
                WriteCount(classes, (ulong)TextIndex(slot.Member.Name));
                WriteCount(classes, (ulong)TextIndex(slot.Form.Shape));
            }
        }

        var file = new MemoryStream();
        file.Write(StoredObjects.Mark);
        file.WriteByte(StoredObjects.Version);
        WriteCount(file, (ulong)_texts.Count);
        foreach (byte[] text in _texts.Keys.Select(Encoding.UTF8.GetBytes))
        {
            WriteCount(file, (ulong)text.Length);
            file.Write(text);
        }

        classes.WriteTo(file);
        _body.WriteTo(file);
        return file.ToArray();
    }

    private void WriteMembers(object record, StoredClass stored, UsedClass used)
    {
        foreach (var slot in stored.Slots)
        {
            object? value = slot.Member.Get(record);
            if (slot.IsDefault(value))
                continue;
            if (!used.Slots.TryGetValue(slot, out int number))
                used.Slots.Add(slot, number = used.Slots.Count);
            WriteCount((ulong)number + 1);
            WriteMember(slot, record, value);
        }

        WriteCount(0);
    }

    private void WriteMember(StoredSlot slot, object record, object? value)
    {
        try
        {
            slot.Form.Write(this, value);
        }
        catch (NotSupportedException error) when (error.InnerException == null)
        {
            throw new NotSupportedException($"{record.GetType().Name}.{slot.Member.Name}: {error.Message}", error);
        }
    }

    private int TextIndex(string text)
    {
        if (!_texts.TryGetValue(text, out int index))
            _texts.Add(text, index = _texts.Count);
        return index;
    }

    private static void WriteCount(Stream target, ulong value)
    {
        for (; value >= 0x80; value >>= 7)
            target.WriteByte((byte)(value | 0x80));
        target.WriteByte((byte)value);
    }

    private sealed record UsedClass(int Index)
    {
        public Dictionary<StoredSlot, int> Slots { get; } = new(ReferenceEqualityComparer.Instance);
    }
}
