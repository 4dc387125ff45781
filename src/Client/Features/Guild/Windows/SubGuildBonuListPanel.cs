/*
 * Lists the payments into the bonus pool, taken from the guild log. OnRole clears the rows and
 * requests the log, and ShowEntries keeps the entries of the right kind, splits their text at the
 * commas and hands the parts to GuildBonusRow.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The payments into the guild's bonus pool.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.BonuList, IsBox = true, NodePath = "SubPanels/BonuListPanel")]
public sealed class SubGuildBonuListPanel : GuildPage
{
    protected override void OnInit()
    {
        BindClosing();
        CreateRowPool<GuildBonusRow>(Need("BonusRow"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildLogCallBack.Add(this, ShowEntries);
        // This empties the list before the request, so that old rows don't stand there until the
        // answer comes.
        ShowEntries([]);
        GuildLife.OnLogicQueryGuildLog((int)GuildLogType.GUILD_LOG_GIVE_OUT_BONUS);
    }

    private void ShowEntries(List<GuildLogUnit> log)
    {
        if (!IsOpened)
            return;
        // The first part of an entry's text is the kind of bonus event as a number, so the enum
        // value is compared as text. Entries with fewer than four parts are dropped, because the
        // row reads parts 1 to 3. Reverse turns the order of the log around.
        string added = $"{(int)GuildLogBonusType.GUILD_LOG_BONUS_TYPE_ADD_BONUS}";
        (long Time, string[] Parts)[] entries = [.. log.Where(static entry => entry.type == GuildLogType.GUILD_LOG_GIVE_OUT_BONUS)
            .Select(static entry => (entry.time, entry.content.Split(',')))
            .Where(entry => entry.Item2.Length >= 4 && entry.Item2[0] == added).Reverse()];
        Need("Nothing").Active = entries.Length == 0;
        ShowRowsFromStart<GuildBonusRow>(Need<RecyclingList>("Entries"), entries.Length,
            (row, index) => row.Show(entries[index].Time, entries[index].Parts));
    }
}

/// <summary>A payment into the bonus pool.</summary>
[Layout("SubGuildBonuListPanel/BonusRow")]
public sealed class GuildBonusRow : SubPanelLogic
{
    /// <summary>
    /// The parts must number at least four, which ShowEntries checks. Part 0 is the kind and isn't
    /// shown; name, amount and reason follow.
    /// </summary>
    public void Show(long time, string[] parts)
    {
        Open();
        Need<Text>("Who").Content = Text.Escape(parts[1]);
        Need<Text>("When").Content = GuildLog.TimeOf(time);
        Need<Text>("Amount").Content = Text.Escape(parts[2]);
        BindText("Why", Text.Escape(parts[3]));
    }
}
