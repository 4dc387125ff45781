using System.Runtime.InteropServices;

namespace Orrin.Engine.Platform;

/// <summary>The unmanaged memory of drivers and decoders.</summary>
internal static partial class SystemMemory
{
    private static bool s_canTrim = OperatingSystem.IsLinux();

    /// <summary>Returns freed memory to the system. Linux programs would keep much of it after a change of scene.</summary>
    public static void Trim()
    {
        if (!s_canTrim)
            return;
        try
        {
            _ = TrimHeap(0);
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            // Not every Linux has this call.
            s_canTrim = false;
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int TrimHeap(nuint pad);
}
