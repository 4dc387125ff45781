using System.IO;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// Reads the receipt that a purchase has stored on the device. After the first line it has six lines "key=value". The last value may have
/// several lines.
/// </summary>
public static class FillOrderUtils
{
    private const int SerialLine = 5;

    private static readonly List<string> s_stringList = [];

    public record AppBillInfo(
        string account = "", string playerName = "", string serverId = "", string productId = "", string orderId = "", string serial = "");

    /// <summary>False if there is no such file.</summary>
    public static bool Init(string path)
    {
        s_stringList.Clear();
        if (!File.Exists(path))
            return false;
        s_stringList.AddRange(File.ReadLines(path).Skip(1));
        return true;
    }

    /// <summary>The content of the receipt. Missing values are empty.</summary>
    public static AppBillInfo GetAppBillInfo()
    {
        string serial = ValueAt(SerialLine) + string.Concat(s_stringList.Skip(SerialLine + 1).Select(static line => line.Trim('\t')));
        return new(ValueAt(0), ValueAt(1), ValueAt(2), ValueAt(3), ValueAt(4), serial.Replace(" ", ""));
    }

    /// <summary>A value ends at a second "=", but the last one, the serial, can itself end with "=".</summary>
    private static string ValueAt(int line) =>
        s_stringList.ElementAtOrDefault(line)?.Split('=', line == SerialLine ? 2 : int.MaxValue).ElementAtOrDefault(1) ?? "";
}
