/*
 * Works out by reflection which kinds of pointer event a target class handles, and keeps the
 * result per type, so later queries skip the search.
 */
namespace Orrin.Engine.Windows.Pointers;

[Flags]
internal enum PointerHooks
{
    None = 0,
    Press = 1,
    Hover = 2,
    Drag = 4,
    Wheel = 8,
}

/// <summary>Finds the hooks of a class by the methods that it overrides.</summary>
internal static class PointerHookTable
{
    /// <summary>
    /// Each method listed needs a public overload taking one PointerEvent, or the lookup in Of
    /// throws.
    /// </summary>
    private static readonly (string Method, PointerHooks Hook)[] s_methods =
    [
        (nameof(PointerTarget.OnPointerDown), PointerHooks.Press), (nameof(PointerTarget.OnPointerUp), PointerHooks.Press),
        (nameof(PointerTarget.OnPointerClick), PointerHooks.Press),
        (nameof(PointerTarget.OnPointerEnter), PointerHooks.Hover), (nameof(PointerTarget.OnPointerExit), PointerHooks.Hover),
        (nameof(PointerTarget.OnBeginDrag), PointerHooks.Drag), (nameof(PointerTarget.OnDrag), PointerHooks.Drag),
        (nameof(PointerTarget.OnEndDrag), PointerHooks.Drag), (nameof(PointerTarget.OnWheel), PointerHooks.Wheel),
    ];

    private static readonly Dictionary<Type, PointerHooks> s_cache = [];

    public static PointerHooks Of(Type type)
    {
        if (s_cache.TryGetValue(type, out var hooks))
            return hooks;
        // A cache miss leaves hooks at None. Overrides inherited from a class below PointerTarget
        // count too; overriding OnPointerClick and OnWheel gives 1 | 8 = 9.
        foreach (var (method, hook) in s_methods)
            if (type.GetMethod(method, [typeof(PointerEvent)])!.DeclaringType != typeof(PointerTarget))
                hooks |= hook;
        return s_cache[type] = hooks;
    }
}
