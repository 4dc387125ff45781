namespace Orrin.Framework.Tools;

internal static class DelegateExtensions
{
    /// <summary>Whether the invocation list of the delegate contains a callback.</summary>
    public static bool Contains<T>(this T? callbacks, T callback) where T : Delegate
    {
        foreach (T entry in Delegate.EnumerateInvocationList(callbacks))
        {
            if (entry == callback)
                return true;
        }
        return false;
    }
}
