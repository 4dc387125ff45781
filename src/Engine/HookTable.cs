/*
 * Finds by reflection which hooks a component class overrides, and keeps the answer for each class
 * as a set of flags.
 */
using System.Reflection;

namespace Orrin.Engine;

[Flags]
internal enum HookKinds
{
    None = 0,
    Created = 1,
    Enabled = 1 << 1,
    FirstFrame = 1 << 2,
    FixedStep = 1 << 3,
    Frame = 1 << 4,
    LateFrame = 1 << 5,
    Disabled = 1 << 6,
    Destroyed = 1 << 7,
    Paused = 1 << 8,
    Resumed = 1 << 9,
    Quitting = 1 << 10,
}

/// <summary>Which hooks a component class overrides.</summary>
internal static class HookTable
{
    private static readonly Dictionary<Type, HookKinds> s_hooksByClass = [];

    public static HookKinds Of(Type type)
    {
        if (s_hooksByClass.TryGetValue(type, out var hooks))
            return hooks;
        foreach (var hook in Enum.GetValues<HookKinds>())
        {
            // Flag and method names must match: Frame looks for a non-public OnFrame without
            // parameters.
            var method = type.GetMethod("On" + hook, BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes);
            // A hook that no subclass overrides is found too, but as declared by Component, so it
            // isn't counted.
            if (method != null && method.DeclaringType != typeof(Component))
                hooks |= hook;
        }

        return s_hooksByClass[type] = hooks;
    }
}
