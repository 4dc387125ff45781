using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Quests;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

/// <summary>A key without a text shows itself, so a missing one would only be found by the player who reads it.</summary>
public partial class TextKeyTests
{
    private static readonly TableSource s_tables = new(AuthoredTables.Content);

    /// <summary>Where the game looks, in its order.</summary>
    private static readonly Type[] s_texts =
        [typeof(NameStringData), typeof(SystemStringData), typeof(PropStringData), typeof(UiStringData), typeof(NpcTalkStringData)];

    /// <summary>Calls that look into one table only.</summary>
    private static readonly Dictionary<string, Type[]> s_own = new()
    {
        ["GetUIString"] = [typeof(UiStringData)], ["GetSysString"] = [typeof(SystemStringData)],
        ["GetNameString"] = [typeof(NameStringData)], ["GetPropsString"] = [typeof(PropStringData)],
    };

    [Fact]
    public void EachTextThatCodeAsksForIsThere() => Assert.Empty(
        from folder in (string[])["Client", "LocalServer"]
        from file in Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, "..", "src", folder),
            "*.cs", SearchOption.AllDirectories)
        from match in AskedText().Matches(File.ReadAllText(file))
        where !Has(s_own.GetValueOrDefault(match.Groups["call"].Value, s_texts), match.Groups["key"].Value)
        select $"{Path.GetFileName(file)}: {match.Groups["key"].Value}");

    /// <summary>The names and words of things go by their ids.</summary>
    [Fact]
    public void EachThingHasANameAndADescription()
    {
        IEnumerable<ItemInfo> things = s_tables.Get<ItemClientData>().GetAll().Concat(s_tables.Get<JewelData>().GetAll())
            .Concat(s_tables.Get<EnchantingData>().GetAll())
            .Concat(s_tables.Get<BianstoneData>().GetAll());
        Assert.Empty(things.Where(static thing => !Has([typeof(NameStringData)], thing.strID)).Select(static thing => thing.strID));

        // What gems and souls are good for shows from their attributes.
        Assert.Empty(s_tables.Get<ItemClientData>().GetAll()
            .Where(static thing => !Has([typeof(PropStringData), typeof(UiStringData)], thing.strID + "_desc"))
            .Select(static thing => thing.strID));
    }

    /// <summary>A goal that asks for more than there is shows all its braces in the world.</summary>
    [Fact]
    public void AQuestsGoalAsksForNoMoreThanItsKindHas() => Assert.Empty(
        from quest in s_tables.Get<TaskData>().GetAll()
        from text in s_tables.Get<TaskStringData>().GetAll()
        where text.Key == quest.SimpleDesc || text.Key.StartsWith(quest.SimpleDesc + "_", StringComparison.Ordinal)
        where text.Value.Contains(QuestEntry.HasDayCount(quest) ? "{4}" : "{3}", StringComparison.Ordinal)
        select text.Key);

    /// <summary>Which of two texts shows would depend on who asks.</summary>
    [Fact]
    public void AKeyHasOneText() => Assert.Empty(
        s_texts.SelectMany(static table => ((TextData)s_tables.Get(table)).GetAll())
            .GroupBy(static text => text.Key)
            .Where(static texts => texts.DistinctBy(static text => text.Value).Count() > 1)
            .Select(static texts => texts.Key));

    private static bool Has(Type[] tables, string key) => Array.Exists(tables, table => s_tables.Get(table).HasKey(key));

    [GeneratedRegex("""TextManager\.(?<call>Get\w*String)\(\s*"(?<key>\w+)"[,)]|(?<call>BindText|BindTextFormat)\((?:Need<Text>\(\s*"[^"]+"\)|"[^"]+"),\s+"(?<key>\w+)"[,)]|(?<=[^.\w])(?<call>Tell|TellFailure)\(\s*"(?<key>\w+)"[,)]|Notices\.(?<call>Tell)\([\w.]+,\s+"(?<key>\w+)"[,)]|(?:Letters\.Send|Awards\.Give)\(.*?(?:\n.*?)??"(?<key>(?:guild_)?letter_\w+)"[,)]""")]
    private static partial Regex AskedText();
}
