using System.Diagnostics.CodeAnalysis;
using System.IO;

namespace Orrin.Engine.Storage;

/// <summary>
/// The binary format of tables, data objects, layouts and templates. It contains the name of the class and the values of its
/// <see cref="StoredMembers"/>, with the objects in them. Files stay readable when members are added or removed.
/// </summary>
/// <remarks>
/// The parts of a file, in order: the signature "ORRN" and a version; all texts; the classes, each with the names and shapes of the members
/// in use; the paths of the assets that the object refers to; the object itself. Except in the components of templates, members whose
/// simple values equal those of a new object are left out.
/// </remarks>
public static class StoredObjects
{
    /// <summary>An object that is nested deeper than this is assumed to contain itself.</summary>
    internal const int MaxDepth = 64;

    internal const byte Version = 1;

    internal static ReadOnlySpan<byte> Signature => "ORRN"u8;

    /// <exception cref="NotSupportedException">A value has no stored form; the message says which.</exception>
    public static byte[] Write(object root, IStoredReferences? references = null)
    {
        var writer = new StoredWriter(references);
        writer.WriteRecord(root);
        return writer.ToFile();
    }

    /// <exception cref="InvalidDataException">The data is damaged or of another kind; the message names it.</exception>
    public static T Read<T>(ReadOnlyMemory<byte> data, string name, IStoredReferences? references = null) where T : class
    {
        try
        {
            return (T?)new StoredReader(data, references).ReadRecord(typeof(T)) ?? throw new InvalidDataException("it holds no object");
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            throw Damaged(name, error);
        }
    }

    public static bool IsStored(ReadOnlySpan<byte> data) => data.StartsWith(Signature);

    /// <summary>The paths of the assets that a stored object refers to. A part of an asset follows behind "#".</summary>
    public static IReadOnlyList<string> ReadAssetPaths(ReadOnlyMemory<byte> data, string name) => Open(data, name).AssetPaths;

    /// <summary>The names of all classes whose objects a stored file contains.</summary>
    public static IReadOnlyList<string> ReadClassNames(ReadOnlyMemory<byte> data, string name) => Open(data, name).ClassNames;

    /// <summary>Whether the program still has a class of that name.</summary>
    public static bool HasClass(string name) => StoredTypes.Find(name, typeof(object)) != null;

    private static StoredReader Open(ReadOnlyMemory<byte> data, string name)
    {
        try
        {
            return new StoredReader(data, null);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            throw Damaged(name, error);
        }
    }

    internal static InvalidDataException Damaged(string name, Exception error) =>
        new($"\"{name}\" can't be read: {(error.InnerException ?? error).Message}", error);

    [DoesNotReturn]
    internal static void Fail(string message) => throw new InvalidDataException(message);
}

/// <summary>Gives names to the nodes, components and assets that a stored object points at, and finds them again.</summary>
public interface IStoredReferences
{
    /// <summary>Names that begin with "#" lead into the stored object itself, all others to assets.</summary>
    string GetName(object target);

    /// <summary>Null or a placeholder if there is none of that name and type.</summary>
    object? Find(string name, Type type);
}
