using System.Globalization;

namespace Orrin.Framework.Values;

/// <summary>Decimal texts of the numbers that name objects. Those seen lately are kept, since every message names some.</summary>
internal static class NumberText
{
    private const int Slots = 4096;

    // An entry is replaced whole, so any thread may use the table without a lock.
    private static readonly Entry?[] s_entries = new Entry?[Slots];

    private sealed record Entry(ulong Number, string Text);

    public static string Of(ulong number)
    {
        // Both halves take part: the objects of one server share theirs.
        ref Entry? slot = ref s_entries[(int)((number ^ number >> 32) % Slots)];
        Entry? entry = slot;
        if (entry == null || entry.Number != number)
            slot = entry = new Entry(number, number.ToString(CultureInfo.InvariantCulture));
        return entry.Text;
    }

    public static string Of(int number) => number < 0 ? number.ToString(CultureInfo.InvariantCulture) : Of((ulong)number);
}
