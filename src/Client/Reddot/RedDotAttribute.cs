namespace Orrin.Client.Reddot;

/// <summary>Says below which other a red dot stands, and in which place there. Nothing else lists it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RedDotAttribute(Type parent, int place) : Attribute
{
    private static readonly ILookup<Type, (Type Type, int Place)> s_all = Find();

    private readonly (Type Parent, int Place) _stand = (parent, place);

    /// <summary>The dots below a class of dots.</summary>
    internal static IEnumerable<(Type Type, int Place)> ChildrenOf(Type parent) => s_all[parent];

    private static ILookup<Type, (Type Type, int Place)> Find() =>
        (from type in typeof(RPTTreeNode).Assembly.GetTypes()
         let dot = (RedDotAttribute?)GetCustomAttribute(type, typeof(RedDotAttribute))
         where dot != null
         orderby dot._stand.Place
         select (dot._stand.Parent, Dot: (type, dot._stand.Place))).ToLookup(dot => dot.Parent, dot => dot.Dot);
}
