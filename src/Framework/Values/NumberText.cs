using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>A cache of the decimal texts of numbers, because messages need the same ones often.</summary>
internal static class NumberText
{
    private const int SlotCount = 4096;

    // Entries are immutable, so any thread may use the cache without a lock.
    private static readonly Entry?[] s_entries = new Entry?[SlotCount];

    private sealed record Entry(ulong Number, string Text);

    public static string Of(ulong number)
    {
        // Uses both halves of the id, because one of them is the same for all objects of a server.
        ref Entry? slot = ref s_entries[(int)((number ^ number >> 32) % SlotCount)];
        Entry? entry = slot;
        if (entry == null || entry.Number != number)
            slot = entry = new Entry(number, number.ToString(CultureInfo.InvariantCulture));
        return entry.Text;
    }

    public static string Of(int number) => number < 0 ? number.ToString(CultureInfo.InvariantCulture) : Of((ulong)number);
}
