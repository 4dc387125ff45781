using System.Globalization;

namespace Orrin.Client.Features;

/// <summary>
/// Trade categories are numbers that say what something is: first the digits of its class, then those of an option for
/// each level of the class.
/// </summary>
public static class AuctionCodes
{
    /// <summary>From the first option of each level of a class to one beyond the last.</summary>
    public static (long From, long To) RangeOf(FClassify group)
    {
        return (CodeOf(static level => level.begin), CodeOf(static level => level.begin + (level.count * level.increase) - 1) + 1);

        long CodeOf(Func<Child, int> option) => UtilTools.LongParse(group.sign + string.Concat(
            group.childs.Select(level => option(level).ToString($"D{level.numCount}", CultureInfo.InvariantCulture))));
    }

    /// <summary>What a code stands for in its class, such as "Helmets, Vanguards"; empty for one of another class.</summary>
    public static string NameOf(FClassify group, long code)
    {
        string digits = $"{code}";
        if (!digits.StartsWith(group.sign, StringComparison.Ordinal)
            || digits.Length != group.sign.Length + group.childs.Sum(static level => level.numCount))
            return "";
        int at = group.sign.Length;
        var names = new List<string>();
        foreach (var level in group.childs)
        {
            int option = (UtilTools.IntParse(digits.Substring(at, level.numCount)) - level.begin) / Math.Max(level.increase, 1);
            names.Add((TextManager.GetNameString($"{level.str}{option + 1}") ?? "").Split(',')[0]);
            at += level.numCount;
        }
        return string.Join(", ", names);
    }
}
