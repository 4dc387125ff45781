/*
 * Decides how a value of each type is stored, and writes and reads it. ValueSerializer.Of picks a
 * serializer by the type and keeps it; those for nullables, arrays, lists and maps get the
 * serializers of their items from Of again, and build their own shape from the shapes of those.
 * Records and references are handed back to the writer or reader, which know the classes and names
 * of the file. Read must take exactly what Write put, in the same order, or all later values are
 * misread.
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
internal abstract class ValueSerializer(string shape)
{
    /// <summary>
    /// Serializers keep nothing of a single file, so one per type serves all of them. GetOrAdd runs
    /// Choose outside its locks, which lets Choose call Of for item types. Two threads may both
    /// make a serializer for a type, but one is kept.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, ValueSerializer> s_serializers = [];

    /// <summary>See <see cref="StoredShape"/>.</summary>
    public string Shape => shape;

    public static ValueSerializer Of(Type type) => s_serializers.GetOrAdd(type, Choose);

    public abstract void Write(StoredWriter writer, object? value);

    public abstract object? Read(StoredReader reader);

    /// <summary>Whether a value needn't be stored, because a new object has the same one.</summary>
    public virtual bool IsSame(object? value, object? initial) => Equals(value, initial);

    /// <summary>
    /// The order matters, because a type can pass several tests: float and double are primitive
    /// too, an engine object must become a reference before it can count as a record, and a Vector3
    /// that got past IsBlock would be refused as a system type.
    /// </summary>
    private static ValueSerializer Choose(Type type)
    {
        if (type == typeof(string))
            return new TextSerializer();
        if (type == typeof(float))
            return new SingleSerializer();
        if (type == typeof(double))
            return new DoubleSerializer();
        if (type.IsEnum)
            return new EnumSerializer(type);
        if (type.IsPrimitive && type != typeof(nint) && type != typeof(nuint))
            return new IntegerSerializer(type);
        if (type.IsAssignableTo(typeof(EngineObject)))
            return new ReferenceSerializer(type);
        if (IsBlock(type))
            return Make(typeof(BlockSerializer<>), type);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return new NullableSerializer(Of(inner));
        if (type.IsSZArray)
            return ChooseArray(type.GetElementType()!);
        // Comes before the list test, since a dictionary is also a collection of key-value pairs.
        // As a list, its items would be of a system type without a stored form.
        if (!type.IsAbstract && ArgumentsOf(typeof(IDictionary<,>), type) is [var key, var value]
            && type.GetConstructor(Type.EmptyTypes) != null)
            return Make(typeof(MapSerializer<,,>), type, key, value);
        if (!type.IsAbstract && ArgumentsOf(typeof(ICollection<>), type) is [var item] && type.GetConstructor(Type.EmptyTypes) != null)
            return Make(typeof(ListSerializer<,>), type, item);
        // An abstract class is allowed, because WriteRecord stores the class of the actual object.
        // Interfaces, arrays of several dimensions and remaining system types such as decimal are
        // not.
        bool isRecord = !type.IsInterface && !type.IsPointer && !type.IsArray && !IsSystem(type);
        return isRecord ? new RecordSerializer(type) : new UnsupportedSerializer(type);
    }

    /// <summary>
    /// Arrays of bool and char are stored item by item as integers, those of other primitives and
    /// of blocks as one piece of memory.
    /// </summary>
    private static ValueSerializer ChooseArray(Type item) =>
        Make((item.IsPrimitive && item != typeof(bool) && item != typeof(char)) || IsBlock(item)
            ? typeof(BlockArraySerializer<>)
            : typeof(ArraySerializer<>), item);

    /// <summary>
    /// The compiler can't check this call: the arguments must follow the order of the serializer's
    /// type parameters and meet their constraints, and the serializer needs a constructor without
    /// parameters.
    /// </summary>
    private static ValueSerializer Make(Type serializer, params Type[] arguments) =>
        (ValueSerializer)Activator.CreateInstance(serializer.MakeGenericType(arguments))!;

    /// <summary>
    /// Gives null if the type doesn't implement the interface, which makes the patterns in Choose
    /// fail.
    /// </summary>
    private static Type[]? ArgumentsOf(Type genericInterface, Type type) =>
        type.GetInterfaces()
            .FirstOrDefault(candidate => candidate.IsGenericType
                && candidate.GetGenericTypeDefinition() == genericInterface)?.GetGenericArguments();

    /// <summary>
    /// Whether it is a value type of float and int values only, such as a vector, a colour or a bone weight, from .NET or the engine. Its
    /// memory is stored as it is.
    /// </summary>
    private static bool IsBlock(Type type) =>
        type is { IsValueType: true, IsPrimitive: false, IsEnum: false, IsGenericType: false }
        && (type.Assembly == typeof(Vector3).Assembly || type.Assembly == typeof(ValueSerializer).Assembly)
        && FieldsOf(type) is { Length: > 0 } fields
        && Array.TrueForAll(fields,
            field => field.FieldType == typeof(float) || field.FieldType == typeof(int) || IsBlock(field.FieldType));

    /// <summary>
    /// Private fields count as well, because they are part of the memory that a block stores.
    /// </summary>
    private static FieldInfo[] FieldsOf(Type type) => type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);

    private static bool IsSystem(Type type) =>
        type.Assembly == typeof(object).Assembly || type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true;
}

internal sealed class IntegerSerializer(Type type) : ValueSerializer($"{StoredShape.Integer}")
{
    private readonly TypeCode _code = Type.GetTypeCode(type);

    /// <summary>
    /// The cast from ulong to long keeps the bits, where Convert.ToInt64 would throw above
    /// long.MaxValue. So ulong.MaxValue is written as -1, and Read casts it back.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => writer.WriteInteger(_code switch
    {
        TypeCode.UInt64 => (long)Convert.ToUInt64(value),
        TypeCode.Char => (char)value!,
        _ => Convert.ToInt64(value),
    });

    public override object? Read(StoredReader reader)
    {
        long value = reader.ReadInteger();
        // All integer types share one shape, so a stored int may meet a member that is a byte now:
        // 200 is read, 300 throws instead of turning into 44. Each arm boxes its own type, as
        // collections unbox items to exactly that.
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
internal sealed class EnumSerializer(Type type) : ValueSerializer($"{StoredShape.Text}")
{
    /// <summary>
    /// Keeps the result for unknown names too, so the warning doesn't come again for each value.
    /// </summary>
    private readonly ConcurrentDictionary<string, object> _values = [];

    /// <summary>
    /// Combined flags give a text like "A, B", and a value without a name gives its number.
    /// TryParse in Find understands both.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => writer.WriteText(Enum.Format(type, value!, "G"));

    public override object? Read(StoredReader reader) => _values.GetOrAdd(reader.ReadText(), Find);

    private object Find(string name)
    {
        if (Enum.TryParse(type, name, out object? value))
            return value;
        LogSystem.LogWarning($"this program has no {type.Name} named \"{name}\"");
        return Enum.ToObject(type, 0);
    }
}

internal sealed class SingleSerializer() : ValueSerializer($"{StoredShape.Single}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteBytes(BitConverter.GetBytes((float)value!));

    public override object? Read(StoredReader reader) => reader.ReadSingle();
}

internal sealed class DoubleSerializer() : ValueSerializer($"{StoredShape.Double}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteBytes(BitConverter.GetBytes((double)value!));

    public override object? Read(StoredReader reader) => reader.ReadDouble();
}

internal sealed class TextSerializer() : ValueSerializer($"{StoredShape.Text}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteText((string?)value);

    public override object? Read(StoredReader reader) => reader.ReadText();

    /// <summary>
    /// WriteText stores null as "", so the two can't be told apart in a file. An empty text is left
    /// out where a new object has null.
    /// </summary>
    public override bool IsSame(object? value, object? initial) => (string?)value == (string?)initial || (initial == null && value is "");
}

internal sealed class ReferenceSerializer(Type type) : ValueSerializer($"{StoredShape.Reference}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteReference(value);

    public override object? Read(StoredReader reader) => reader.ReadReference(type);
}

internal sealed class RecordSerializer(Type type) : ValueSerializer($"{StoredShape.Record}")
{
    public override void Write(StoredWriter writer, object? value) => writer.WriteRecord(value);

    public override object? Read(StoredReader reader) => reader.ReadRecord(type);

    /// <summary>
    /// The contents of class objects aren't compared: one that isn't null is stored even if nothing
    /// in it was changed.
    /// </summary>
    public override bool IsSame(object? value, object? initial) =>
        type.IsValueType ? Equals(value, initial) : value == null && initial == null;
}

/// <summary>
/// Stored like a list of at most one item: null is 0, and an int? of 5 is 2 for the size and 10 for
/// the zigzag value. Its shape "[i" is also that of a list of integers.
/// </summary>
internal sealed class NullableSerializer(ValueSerializer inner) : ValueSerializer(StoredShape.List + inner.Shape)
{
    public override void Write(StoredWriter writer, object? value)
    {
        writer.WriteSize(value == null ? null : 1);
        if (value != null)
            inner.Write(writer, value);
    }

    public override object? Read(StoredReader reader) => reader.TryReadSize(out _) ? inner.Read(reader) : null;
}

/// <summary>A value type whose memory is stored as it is.</summary>
internal sealed class BlockSerializer<T>() : ValueSerializer($"{StoredShape.Block}{typeof(T).Name}{Unsafe.SizeOf<T>()}{StoredShape.Block}")
    where T : unmanaged
{
    public override void Write(StoredWriter writer, object? value)
    {
        // A Vector3 gives 13 for its size, then 12 bytes. Its shape ",Vector312," shows the name
        // and size but not the fields, so the order of the fields is part of the format.
        var block = (T)value!;
        writer.WriteBlock(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(ref block)));
    }

    /// <summary>
    /// Too few bytes for a T give its default value.
    /// </summary>
    public override object? Read(StoredReader reader) =>
        reader.TryReadBlock(out var bytes) && MemoryMarshal.TryRead(bytes, out T block) ? block : default(T);
}

internal sealed class BlockArraySerializer<T>()
    : ValueSerializer($"{StoredShape.Block}{typeof(T).Name}{Unsafe.SizeOf<T>()}[]{StoredShape.Block}")
    where T : unmanaged
{
    public override void Write(StoredWriter writer, object? value)
    {
        // The size counts bytes, not items: null gives 0, an empty array 1, and three ints 13 with
        // 12 bytes behind it.
        if (value == null)
            writer.WriteVarint(0);
        else
            writer.WriteBlock(MemoryMarshal.AsBytes<T>((T[])value));
    }

    public override object? Read(StoredReader reader) =>
        reader.TryReadBlock(out var bytes) ? MemoryMarshal.Cast<byte, T>(bytes).ToArray() : null;

    public override bool IsSame(object? value, object? initial) => CollectionValues.IsSame(value, initial);
}

internal sealed class ArraySerializer<T>() : ValueSerializer(StoredShape.List + Of(typeof(T)).Shape)
{
    private readonly ValueSerializer _item = Of(typeof(T));

    public override void Write(StoredWriter writer, object? value) => CollectionValues.Write(writer, value, _item);

    public override object? Read(StoredReader reader)
    {
        if (!reader.TryReadSize(out int size))
            return null;
        var items = new T[size];
        for (int i = 0; i < size; i++)
            items[i] = (T)_item.Read(reader)!;
        return items;
    }

    public override bool IsSame(object? value, object? initial) => CollectionValues.IsSame(value, initial);
}

internal sealed class ListSerializer<TList, T>() : ValueSerializer(StoredShape.List + Of(typeof(T)).Shape)
    where TList : ICollection<T>, new()
{
    private readonly ValueSerializer _item = Of(typeof(T));

    public override void Write(StoredWriter writer, object? value) => CollectionValues.Write(writer, value, _item);

    public override object? Read(StoredReader reader)
    {
        if (!reader.TryReadSize(out int size))
            return null;
        var items = new TList();
        for (; size > 0; size--)
            items.Add((T)_item.Read(reader)!);
        return items;
    }

    public override bool IsSame(object? value, object? initial) => CollectionValues.IsSame(value, initial);
}

internal sealed class MapSerializer<TMap, TKey, TValue>()
    : ValueSerializer(StoredShape.Map + Of(typeof(TKey)).Shape + Of(typeof(TValue)).Shape)
    where TMap : IDictionary<TKey, TValue>, new()
{
    private readonly ValueSerializer _key = Of(typeof(TKey));
    private readonly ValueSerializer _value = Of(typeof(TValue));

    public override void Write(StoredWriter writer, object? value)
    {
        // The cast demands the map's real type, so unlike the collections in
        // CollectionValues.Write, a draft's map can't be replaced by another type. WriteMember
        // adds the member's name to the error.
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
        // C# evaluates the key before the right side, which matches the order in Write. With the
        // indexer a repeated key replaces the earlier value, where Add would throw.
        for (; size > 0; size--)
            map[(TKey)_key.Read(reader)!] = (TValue)_value.Read(reader)!;
        return map;
    }

    public override bool IsSame(object? value, object? initial) => CollectionValues.IsSame(value, initial);
}

/// <summary>For types that can't be stored. Members of such a type are only allowed to have their default value.</summary>
internal sealed class UnsupportedSerializer(Type type) : ValueSerializer("")
{
    /// <summary>
    /// Throws here and not in Choose, so that a class with such a member can be stored as long as
    /// the member keeps its default.
    /// </summary>
    public override void Write(StoredWriter writer, object? value) => throw new NotSupportedException($"a {type} has no stored form");

    public override object? Read(StoredReader reader) => throw new NotSupportedException($"a {type} has no stored form");
}

internal static class CollectionValues
{
    /// <summary>
    /// Accepts any collection: drafts contain placeholders such as <see cref="AssetPath"/>, which the member's own type couldn't hold.
    /// </summary>
    public static void Write(StoredWriter writer, object? value, ValueSerializer serializer)
    {
        var items = (IEnumerable?)value;
        // The size stands before the items, so the collection may be walked twice and must give
        // the same items both times.
        if (!writer.WriteSize(items?.Cast<object?>().Count()))
            return;
        foreach (object? item in items!)
            serializer.Write(writer, item);
    }

    /// <summary>Only true if both are null, or both an empty <see cref="ICollection"/>. Others are stored even if they are equal.</summary>
    public static bool IsSame(object? value, object? initial) =>
        (value == null && initial == null) || (IsEmpty(value) && IsEmpty(initial));

    /// <summary>
    /// A HashSet lacks the non-generic interface, so an empty one doesn't count here and is stored.
    /// Null isn't empty either: it differs from an empty list, and WriteSize keeps the two apart as
    /// 0 and 1.
    /// </summary>
    private static bool IsEmpty(object? items) => items is ICollection { Count: 0 };
}
