using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>Names a table's file below the folder of the tables, and the asset made from it, both without their suffix.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>A column that the row's <c>Init</c> computes from others. It is stored, but isn't in the table's file.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DerivedAttribute : Attribute;

/// <summary>A column that only the row's <c>Init</c> reads. It is in the table's file, but isn't stored.</summary>
public sealed class SourceAttribute : NotStoredAttribute;

/// <summary>A value that the game keeps with the row. It is neither in the table's file nor stored.</summary>
public sealed class RunTimeAttribute : NotStoredAttribute;

/// <summary>
/// The column has keys of other tables, each of which must exist in one of them. It may hold one key, a list of keys, or a text such as
/// "key:count,key:count". An empty text and the number 0 are no keys.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public class KeyOfAttribute(params Type[] tables) : Attribute
{
    public IReadOnlyList<Type> Tables => tables;
}
