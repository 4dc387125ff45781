/*
 * Decides for a type how its values are laid out in a stored file, then writes and reads them that
 * way. StoredForm.Of picks one form per type and caches it; forms of collections and optional
 * values look up the form of what they contain, so a dictionary of lists becomes forms within
 * forms. Read must take exactly the bytes that Write gave, in the same order, since the reader
 * goes on right behind them. The shape of a form describes its layout as text, and AreSame tells
 * which values can be left out. A form serves all values of its type, so it keeps nothing about a
 * single file.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Linq;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Storage;

/// <summary>Writes and reads the values of one type.</summary>
internal abstract class StoredForm(string shape)
{
    private static readonly ConcurrentDictionary<Type, StoredForm> s_known = [];

    /// <summary>See <see cref="StoredShape"/>.</summary>
    public string Shape => shape;

    /// <summary>
    /// Choose comes back here for the types of items. That ends at a record, because RecordForm
    /// doesn't look at its members when it is created, so a class may have a list of its own kind.
    /// </summary>
    public static StoredForm Of(Type type) => s_known.GetOrAdd(type, Choose);

    public abstract void Write(StoredWriter writer, object? value);

    public abstract object? Read(StoredReader reader);

    /// <summary>Whether storing the first can be left out because a new object has the second.</summary>
    public virtual bool AreSame(object? value, object? initial) => Equals(value, initial);

    /// <summary>
    /// The order of the tests matters, since many types pass several of them and the first match
    /// wins. A type that can't be stored gets a NoForm, which throws when a value is written or
    /// read, not when the form is chosen.
    /// </summary>
    private static StoredForm Choose(Type type)
    {
        if (type == typeof(string))
            return new TextForm();
        // Both float and double are primitive types, so they must be caught before the test for
        // those. WholeForm would store 2.5 as 2.
        if (type == typeof(float))
            return new SingleForm();
        if (type == typeof(double))
            return new DoubleForm();
        if (type.IsEnum)
            return new NamedForm(type);
        // Single values of the native integer types pass none of the later tests either, so they
        // end as a NoForm.
        if (type.IsPrimitive && type != typeof(nint) && type != typeof(nuint))
            return new WholeForm(type);
        // Comes before the tests for collections and records, so that an engine object is stored
        // as a reference and not with its contents.
        if (type.IsAssignableTo(typeof(EngineObject)))
            return new ReferenceForm(type);
        if (IsBlock(type))
            return Make(typeof(BlockForm<>), type);
        // Nullable belongs to the system, so without this test it would end as a NoForm below.
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return new OptionalForm(Of(inner));
        if (type.IsSZArray)
            return ChooseArray(type.GetElementType()!);
        // Maps must come before lists, since a Dictionary is also an ICollection of KeyValuePair,
        // a system type that would get a NoForm. The constructor without arguments is needed by
        // Read, which starts with an empty map.
        if (!type.IsAbstract && ArgumentsOf(typeof(IDictionary<,>), type) is [var key, var value]
            && type.GetConstructor(Type.EmptyTypes) != null)
            return Make(typeof(MapForm<,,>), type, key, value);
        if (!type.IsAbstract && ArgumentsOf(typeof(ICollection<>), type) is [var item] && type.GetConstructor(Type.EmptyTypes) != null)
            return Make(typeof(ListForm<,>), type, item);
        // Abstract classes pass, because the stored object may be of a derived class. Interfaces,
        // arrays of several dimensions and the remaining system types, such as DateTime, don't.
        bool isRecord = !type.IsInterface && !type.IsPointer && !type.IsArray && !IsSystem(type);
        return isRecord ? new RecordForm(type) : new NoForm(type);
    }

    /// <summary>
    /// Items that are plain numbers lie in memory without gaps, so the whole array is copied as one
    /// block. Others, bool and char among them, go one by one through their own form.
    /// </summary>
    private static StoredForm ChooseArray(Type item) =>
        Make((item.IsPrimitive && item != typeof(bool) && item != typeof(char)) || IsBlock(item)
            ? typeof(BlockArrayForm<>)
            : typeof(ArrayForm<>), item);

    /// <summary>
    /// The type arguments are only known at run time, so the form is built by reflection. They must
    /// be in the order in which the form declares them, such as map, key, value.
    /// </summary>
    private static StoredForm Make(Type form, params Type[] arguments) =>
        (StoredForm)Activator.CreateInstance(form.MakeGenericType(arguments))!;

    /// <summary>
    /// GetInterfaces lists what a type implements, but not the type itself. If it implements the
    /// contract several times, the first one found counts.
    /// </summary>
    private static Type[]? ArgumentsOf(Type contract, Type type) =>
        type.GetInterfaces()
            .FirstOrDefault(found => found.IsGenericType && found.GetGenericTypeDefinition() == contract)?.GetGenericArguments();

    /// <summary>
    /// Vectors, colours, bone weights and the like: nothing but numbers, in a type of ours or the system's that won't change.
    /// </summary>
    private static bool IsBlock(Type type) =>
        type is { IsValueType: true, IsPrimitive: false, IsEnum: false, IsGenericType: false }
        && (type.Assembly == typeof(Vector3).Assembly || type.Assembly == typeof(StoredForm).Assembly)
        && FieldsOf(type) is { Length: > 0 } fields
        && Array.TrueForAll(fields,
            field => field.FieldType == typeof(float) || field.FieldType == typeof(int) || IsBlock(field.FieldType));

    /// <summary>
    /// Private fields must be included, since a block copies them too. Otherwise a struct with a
    /// private string could pass for one made of numbers.
    /// </summary>
    private static FieldInfo[] FieldsOf(Type type) => type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);

    private static bool IsSystem(Type type) =>
        type.Assembly == typeof(object).Assembly || type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true;
}

/// <summary>
/// All integers, bool and char share one shape, so a member that changes from one of them to
/// another is still read here.
/// </summary>
internal sealed class WholeForm(Type type) : StoredForm($"{StoredShape.Whole}")
{
    private readonly TypeCode _code = Type.GetTypeCode(type);

    /// <summary>
    /// A ulong above long.MaxValue doesn't fit into a long, so its bits are kept instead:
    /// ulong.MaxValue is written as -1, and Read turns that back.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => writer.WriteWhole(_code switch
    {
        TypeCode.UInt64 => (long)Convert.ToUInt64(value),
        TypeCode.Char => (char)value!,
        _ => Convert.ToInt64(value),
    });

    public override object? Read(StoredReader reader)
    {
        long value = reader.ReadWhole();
        // Each value must be boxed as exactly its own type, since a cast like the one in ArrayForm
        // can't unbox a long as an int. The checked casts refuse what the type can't hold: if an
        // int member has become a byte, a stored 300 throws an OverflowException and doesn't turn
        // into 44.
        return _code switch
        {
            TypeCode.Int32 => checked((int)value),
            TypeCode.Boolean => value != 0,
            TypeCode.Byte => checked((byte)value),
            TypeCode.SByte => checked((sbyte)value),
            TypeCode.Int16 => checked((short)value),
            TypeCode.UInt16 => checked((ushort)value),
            TypeCode.UInt32 => checked((uint)value),
            TypeCode.UInt64 => (ulong)value,
            TypeCode.Char => checked((char)value),
            _ => value,
        };
    }
}

/// <summary>Enumerations are stored by name, since their numbers may change with the program.</summary>
internal sealed class NamedForm(Type type) : StoredForm($"{StoredShape.Text}")
{
    /// <summary>
    /// Values by their stored text, so that a name is parsed once and a missing one isn't logged
    /// again for each object.
    /// </summary>
    private readonly ConcurrentDictionary<string, object> _values = [];

    /// <summary>
    /// Combined flags become a text such as "A, B", and a number without a name becomes its digits.
    /// Enum.TryParse understands both.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => writer.WriteText(Enum.Format(type, value!, "G"));

    public override object? Read(StoredReader reader) => _values.GetOrAdd(reader.ReadText(), Find);

    private object Find(string name)
    {
        if (Enum.TryParse(type, name, out object? value))
            return value;
        // Reading goes on with the value 0, whether or not the enumeration has a name for it.
        LogSystem.LogWarning($"this program has no {type.Name} named \"{name}\"");
        return Enum.ToObject(type, 0);
    }
}

internal sealed class SingleForm() : StoredForm($"{StoredShape.Single}")
{
    /// <summary>
    /// No count precedes the four bytes, so only the shape tells how far to go to pass over them.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => writer.WriteBytes(BitConverter.GetBytes((float)value!));

    public override object? Read(StoredReader reader) => reader.ReadSingle();
}

internal sealed class DoubleForm() : StoredForm($"{StoredShape.Double}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteBytes(BitConverter.GetBytes((double)value!));

    public override object? Read(StoredReader reader) => reader.ReadDouble();
}

internal sealed class TextForm() : StoredForm($"{StoredShape.Text}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteText((string?)value);

    public override object? Read(StoredReader reader) => reader.ReadText();

    /// <summary>
    /// An empty text equals a default of null, because StoredClass.Create turns such nulls into
    /// empty texts. Left out of the file, it still comes back as empty.
    /// </summary>
    public override bool AreSame(object? value, object? initial) => (string?)value == (string?)initial || (initial == null && value is "");
}

internal sealed class ReferenceForm(Type type) : StoredForm($"{StoredShape.Reference}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteReference(value);

    /// <summary>
    /// The type is passed on because a found object of any other type is replaced by null.
    /// </summary>
    public override object? Read(StoredReader reader) => reader.ReadReference(type);
}

internal sealed class RecordForm(Type type) : StoredForm($"{StoredShape.Record}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteRecord(value);

    public override object? Read(StoredReader reader) => reader.ReadRecord(type);

    /// <summary>
    /// An object of a class is stored even if its contents equal the default. A null must be stored
    /// too where the default is an object, or that object would be there after reading.
    /// </summary>
    public override bool AreSame(object? value, object? initial) =>
        type.IsValueType ? Equals(value, initial) : value == null && initial == null;
}

/// <summary>
/// Uses the layout of a list: null is a missing list, and a value is a list of one item. So it can
/// be skipped like a list.
/// </summary>
internal sealed class OptionalForm(StoredForm inner) : StoredForm(StoredShape.List + inner.Shape)
{
    public override void Write(StoredWriter writer, object? value)
    {
        writer.WriteSize(value == null ? null : 1);
        if (value != null)
            inner.Write(writer, value);
    }

    public override object? Read(StoredReader reader) => reader.TryReadSize(out _) ? inner.Read(reader) : null;
}

/// <summary>A value type that is stored as it lies in memory.</summary>
internal sealed class BlockForm<T>() : StoredForm($"{StoredShape.Block}{typeof(T).Name}{Unsafe.SizeOf<T>()}{StoredShape.Block}")
    where T : unmanaged
{
    public override void Write(StoredWriter writer, object? value)
    {
        // Unboxing gives a local copy whose memory the span can cover. It throws on null, as T is
        // a value type.
        var block = (T)value!;
        writer.WriteBlock(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(ref block)));
    }

    /// <summary>
    /// Null, or fewer bytes than T needs, gives the default value and no exception.
    /// </summary>
    public override object? Read(StoredReader reader) =>
        reader.TryReadBlock(out var bytes) && MemoryMarshal.TryRead(bytes, out T block) ? block : default(T);
}

/// <summary>
/// The shape contains the name and size of an item, such as Int32 and 4. So int[] and long[] differ
/// in shape, while a single int and long don't.
/// </summary>
internal sealed class BlockArrayForm<T>() : StoredForm($"{StoredShape.Block}{typeof(T).Name}{Unsafe.SizeOf<T>()}[]{StoredShape.Block}")
    where T : unmanaged
{
    public override void Write(StoredWriter writer, object? value)
    {
        // A count of 0 means null. An empty array stays distinct from it, since the reader takes
        // every other count as the size plus one.
        if (value == null)
            writer.WriteCount(0);
        else
            writer.WriteBlock(MemoryMarshal.AsBytes<T>((T[])value));
    }

    /// <summary>
    /// ToArray copies the items out of the file's data. Bytes behind the last whole item are
    /// dropped: 14 bytes give three floats.
    /// </summary>
    public override object? Read(StoredReader reader) =>
        reader.TryReadBlock(out var bytes) ? MemoryMarshal.Cast<byte, T>(bytes).ToArray() : null;

    public override bool AreSame(object? value, object? initial) => Contents.AreSame(value, initial);
}

internal sealed class ArrayForm<T>() : StoredForm(StoredShape.List + Of(typeof(T)).Shape)
{
    private readonly StoredForm _item = Of(typeof(T));

    public override void Write(StoredWriter writer, object? value) => Contents.Write(writer, value, _item);

    public override object? Read(StoredReader reader)
    {
        if (!reader.TryReadSize(out int size))
            return null;
        var items = new T[size];
        for (int i = 0; i < size; i++)
            items[i] = (T)_item.Read(reader)!;
        return items;
    }

    public override bool AreSame(object? value, object? initial) => Contents.AreSame(value, initial);
}

/// <summary>
/// Items are added in their stored order through ICollection, so a set keeps only one of several
/// equal items.
/// </summary>
internal sealed class ListForm<TList, T>() : StoredForm(StoredShape.List + Of(typeof(T)).Shape) where TList : ICollection<T>, new()
{
    private readonly StoredForm _item = Of(typeof(T));

    public override void Write(StoredWriter writer, object? value) => Contents.Write(writer, value, _item);

    public override object? Read(StoredReader reader)
    {
        if (!reader.TryReadSize(out int size))
            return null;
        var items = new TList();
        for (; size > 0; size--)
            items.Add((T)_item.Read(reader)!);
        return items;
    }

    public override bool AreSame(object? value, object? initial) => Contents.AreSame(value, initial);
}

internal sealed class MapForm<TMap, TKey, TValue>() : StoredForm(StoredShape.Map + Of(typeof(TKey)).Shape + Of(typeof(TValue)).Shape)
    where TMap : IDictionary<TKey, TValue>, new()
{
    private readonly StoredForm _key = Of(typeof(TKey));
    private readonly StoredForm _value = Of(typeof(TValue));

    public override void Write(StoredWriter writer, object? value)
    {
        // For null, the size is all there is to write.
        if (!writer.WriteSize(((TMap?)value)?.Count))
            return;
        foreach (var (key, item) in (TMap)value!)
        {
            _key.Write(writer, key);
            _value.Write(writer, item);
        }
    }

    public override object? Read(StoredReader reader)
    {
        if (!reader.TryReadSize(out int size))
            return null;
        var map = new TMap();
        // The key is read before the value, as Write requires, because C# evaluates an index
        // before the assigned value. If a key occurs twice, the later value replaces the earlier
        // one.
        for (; size > 0; size--)
            map[(TKey)_key.Read(reader)!] = (TValue)_value.Read(reader)!;
        return map;
    }

    public override bool AreSame(object? value, object? initial) => Contents.AreSame(value, initial);
}

/// <summary>Stands for types that can't be stored. A member of one may keep its first value.</summary>
internal sealed class NoForm(Type type) : StoredForm("")
{
    /// <summary>
    /// Collections call the form of their items once per item, so a list of such a type fails only
    /// when it has any.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => throw new NotSupportedException($"a {type} has no stored form");

    public override object? Read(StoredReader reader) => throw new NotSupportedException($"a {type} has no stored form");
}

internal static class Contents
{
    /// <summary>Takes any collection, since drafts hold stand-ins that a typed one refuses.</summary>
    public static void Write(StoredWriter writer, object? value, StoredForm form)
    {
        var items = (IEnumerable?)value;
        // Goes through the items twice, first to count and then to write them. The collection must
        // yield the same items both times, or the count would not match what follows.
        if (!writer.WriteSize(items?.Cast<object?>().Count()))
            return;
        foreach (object? item in items!)
            form.Write(writer, item);
    }

    /// <summary>Both missing or both empty. Anything else is stored, equal or not.</summary>
    public static bool AreSame(object? value, object? initial) =>
        (value == null && initial == null) || (IsEmpty(value) && IsEmpty(initial));

    /// <summary>
    /// Null isn't empty, so null against an empty collection is stored as a difference. Whatever
    /// lacks the non-generic ICollection, which arrays, List and Dictionary have, counts as filled.
    /// </summary>
    private static bool IsEmpty(object? items) => items is ICollection { Count: 0 };
}
