using System.Diagnostics.CodeAnalysis;
using Orrin.Client.Resources;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Client.Ui;

/// <summary>The game's texts by key. A key without a text shows itself.</summary>
public static class TextManager
{
    private const int WarmUpSize = 18;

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

    private static readonly string[] s_nations = ["NATION_1", "NATION_2", "Nation1", "Nation2"];

    /// <summary>
    /// Loads the texts of the game's language anew, and calls back when the last answer is there. Tables that can't be loaded stay empty.
    /// </summary>
    public static void Init(Action? completeCallback)
    {
        clearAllData();
        int awaited = s_tables.Length;
        foreach (var (asset, texts) in s_tables)
        {
            LoadTable(asset, rows =>
            {
                foreach (var row in rows)
                    texts[row.Key] = row.Value;
                if (--awaited == 0)
                    completeCallback?.Invoke();
            });
        }
    }

    public static void clearAllData()
    {
        foreach (var (_, texts) in s_tables)
            texts.Clear();
    }

    /// <summary>Lets the widgets of windows find the texts of their keys and the pictures that texts name.</summary>
    public static void SetQueryString()
    {
        UIText.moQuery = GetString;
        Text.FindPicture = IconAtlases.FindPicture;
    }

    /// <summary>The text of a key from whichever table has it.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetString(string? key) =>
        Find(key, s_nameStringDict) ?? Find(key, s_systemStringDict) ?? Find(key, s_propsStringDict)
        ?? Find(key, s_uiStringDict) ?? GetNpcTalkString(key);

    /// <summary>
    /// The text of a key with {0}, {1} … filled in; arguments that are keys themselves are translated first, inside
    /// <paramref name="args"/>. Only texts of the interface and the system have such places, others come back as they are. A text that asks
    /// for more than there is gives an empty one.
    /// </summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetString(string? key, params object?[]? args)
    {
        if (Find(key, s_nameStringDict) is { } name)
            return name;
        if ((Find(key, s_uiStringDict) ?? Find(key, s_systemStringDict)) is { } format)
            return args is null or [] ? format : Fill(key!, format, args);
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

    /// <summary>What a thing is good for.</summary>
    [return: NotNullIfNotNull(nameof(key))]
    public static string? GetItemDesc(string? key) => Find(key, s_propsStringDict) ?? GetUIString(key);

    public static bool HasNameString(string? key) => Find(key, s_nameStringDict) != null;

    public static bool HasUIString(string? key) => Find(key, s_uiStringDict) != null;

    public static bool HasSysString(string? key) => Find(key, s_systemStringDict) != null;

    public static IReadOnlyDictionary<string, string> GetAllNameString() => s_nameStringDict;

    /// <summary>Puts the names of the nations into a text of the server.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? TranslateNation(string? value) =>
        value is null or "" ? value : s_nations.Aggregate(value, static (text, nation) => text.Replace(nation, GetString(nation)));

    /// <summary>Puts the name of the one "{#item}" inside a text there, and breaks lines at "[n]".</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? TranslateItem(string? value)
    {
        if (value?.Split(["{#", "}"], StringSplitOptions.RemoveEmptyEntries) is [var before, var item, var after])
            value = before + GetString(item) + after;
        return value?.Replace("[n]", "\n");
    }

    /// <summary>The number in a text in its short form.</summary>
    public static string ConvertInt(string? value) => UtilTools.ConvertNumber(UtilTools.IntParse(value));

    /// <summary>Looks the usual characters up, which opens the system's fonts, before texts need them.</summary>
    public static void ExtendFond(Font? font)
    {
        if (font == null)
            return;
        LoadTable("NormalChinese", rows =>
        {
            foreach (char character in rows.SelectMany(row => row.Value))
                font.AdvanceOf(character, WarmUpSize);
        });
    }

    private static string? Find(string? key, Dictionary<string, string> texts) => key is null ? null : texts.GetValueOrDefault(key);

    private static void LoadTable(string asset, Action<TxtTemplate[]> answer) =>
        ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, asset, loaded =>
        {
            answer(loaded[0] is TextData table ? table.data : []);
            DestroyUtils.AssetDestroy(loaded[0]);
        }, LoadedWeight.Low, TYPERES.ETE_ACTION);

    private static string Fill(string key, string format, object?[] args)
    {
        for (int i = 0; i < args.Length; i++)
            if (format.Contains($"{{{i}}}", StringComparison.Ordinal))
                args[i] = GetString(args[i]?.ToString() ?? "");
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
