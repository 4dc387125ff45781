using System.IO;
using System.Text.RegularExpressions;
using Orrin.Client.App;
using Orrin.Client.Features.Shop;
using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Util;

/// <summary>Value lists and other lists, file patterns, quitting the game, and checking a purchase.</summary>
public static partial class UtilTools
{
    public static void PrintVarlist(string title, ValueList list, bool flag)
    {
        if (!flag)
            return;
        var values = Enumerable.Range(0, list.GetCount()).Select(index => TextOf(list.GetValue(index)) ?? "unknown");
        LogSystem.LogWarning($"[{title} {DateTime.Now:T}]", string.Concat(values.Select(text => text + " | ")));
    }

    /// <summary>Appends copies of some values to another list. Raw data is left out.</summary>
    public static void CopyVarList(ValueList source, ValueList target, int start, int count)
    {
        int end = (int)Math.Min((long)start + count, source.GetCount());
        for (int i = Math.Max(start, 0); i < end; i++)
        {
            if (source.GetValue(i) is { } value && TextOf(value) != null)
                target.AddValue(value.Clone());
        }
    }

    /// <summary>The text of a value; "null" for raw data and outside the list.</summary>
    public static string GetVarList(ValueList list, int index) => TextOf(list.GetValue(index)) ?? "null";

    /// <summary>Calls back if all flags are set.</summary>
    public static void OnStringFileLoaded(Action? callback, int iTotal, bool[] flags)
    {
        if (flags.All(isLoaded => isLoaded))
            callback?.Invoke();
    }

    /// <summary>The same items in random order.</summary>
    public static List<T> GetRandomList<T>(List<T> list)
    {
        T[] items = [.. list];
        Random.Shared.Shuffle(items);
        return [.. items];
    }

    /// <summary>
    /// Finds paths below the program's folder by patterns, in which "*" stands for any text and "#" for text without "/". The part of a
    /// pattern before its first "*" or "#" must be a folder. Returns files if <paramref name="isFullPath"/> is true, and otherwise folders.
    /// A pattern without these characters is returned as a path, even if nothing is there.
    /// </summary>
    public static List<string> ProcessBuildList(string[] patterns, bool isFullPath)
    {
        var paths = new List<string>();
        foreach (string pattern in patterns)
        {
            int fixedLength = pattern.IndexOfAny(['*', '#']);
            string root = Path.Combine(AppContext.BaseDirectory, fixedLength < 0 ? pattern : pattern[..fixedLength]);
            if (fixedLength < 0)
                paths.Add(root.Replace('\\', '/'));
            else if (Directory.Exists(root))
                paths.AddRange(Entries(root, isFullPath).Where(path => Regex.IsMatch(path, ProcessWildcard(pattern))));
        }
        return paths;

        static IEnumerable<string> Entries(string root, bool files) =>
            (files
                ? Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories)
                : Directory.EnumerateDirectories(root, "*", SearchOption.AllDirectories)).Select(path => path.Replace('\\', '/'));
    }

    public static string[] ProcessBuildArray(string[] patterns) => [.. ProcessBuildList(patterns, isFullPath: false)];

    /// <summary>The regular expression for a path pattern.</summary>
    public static string ProcessWildcard(string pattern) => $".*/{pattern.Replace("#", "[^/]+").Replace("*", ".*")}$";

    /// <summary>Replaces each pattern by its regular expression.</summary>
    public static string[] ProcessWildcard(string[] patterns)
    {
        for (int i = 0; i < patterns.Length; i++)
            patterns[i] = ProcessWildcard(patterns[i]);
        return patterns;
    }

    /// <summary>Marks the start of the game as failed, so that it doesn't continue.</summary>
    public static void GameInitFailed() => Config.bGameInitFailed = true;

    public static void QuitGame() => World.Current.Quit();

    /// <summary>Sends a saved bill to the server, so that it checks the purchase again.</summary>
    public static void CheckAppBill(string path)
    {
        if (!FillOrderUtils.Init(path))
        {
            SystemText.ShowNoneSystemText(TextManager.GetString("sys_path_error"), isSystem: true);
            return;
        }

        var bill = FillOrderUtils.GetAppBillInfo();
        string command = string.Join(
            ' ', "apple_charge_resend", bill.playerName, bill.account, bill.serverId, bill.productId, bill.orderId, bill.serial);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GM_MULTIBYTE, command);
    }

    /// <summary>Null for types without a text.</summary>
    private static string? TextOf(Value? value) =>
        value?.ValueType is null or VarType.VT_NONE or > VarType.VT_OBJECT ? null : value.GetAndToString();
}
