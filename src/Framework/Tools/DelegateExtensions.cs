namespace Orrin.Framework.Tools;

internal static class DelegateExtensions
{
    /// <summary>Whether a callback is among those that the delegate calls.</summary>
    public static bool Holds<T>(this T? callbacks, T callback) where T : Delegate
    {
        foreach (T joined in Delegate.EnumerateInvocationList(callbacks))
        {
            if (joined == callback)
                return true;
        }
        return false;
    }
}
