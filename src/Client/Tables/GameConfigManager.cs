using System.Globalization;

namespace Orrin.Client.Tables;

/// <summary>
/// Reads the game's named constants. If the table or the name is missing, or the value has another type, the result is 0, false or an empty
/// text.
/// </summary>
public static class GameConfigManager
{
    private static readonly Dictionary<string, IReadOnlyList<string>> s_textLists = [];
    private static readonly Dictionary<string, IReadOnlyList<int>> s_numberLists = [];

    /// <summary>The names of all post effects. The next lists have those that are on by default, and those of each quality.</summary>
    public static IReadOnlyList<string> postEffectsForAll => Texts("PostEffect_All");
    public static IReadOnlyList<string> postEffectsForDefaultOn => Texts("PostEffect_AtPrefab");
    public static IReadOnlyList<string> postEffectsForSuperLow => Texts("Quality_PostEffect_SuperLow");
    public static IReadOnlyList<string> postEffectsForLow => Texts("Quality_PostEffect_Low");
    public static IReadOnlyList<string> postEffectsForMiddle => Texts("Quality_PostEffect_Middle");
    public static IReadOnlyList<string> postEffectsForHigh => Texts("Quality_PostEffect_High");

    /// <summary>The function buttons that dungeons show.</summary>
    public static IReadOnlyList<int> needFuncBtnsForSecret => Numbers("SecretOpenFuncBtns");

    /// <summary>The function buttons that battles, arenas and challenges of enemies show.</summary>
    public static IReadOnlyList<int> defaultOpenFuncBtns => Numbers("DefaultOpenFuncBtns");
    public static IReadOnlyList<int> newComerScene => Numbers("NewComerScene");
    public static IReadOnlyList<int> outSideScene => Numbers("OutSideScene");

    public static string GetStrVal(string? id) =>
        TemplateManager.GetTemplateData<GameConfigData>()?.Find(id)?.Value ?? "";

    public static string GetConfigDataById(string? id) => GetStrVal(id);

    public static int GetIntVal(string? id) => Parse<int>(GetStrVal(id), NumberStyles.Integer);

    public static long GetLongVal(string? id) => Parse<long>(GetStrVal(id), NumberStyles.Integer);

    public static float GetFloatVal(string? id) => Parse<float>(GetStrVal(id), NumberStyles.Float);

    public static double GetDoubleVal(string? id) => Parse<double>(GetStrVal(id), NumberStyles.Float);

    public static bool GetBoolVal(string? id) => GetStrVal(id).Equals("true", StringComparison.OrdinalIgnoreCase);

    /// <summary>The partner's item that the player gets for signing in during a month, or null.</summary>
    public static string? GetSignGetPet(int month) => PairsOf("SignGetPet").FirstOrDefault(pair => pair.Number == month).Text;

    /// <summary>The cutscene for a career's first equipment; 0 for none.</summary>
    public static int GetEquipCG(int carrer) =>
        TemplateUtilTools.IntParse(PairsOf("FirstEquipCG").FirstOrDefault(pair => pair.Number == carrer).Text);

    /// <summary>Adds the entries of a constant that is a list of texts, separated by commas.</summary>
    public static void ParseElementValueForString(string key, List<string> elementList)
    {
        if (GetStrVal(key) is { Length: > 0 } value)
            elementList.AddRange(value.Split(','));
    }

    /// <summary>Adds the entries of a constant that is a list of numbers, separated by commas.</summary>
    public static void ParseElementValueForInt(string key, List<int> elementList)
    {
        if (GetStrVal(key) is { Length: > 0 } value)
            elementList.AddRange(value.Split(',').Select(part => TemplateUtilTools.IntParse(part)));
    }

    private static IReadOnlyList<string> Texts(string key) => GetCached(s_textLists, key, ParseElementValueForString);

    private static IReadOnlyList<int> Numbers(string key) => GetCached(s_numberLists, key, ParseElementValueForInt);

    /// <summary>Some lists are read often, so they are cached once the table has loaded.</summary>
    private static IReadOnlyList<T> GetCached<T>(Dictionary<string, IReadOnlyList<T>> cache, string key, Action<string, List<T>> read)
    {
        if (cache.TryGetValue(key, out var list))
            return list;

        var elements = new List<T>();
        read(key, elements);
        if (TemplateManager.GetTemplateData<GameConfigData>() is not null)
            cache.Add(key, elements);
        return elements;
    }

    private static IEnumerable<(int Number, string Text)> PairsOf(string key) =>
        from pair in GetStrVal(key).Split(',')
        let parts = pair.Split(':')
        where parts.Length > 1
        select (TemplateUtilTools.IntParse(parts[0]), parts[1]);

    private static T Parse<T>(string text, NumberStyles styles) where T : struct, System.Numerics.INumber<T> =>
        T.TryParse(text, styles, CultureInfo.InvariantCulture, out T number) ? number : default;
}
