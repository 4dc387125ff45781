using System.Globalization;

namespace Orrin.Client.Features;

/// <summary>
/// The codes of trade categories. A code starts with the digits of an item class. For each level of the class, the digits of an option
/// follow.
/// </summary>
public static class AuctionCodes
{
    /// <summary>The codes of a class. The end isn't included.</summary>
    public static (long From, long To) RangeOf(FClassify group)
    {
        return (CodeOf(static level => level.begin), CodeOf(static level => level.begin + (level.count * level.increase) - 1) + 1);

        long CodeOf(Func<Child, int> option) => UtilTools.LongParse(group.sign + string.Concat(
            group.childs.Select(level => option(level).ToString($"D{level.numCount}", CultureInfo.InvariantCulture))));
    }

    /// <summary>The name of a code within its class, such as "Helmets, Vanguards"; empty for a code of another class.</summary>
    public static string NameOf(FClassify group, long code)
    {
        string digits = $"{code}";
        if (!digits.StartsWith(group.sign, StringComparison.Ordinal)
            || digits.Length != group.sign.Length + group.childs.Sum(static level => level.numCount))
            return "";
        int position = group.sign.Length;
        var names = new List<string>();
        foreach (var level in group.childs)
        {
            int option = (UtilTools.IntParse(digits.Substring(position, level.numCount)) - level.begin) / Math.Max(level.increase, 1);
            names.Add((TextManager.GetNameString($"{level.str}{option + 1}") ?? "").Split(',')[0]);
            position += level.numCount;
        }
        return string.Join(", ", names);
    }
}
