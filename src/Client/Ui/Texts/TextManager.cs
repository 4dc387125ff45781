using System.Diagnostics.CodeAnalysis;
using Orrin.Client.Resources;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Client.Ui;

/// <summary>Finds texts by key, except for those of quests and the quiz. If a key has no text, the key itself is shown.</summary>
public static class TextManager
{
    private const int WarmUpFontSize = 18;

    private static readonly Dictionary<string, string> s_nameStringDict = [];
    private static readonly Dictionary<string, string> s_uiStringDict = [];
    private static readonly Dictionary<string, string> s_systemStringDict = [];
    private static readonly Dictionary<string, string> s_propsStringDict = [];
    private static readonly Dictionary<string, string> s_npcTalkDict = [];

    private static readonly (string Asset, Dictionary<string, string> Texts)[] s_tables =
    [
        ("NameString", s_nameStringDict), ("UiString", s_uiStringDict), ("SystemString", s_systemStringDict),
        ("PropString", s_propsStringDict), ("NpcTalkString", s_npcTalkDict),
    ];

    /// <summary>Keys of units and attributes. As arguments they aren't looked up, since players can have such names.</summary>
    private static readonly string[] s_possibleNames = ["Wan", "Yi", "Day", "Hour", "Minute", "Second", "Str", "Sta", "Ing", "Dex"];

    private static readonly string[] s_nations = ["NATION_1", "NATION_2", "Nation1", "Nation2"];

    /// <summary>
    /// Loads the texts in the current language and then calls <paramref name="completeCallback"/>. If a table can't be loaded, it stays
    /// empty.
    /// </summary>
    public static void Init(Action? completeCallback)
    {
        clearAllData();
        int pending = s_tables.Length;
        foreach (var (asset, texts) in s_tables)
        {
            LoadTable(asset, rows =>
            {
                foreach (var row in rows)
                    texts[row.Key] = row.Value;
                if (--pending == 0)
                    completeCallback?.Invoke();
            });
        }
    }

    public static void clearAllData()
    {
        foreach (var (_, texts) in s_tables)
            texts.Clear();
    }

    /// <summary>Lets the widgets in windows look up their own keys and the pictures inside texts.</summary>
    public static void SetQueryString()
    {
        UIText.moQuery = GetString;
        Text.FindPicture = IconAtlases.FindPicture;
    }

    /// <summary>The text of a key, from any table of this class.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetString(string? key) =>
        Find(key, s_nameStringDict) ?? Find(key, s_systemStringDict) ?? Find(key, s_propsStringDict)
        ?? Find(key, s_uiStringDict) ?? GetNpcTalkString(key);

    /// <summary>
    /// The text of a key with its placeholders {0}, {1} and so on filled in. Arguments that are keys are replaced by their texts, inside
    /// the array <paramref name="args"/> itself. Placeholders stay as they are without arguments, and in texts that aren't from the
    /// interface or the system. With too few arguments, the result is empty.
    /// </summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetString(string? key, params object?[]? args)
    {
        if (Find(key, s_nameStringDict) is { } name)
            return name;
        if ((Find(key, s_uiStringDict) ?? Find(key, s_systemStringDict)) is { } format)
            return args is null or [] ? format : FormatText(key!, format, args);
        return Find(key, s_propsStringDict) ?? GetNpcTalkString(key);
    }

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetNameString(string? key) => Find(key, s_nameStringDict) ?? key;

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetUIString(string? key) => Find(key, s_uiStringDict) ?? key;

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetSysString(string? key) => Find(key, s_systemStringDict) ?? key;

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetPropsString(string? key) => Find(key, s_propsStringDict) ?? key;

    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetNpcTalkString(string? key) => Find(key, s_npcTalkDict) ?? key;

    /// <summary>The description of an item.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetItemDesc(string? key) => Find(key, s_propsStringDict) ?? GetUIString(key);

    public static bool HasNameString(string? key) => Find(key, s_nameStringDict) != null;

    public static bool HasUIString(string? key) => Find(key, s_uiStringDict) != null;

    public static bool HasSysString(string? key) => Find(key, s_systemStringDict) != null;

    public static IReadOnlyDictionary<string, string> GetAllNameString() => s_nameStringDict;

    /// <summary>Replaces the keys of nations in a server's text by their names.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? TranslateNation(string? value) =>
        value is null or "" ? value : s_nations.Aggregate(value, static (text, nation) => text.Replace(nation, GetString(nation)));

    /// <summary>Replaces "{#item}" in the middle of a text by the item's name, and "[n]" by a line break.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? TranslateItem(string? value)
    {
        if (value?.Split(["{#", "}"], StringSplitOptions.RemoveEmptyEntries) is [var before, var item, var after])
            value = before + GetString(item) + after;
        return value?.Replace("[n]", "\n");
    }

    /// <summary>Shortens a number that is given as a text.</summary>
    public static string ConvertInt(string? value) => UtilTools.ConvertNumber(UtilTools.IntParse(value));

    /// <summary>Looks up the most common Chinese characters early, because the first of them opens the system's fonts.</summary>
    public static void ExtendFond(Font? font)
    {
        if (font == null)
            return;
        LoadTable("NormalChinese", rows =>
        {
            foreach (char character in rows.SelectMany(row => row.Value))
                font.AdvanceOf(character, WarmUpFontSize);
        });
    }

    private static string? Find(string? key, Dictionary<string, string> texts) => key is null ? null : texts.GetValueOrDefault(key);

    private static void LoadTable(string asset, Action<TxtTemplate[]> onLoaded) =>
        ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, asset, loaded =>
        {
            onLoaded(loaded[0] is TextData table ? table.data : []);
            DestroyUtils.AssetDestroy(loaded[0]);
        }, LoadedWeight.Low, TYPERES.ETE_ACTION);

    private static string FormatText(string key, string format, object?[] args)
    {
        for (int i = 0; i < args.Length; i++)
        {
            if (!format.Contains($"{{{i}}}", StringComparison.Ordinal))
                continue;
            string text = args[i]?.ToString() ?? "";
            args[i] = s_possibleNames.Contains(text) ? text : GetString(text);
        }
        try
        {
            return UtilTools.FormatWith(format, args);
        }
        catch (FormatException error)
        {
            LogSystem.LogError(key, "-->", args.Length, "--->", error.Message);
            return "";
        }
    }
}
