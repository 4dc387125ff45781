using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The last wars for a city, and who has won.</summary>
public sealed class OccupyHistoryPanel : PanelLogic
{
    private NodeCopies? _rows;

    public void ShowHistoryList()
    {
        var wars = ObjectManager.mRole!.Get<GuildWars>().m_dictPlunderHistoryData;
        Need("None").Active = wars.Count == 0;
        _rows!.Show(wars, ShowListCallBack);
    }

    protected override void OnInit()
    {
        _rows = new(Need("Row"));
        BindButton("CloseBtn", HideSelf);
    }

    private static void ShowListCallBack(Node row, CCityPlunderHistoryData war)
    {
        Text TextIn(string name) => row.FindChild(name)!.GetComponent<Text>()!;
        (TextIn("Time").Content, TextIn("Attacker").Content, TextIn("Defender").Content) = (war.time_plunder, Text.Escape(war.guildPlunder), Text.Escape(war.guildPlundered));
        TextIn("Won").Content = war.result_plunder is >= 1 and <= 3 ? TextManager.GetString($"BattleResultType_{war.result_plunder}") : "";
        TextIn("Held").Content = war.result_plunder is >= 4 and <= 6 ? TextManager.GetString($"BattleResultType_{war.result_plunder}") : "";
    }
}

/// <summary>The last raids on a city, and what was taken.</summary>
public sealed class PlunderHistoryPanel : PanelLogic
{
    private NodeCopies? _rows;

    public void ShowHistoryList()
    {
        var wars = ObjectManager.mRole!.Get<GuildWars>().m_dictPlunderHistoryData;
        Need("None").Active = wars.Count == 0;
        _rows!.Show(wars, ShowListCallBack);
    }

    protected override void OnInit()
    {
        _rows = new(Need("Row"));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnClose(bool forceClose)
    {
        foreach (var row in _rows!.All)
            AwardCells.TakeBack(row.FindChild("Loot")!);
    }

    private static void ShowListCallBack(Node row, CCityPlunderHistoryData war)
    {
        Text TextIn(string name) => row.FindChild(name)!.GetComponent<Text>()!;
        (TextIn("Time").Content, TextIn("Attacker").Content, TextIn("Defender").Content) = (war.time_plunder, Text.Escape(war.guildPlunder), Text.Escape(war.guildPlundered));
        Node loot = row.FindChild("Loot")!;
        AwardCells.TakeBack(loot);
        AwardManager.GetMiBaoInfo(war.strMibao, out int type, out int count);
        if (TemplateManager.GetTemplateData<GuildItemsData>()?.GetAll().FirstOrDefault() is { } items)
        {
            if (war.numMoneyCanPlunder > 0)
                UIManager.CreateNormalItem(UtilsProp.GetItemInfo(items.GuildMoney, 0), war.numMoneyCanPlunder, tip: true).OrNull()?.AddTo(loot);
            if (count > 0)
                UIManager.CreateNormalItem(UtilsProp.GetItemInfo(type == 1 ? items.RareItem_1 : items.RareItem_2, 0), count, tip: true).OrNull()?.AddTo(loot);
        }
        TextIn("Nothing").Content = war.numMoneyCanPlunder == 0 && count == 0 ? TextManager.GetUIString("PlunderHistoryNoGet") : "";
    }
}
