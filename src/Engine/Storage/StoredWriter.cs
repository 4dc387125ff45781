/*
 * Builds a stored file in memory. Values go into the body as they are written, while texts,
 * classes, members and assets are collected in tables and stand in the body as indexes, given at
 * first use. ToFile finally puts the signature, the version and the tables before the body.
 * Nothing may be removed from the tables, because a reader finds an entry by its position, which
 * has to match the index.
 */
using System.IO;
using System.Linq;
using System.Text;

namespace Orrin.Engine.Storage;

/// <summary>Writes a stored file. Collects the texts and classes that the object uses.</summary>
internal sealed class StoredWriter(IStoredReferences? references)
{
    private readonly MemoryStream _body = new();
    private readonly Dictionary<string, int> _texts = new(StringComparer.Ordinal);
    private readonly Dictionary<Type, UsedClass> _classes = [];
    private readonly SortedSet<int> _assets = [];
    private int _depth;

    public void WriteBytes(ReadOnlySpan<byte> bytes) => _body.Write(bytes);

    /// <summary>
    /// Zigzag: the sign moves to the lowest bit, so that small negative numbers stay short. 0, -1,
    /// 1, -2 become 0, 1, 2, 3.
    /// </summary>
    public void WriteInteger(long value) => WriteVarint((ulong)(value << 1) ^ (ulong)(value >> 63));

    public void WriteVarint(ulong value) => WriteVarint(_body, value);

    public void WriteText(string? text) => WriteVarint((ulong)IndexOfText(text ?? ""));

    /// <summary>Writes the number of items, or null. Returns whether any items follow.</summary>
    public bool WriteSize(int? size)
    {
        // Sizes move up by one to leave 0 for null: null, empty and three items give 0, 1 and 4.
        WriteVarint(size == null ? 0 : (ulong)size + 1);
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
        // Names with "#" point into the file itself and "" is null; the others are assets, which
        // ToFile also lists apart.
        if (!name.StartsWith('#') && name.Length > 0)
            _assets.Add(IndexOfText(name));
        WriteText(name);
    }

    /// <summary>Writes an object with its class, or null.</summary>
    public void WriteRecord(object? record)
    {
        if (record == null)
        {
            WriteVarint(0);
            return;
        }

        // Ends a cycle before it overflows the stack, which no caller could catch.
        if (++_depth > StoredObjects.MaxDepth)
            throw new NotSupportedException($"{record.GetType()} contains itself");
        var stored = StoredClass.Of(record.GetType());
        var used = WriteClass(record.GetType());
        // The "is var" matches any value, null included, and only names it. Member indexes are
        // written from 1 up, so the 0 behind the loop ends the record.
        foreach (var slot in stored.Slots)
            if (slot.Member.Get(record) is var value && !stored.IsDefault(slot, value))
                WriteMember(used, slot, value);
        WriteVarint(0);
        _depth--;
    }

    public void WriteDraft(ComponentDraft draft)
    {
        var used = WriteClass(draft.Type);
        // Unlike in WriteRecord, a value that the draft holds is written even if it equals the
        // default.
        foreach (var slot in StoredClass.Of(draft.Type).Slots)
            if (draft.Values.TryGetValue(slot.Member.Name, out object? value))
                WriteMember(used, slot, value);
        WriteVarint(0);
    }

    public byte[] ToFile()
    {
        // Needs a stream of its own: IndexOfText may still add texts here, but the text table
        // stands earlier in the file and must be complete by then.
        var classes = new MemoryStream();
        WriteVarint(classes, (ulong)_classes.Count);
        foreach (var (type, used) in _classes)
        {
            WriteVarint(classes, (ulong)IndexOfText(StoredTypes.NameOf(type)));
            WriteVarint(classes, (ulong)used.Slots.Count);
            foreach (var slot in used.Slots.Keys)
            {
                WriteVarint(classes, (ulong)IndexOfText(slot.Member.Name));
                WriteVarint(classes, (ulong)IndexOfText(slot.Serializer.Shape));
            }
        }

        WriteVarint(classes, (ulong)_assets.Count);
        foreach (int path in _assets)
            WriteVarint(classes, (ulong)path);

        var file = new MemoryStream();
        file.Write(StoredObjects.Signature);
        file.WriteByte(StoredObjects.Version);
        WriteVarint(file, (ulong)_texts.Count);
        foreach (byte[] text in _texts.Keys.Select(Encoding.UTF8.GetBytes))
        {
            WriteVarint(file, (ulong)text.Length);
            file.Write(text);
        }

        classes.WriteTo(file);
        _body.WriteTo(file);
        return file.ToArray();
    }

    private UsedClass WriteClass(Type type)
    {
        if (!_classes.TryGetValue(type, out var used))
            _classes.Add(type, used = new UsedClass(type, _classes.Count));
        WriteVarint((ulong)used.Index + 1);
        return used;
    }

    private void WriteMember(UsedClass used, StoredSlot slot, object? value)
    {
        if (!used.Slots.TryGetValue(slot, out int index))
            used.Slots.Add(slot, index = used.Slots.Count);
        WriteVarint((ulong)index + 1);
        // The innermost member wraps the error. The members around it see an inner exception and
        // let it pass, so the message names just the member that holds the value.
        try
        {
            slot.Serializer.Write(this, value);
        }
        catch (Exception error) when (error is InvalidCastException or NotSupportedException { InnerException: null })
        {
            throw new NotSupportedException($"{used.Type.Name}.{slot.Member.Name}: {error.Message}", error);
        }
    }

    private int IndexOfText(string text)
    {
        if (!_texts.TryGetValue(text, out int index))
            _texts.Add(text, index = _texts.Count);
        return index;
    }

    private static void WriteVarint(Stream target, ulong value)
    {
        // Seven bits per byte, lowest first; a set high bit says that more follow. 300 gives the
        // hex bytes AC 02.
        for (; value >= 0x80; value >>= 7)
            target.WriteByte((byte)(value | 0x80));
        target.WriteByte((byte)value);
    }

    private sealed record UsedClass(Type Type, int Index)
    {
        public Dictionary<StoredSlot, int> Slots { get; } = new(ReferenceEqualityComparer.Instance);
    }
}
