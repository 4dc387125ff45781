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
    private readonly SortedSet<int> _assets = [];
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

    public void WriteReference(object? target)
    {
        string name = target == null ? "" : references?.GetName(target) ?? throw new NotSupportedException($"nothing names {target}");
        if (!name.StartsWith('#') && name.Length > 0)
            _assets.Add(TextIndex(name));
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
        var used = Use(record.GetType());
        foreach (var slot in stored.Slots)
            if (slot.Member.Get(record) is var value && !stored.IsDefault(slot, value))
                WriteMember(used, slot, value);
        WriteCount(0);
        _depth--;
    }

    public void WriteDraft(ComponentDraft draft)
    {
        var used = Use(draft.Type);
        foreach (var slot in StoredClass.Of(draft.Type).Slots)
            if (draft.Values.TryGetValue(slot.Member.Name, out object? value))
                WriteMember(used, slot, value);
        WriteCount(0);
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

        WriteCount(classes, (ulong)_assets.Count);
        foreach (int path in _assets)
            WriteCount(classes, (ulong)path);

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

    private UsedClass Use(Type type)
    {
        if (!_classes.TryGetValue(type, out var used))
            _classes.Add(type, used = new UsedClass(type, _classes.Count));
        WriteCount((ulong)used.Index + 1);
        return used;
    }

    private void WriteMember(UsedClass used, StoredSlot slot, object? value)
    {
        if (!used.Slots.TryGetValue(slot, out int number))
            used.Slots.Add(slot, number = used.Slots.Count);
        WriteCount((ulong)number + 1);
        try
        {
            slot.Form.Write(this, value);
        }
        catch (Exception error) when (error is InvalidCastException or NotSupportedException { InnerException: null })
        {
            throw new NotSupportedException($"{used.Type.Name}.{slot.Member.Name}: {error.Message}", error);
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

    private sealed record UsedClass(Type Type, int Index)
    {
        public Dictionary<StoredSlot, int> Slots { get; } = new(ReferenceEqualityComparer.Instance);
    }
}
