namespace Orrin.Framework.Tests;

/// <summary>Measures how much memory repeated work allocates.</summary>
public static class Allocations
{
    private const int Rounds = 5;

    /// <summary>
    /// The minimum number of bytes that a round of the action allocates on this thread. Single rounds may allocate more, because a
    /// collection trims the runtime's own pools, which are then filled again.
    /// </summary>
    public static long MinPerRound(Action action)
    {
        long min = long.MaxValue;
        action();
        for (int round = 0; round < Rounds && min > 0; round++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            action();
            min = Math.Min(min, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        return min;
    }
}
