/*
 * Lists the guild's log lines under one tab per log type. OnInit builds the row pool and the tabs,
 * and OnRole subscribes, asks for the log and draws what is held so far. The answer reaches
 * SetEntries, which stores it; a click on a tab changes the type. Both paths end in Choose, which
 * filters the stored entries again without a new request.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The guild's log, the latest entries first.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Log, "GuildTabEvent", Order = 2, TabName = "TabEvent")]
public sealed class SubGuildLogPanel : GuildPage
{
    private List<GuildLogUnit> _entries = [];
    private LogType _chosen = LogType.All;

    /// <summary>
    /// The numeric order matters: the loops run from Normal up to but not including None, which
    /// gives five tabs. The names matter too, as they become node names and the ends of the text
    /// keys, such as GuildLog_Battle.
    /// </summary>
    public enum LogType
    {
        Normal = 0,
        Battle = 1,
        Member = 2,
        Donate = 3,
        All = 4,
        None = 5,
    }

    protected internal override bool IsAvailable(CRoleObject role) => role.IsJionGuild();

    protected override void OnInit()
    {
        CreateRowPool<GuildLogRow>(Need("GuildLogItem"));
        for (var type = LogType.Normal; type < LogType.None; type++)
            AddTab(type);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Subscribing comes before the request, so the answer finds its listener.
        role.Get<GuildLife>().guildLogCallBack.Add(this, SetEntries);
        GuildLife.OnLogicQueryGuildLog(-1);
        Choose(_chosen);
    }

    protected override void OnHide() => (_entries, _chosen) = ([], LogType.All);

    /// <summary>
    /// The comma after the number keeps kinds apart: if the wanted number were 1, content starting
    /// with "12," would not match.
    /// </summary>
    internal static bool Fits(GuildLogUnit entry, LogType tab) => tab switch
    {
        LogType.Normal => entry.type is not (GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM or GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM
            or GuildLogType.GUILD_LOG_GUILD_BATTLE or GuildLogType.GUILD_LOG_MEMBER_EVENT),
        LogType.Battle => entry.type == GuildLogType.GUILD_LOG_GUILD_BATTLE,
        LogType.Member => entry.type == GuildLogType.GUILD_LOG_MEMBER_EVENT,
        LogType.Donate => entry.type == GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM
            && entry.content.StartsWith($"{(int)GuildLogNumType.GUILD_NUM_CHANGE_DONATE},"),
        _ => true,
    };

    private void SetEntries(List<GuildLogUnit> entries)
    {
        // An answer that arrives after the page was closed is dropped, so it can't refill what
        // OnHide emptied.
        if (!IsOpened)
            return;
        _entries = entries;
        Choose(_chosen);
    }

    private void AddTab(LogType type)
    {
        Node tab = Need("Tab").Copy(Need("Tabs"));
        (tab.Name, tab.Active) = ($"{type}", true);
        tab.FindChild("Text")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"GuildLog_{type}");
        BindButton(tab.GetComponent<Button>(), () => Choose(type), soundIndex: TabSound);
    }

    private void Choose(LogType type)
    {
        _chosen = type;
        for (var tab = LogType.Normal; tab < LogType.None; tab++)
            Need("Tabs").Find($"{tab}")!.GetComponent<Button>()!.IsChosen = tab == type;
        // Lines that parse to an empty string are dropped before counting, so the row count and
        // the "Nothing" sign follow the lines shown and not the entries received.
        string[] lines =
            [.. _entries.Where(entry => Fits(entry, type)).Reverse().Select(GuildLog.ParseLogUnit).Where(static line => line.Length > 0)];
        Need("Nothing").Active = lines.Length == 0;
        ShowRowsFromStart<GuildLogRow>(Need<RecyclingList>("List"), lines.Length, (row, index) => row.Show(lines[index]));
    }
}

[Layout("SubGuildLogPanel/GuildLogItem")]
public sealed class GuildLogRow : SubPanelLogic
{
    public void Show(string line)
    {
        Open();
        Need<Text>("Line").Content = line;
    }
}
