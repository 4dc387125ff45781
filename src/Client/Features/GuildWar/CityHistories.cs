/*
 * Lists the past wars for a city, one copied row per war, from the history that the role's
 * GuildWars keeps. ShowHistoryList writes the time and the two guild names, then hands the row to
 * ShowResult, where a subclass adds either the outcome or the loot. OnInit creates the row copies,
 * so it has to run before the list is shown.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The last wars for a city with their times and guilds. Each kind of war shows its own results.</summary>
public abstract class CityHistoryPanel : PanelLogic
{
    private NodeCopies? _rows;

    protected IReadOnlyList<Node> Rows => _rows!.All;

    public void ShowHistoryList()
    {
        var wars = ObjectManager.mRole!.Get<GuildWars>().m_dictPlunderHistoryData;
        Need("None").Active = wars.Count == 0;
        _rows!.Show(wars, (row, war) =>
        {
            TextIn(row, "Time").Content = war.time_plunder;
            // Escaped so that markup inside a guild's name shows as plain characters instead of
            // formatting the row.
            TextIn(row, "Attacker").Content = Text.Escape(war.guildPlunder);
            TextIn(row, "Defender").Content = Text.Escape(war.guildPlundered);
            ShowResult(row, war);
        });
    }

    protected override void OnInit()
    {
        _rows = new(Need("Row"));
        BindButton("CloseBtn", HideSelf);
    }

    protected abstract void ShowResult(Node row, CCityPlunderHistoryData war);

    protected static Text TextIn(Node row, string name) => row.FindChild(name)!.GetComponent<Text>()!;
}

/// <summary>The winners of the last wars for a city.</summary>
public sealed class OccupyHistoryPanel : CityHistoryPanel
{
    protected override void ShowResult(Node row, CCityPlunderHistoryData war)
    {
        // A result fills one column and blanks the other: 2 puts BattleResultType_2 in Won, 5 puts
        // BattleResultType_5 in Held, and 0, still undecided, leaves both blank.
        TextIn(row, "Won").Content = war.result_plunder is >= 1 and <= 3
            ? TextManager.GetString($"BattleResultType_{war.result_plunder}")
            : "";
        TextIn(row, "Held").Content = war.result_plunder is >= 4 and <= 6
            ? TextManager.GetString($"BattleResultType_{war.result_plunder}")
            : "";
    }
}

/// <summary>What was taken in the last raids on a city.</summary>
public sealed class PlunderHistoryPanel : CityHistoryPanel
{
    protected override void OnClose(bool forceClose)
    {
        foreach (var row in Rows)
            AwardCells.Recycle(row.FindChild("Loot")!);
    }

    protected override void ShowResult(Node row, CCityPlunderHistoryData war)
    {
        Node loot = row.FindChild("Loot")!;
        // The code below only adds cells, so a row that is filled again would keep its old loot
        // without this.
        AwardCells.Recycle(loot);
        AwardManager.GetMiBaoInfo(war.strMibao, out int type, out int count);
        // The items to draw come from the table's first row; without one, the row gets no cells.
        if (TemplateManager.GetTemplateData<GuildItemsData>()?.GetAll().FirstOrDefault() is { } items)
        {
            if (war.numMoneyCanPlunder > 0)
                UIManager.CreateNormalItem(UtilsProp.GetItemInfo(items.GuildMoney, 0), war.numMoneyCanPlunder, tip: true).OrNull()?.AddTo(
                    loot);
            // Type 1 picks the first rare item, any other type the second.
            if (count > 0)
                UIManager.CreateNormalItem(UtilsProp.GetItemInfo(type == 1 ? items.RareItem_1 : items.RareItem_2, 0), count, tip: true)
                    .OrNull()?.AddTo(loot);
        }
        TextIn(row, "Nothing").Content = war.numMoneyCanPlunder == 0 && count == 0 ? TextManager.GetUIString("PlunderHistoryNoGet") : "";
    }
}
