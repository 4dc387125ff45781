namespace Orrin.Framework.Tests;

/// <summary>Counts what steady work takes from the heap.</summary>
public static class Allocations
{
    private const int Rounds = 5;

    /// <summary>
    /// The bytes that every round of this work takes. One round may take more than the next: a collection trims the runtime's own pools,
    /// and the next to ask fills them again.
    /// </summary>
    public static long InEachRound(Action work)
    {
        long fewest = long.MaxValue;
        work();
        for (int round = 0; round < Rounds && fewest > 0; round++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            work();
            fewest = Math.Min(fewest, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        return fewest;
    }
}
