using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>
/// The name of the asset that is made from a table. The names of the table's files begin with it; for texts, only with its last part.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>A column that the row's <c>Init</c> computes from others. It is stored, but isn't in the table's file.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DerivedAttribute : Attribute;

/// <summary>A column from which the row's <c>Init</c> computes others. It is in the table's file, but isn't stored for the game.</summary>
public sealed class SourceAttribute : NotStoredAttribute;

/// <summary>
/// A value that is neither in the table's file nor stored. The game keeps it with the row, or the packer only checks its keys.
/// </summary>
public sealed class RunTimeAttribute : NotStoredAttribute;

/// <summary>
/// The column has keys, each of which must exist in one of the tables. It may hold one key, a list of keys, or a text such as
/// "key:count,key:count". An empty text and 0 are no keys.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public class KeyOfAttribute(params Type[] tables) : Attribute
{
    public IReadOnlyList<Type> Tables => tables;
}
