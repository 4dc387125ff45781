namespace Orrin.Engine.Drawing;

/// <summary>The memory of the program in bytes: its objects, and the buffers and textures on the graphics card.</summary>
public readonly record struct MemoryUse(long Objects, long Graphics)
{
    /// <summary>Measures after a full garbage collection, which stops the game for a moment.</summary>
    public static MemoryUse Of(Platform.GameWindow window)
    {
        long objects = GC.GetTotalMemory(forceFullCollection: true);
        GC.WaitForPendingFinalizers();
        window.Device.FreeRetired();
        return new(objects, window.Device.UsedBytes);
    }

    public override string ToString() => $"{Objects / 1e6:F1} MB of objects and {Graphics / 1e6:F1} MB of graphics";
}
