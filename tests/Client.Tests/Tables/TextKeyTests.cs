using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Quests;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

/// <summary>The game's texts by their keys. If a text is missing, the game shows its key.</summary>
public partial class TextKeyTests
{
    private static readonly TableSource s_tables = new(AuthoredTables.Content);

    /// <summary>The tables in which the game looks for a text.</summary>
    private static readonly Type[] s_texts =
        [typeof(NameStringData), typeof(SystemStringData), typeof(PropStringData), typeof(UiStringData), typeof(NpcTalkStringData)];

    /// <summary>Calls that only look in one table.</summary>
    private static readonly Dictionary<string, Type[]> s_tablesOfCalls = new()
    {
        ["GetUIString"] = [typeof(UiStringData)], ["GetSysString"] = [typeof(SystemStringData)],
        ["GetNameString"] = [typeof(NameStringData)], ["GetPropsString"] = [typeof(PropStringData)],
    };

    [Fact]
    public void AllTextsUsedInCodeExist() => Assert.Empty(
        from folder in (string[])["Client", "LocalServer"]
        from file in Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, "..", "src", folder),
            "*.cs", SearchOption.AllDirectories)
        from match in AskedText().Matches(File.ReadAllText(file))
        where !Has(s_tablesOfCalls.GetValueOrDefault(match.Groups["call"].Value, s_texts), match.Groups["key"].Value)
        select $"{Path.GetFileName(file)}: {match.Groups["key"].Value}");

    /// <summary>Names and descriptions of items are found by their ids.</summary>
    [Fact]
    public void AllItemsHaveANameAndADescription()
    {
        IEnumerable<ItemInfo> items = s_tables.Get<ItemClientData>().GetAll().Concat(s_tables.Get<JewelData>().GetAll())
            .Concat(s_tables.Get<EnchantingData>().GetAll())
            .Concat(s_tables.Get<BianstoneData>().GetAll());
        Assert.Empty(items.Where(static item => !Has([typeof(NameStringData)], item.strID)).Select(static item => item.strID));

        // Gems and souls are described by their attributes.
        Assert.Empty(s_tables.Get<ItemClientData>().GetAll()
            .Where(static item => !Has([typeof(PropStringData), typeof(UiStringData)], item.strID + "_desc"))
            .Select(static item => item.strID));
    }

    /// <summary>A goal with too many placeholders is shown with all its braces.</summary>
    [Fact]
    public void GoalsOfQuestsOnlyUseExistingPlaceholders() => Assert.Empty(
        from quest in s_tables.Get<TaskData>().GetAll()
        from text in s_tables.Get<TaskStringData>().GetAll()
        where text.Key == quest.SimpleDesc || text.Key.StartsWith(quest.SimpleDesc + "_", StringComparison.Ordinal)
        where text.Value.Contains(QuestEntry.HasDayCount(quest) ? "{4}" : "{3}", StringComparison.Ordinal)
        select text.Key);

    /// <summary>Otherwise the text would depend on the call.</summary>
    [Fact]
    public void EachKeyHasOneText() => Assert.Empty(
        s_texts.SelectMany(static table => ((TextData)s_tables.Get(table)).GetAll())
            .GroupBy(static text => text.Key)
            .Where(static texts => texts.DistinctBy(static text => text.Value).Count() > 1)
            .Select(static texts => texts.Key));

    /// <summary>BindText replaces a name that is also a key: a player called Yi would be shown as "00M".</summary>
    [Fact]
    public void NamesOfPlayersAreNotUsedAsKeys() => Assert.Empty(
        from file in Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, "..", "src", "Client"),
            "*.cs", SearchOption.AllDirectories)
        from match in BoundName().Matches(File.ReadAllText(file))
        select $"{Path.GetFileName(file)}: {match.Value}");

    private static bool Has(Type[] tables, string key) => Array.Exists(tables, table => s_tables.Get(table).HasKey(key));

    [GeneratedRegex("""TextManager\.(?<call>Get\w*String)\(\s*"(?<key>\w+)"[,)]|(?<call>BindText|BindTextFormat)\((?:Need<Text>\(\s*"[^"]+"\)|"[^"]+"),\s+"(?<key>\w+)"[,)]|(?<=[^.\w])(?<call>ShowNotice|ShowMessage|ShowTipText|ShowFailureText)\(\s*"(?<key>\w+)"[,)]|Notices\.(?<call>Show|Announce)\([\w.]+,\s+"(?<key>\w+)"[,)]|(?:Letters\.Send|Awards\.Give)\(.*?(?:\n.*?)??"(?<key>(?:guild_)?letter_\w+)"[,)]""")]
    private static partial Regex AskedText();

    [GeneratedRegex("""\bBindText\([^,;]*, (?:Engine\.Windows\.)?Text\.Escape\([\w.]*[nN]ame\)(?!, translate: false)""")]
    private static partial Regex BoundName();
}
