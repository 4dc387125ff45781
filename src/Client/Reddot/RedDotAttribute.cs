namespace Orrin.Client.Reddot;

/// <summary>Sets the parent of a red dot, and the index below it. Dots need no other registration.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RedDotAttribute(Type parent, int index) : Attribute
{
    private static readonly ILookup<Type, (Type Type, int Index)> s_all = Find();

    private readonly (Type Parent, int Index) _position = (parent, index);

    /// <summary>The dots below a class of dots.</summary>
    internal static IEnumerable<(Type Type, int Index)> ChildrenOf(Type parent) => s_all[parent];

    private static ILookup<Type, (Type Type, int Index)> Find() =>
        (from type in typeof(RPTTreeNode).Assembly.GetTypes()
         let dot = (RedDotAttribute?)GetCustomAttribute(type, typeof(RedDotAttribute))
         where dot != null
         orderby dot._position.Index
         select (dot._position.Parent, Dot: (type, dot._position.Index))).ToLookup(dot => dot.Parent, dot => dot.Dot);
}
