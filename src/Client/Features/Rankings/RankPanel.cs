using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Rankings;

/// <summary>Shows who leads each list, and where the player stands.</summary>
public sealed class RankPanel : PanelLogic
{
    private const string Tabs = nameof(RankTab);
    private const string Rows = nameof(RankCell);

    private List<RankInfo> _lists = [];
    private RankInfo? _chosen;

    /// <summary>Turns to the list that the server knows by this name.</summary>
    public void Turn(string rankName)
    {
        if (_lists.Find(list => list.RankName == rankName) is { } list)
            Choose(list);
    }

    protected override void OnInit()
    {
        UIManager.CreateUIPrefabPool<RankTab>(Tabs, Need("RankType"));
        UIManager.CreateUIPrefabPool<RankCell>(Rows, Need("RankPrefab"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Link", () => ObjectManager.mRole?.GotoLinkTarget(_chosen!.Link));
        _lists = [.. (TemplateManager.GetTemplateData<RankInfoData>()?.GetAll() ?? []).Where(list => list.Show == 1)];
    }

    protected override void OnRole(CRoleObject role) => Choose(_chosen ?? _lists[0]);

    protected override void OnClose(bool forceClose)
    {
        LoopScrollManager.Clear(Need<RecyclingList>("RankTypes"));
        LoopScrollManager.Clear(Need<RecyclingList>("ScrollView"));
        UIManager.DestroyPrefabPool(Tabs);
        UIManager.DestroyPrefabPool(Rows);
    }

    private void Choose(RankInfo list)
    {
        if (ObjectManager.mRole?.Get<RankLists>() is not { } ranks)
            return;
        _chosen = list;
        LoopScrollManager.Start<RankTab>(Need<RecyclingList>("RankTypes"), _lists.Count, Tabs, (tab, index) => tab.Show(_lists[index], _lists[index] == _chosen, Choose));
        BindText("ScoreTitle", TextManager.GetUIString(list.Title3));
        BindText("Link/Text", TextManager.GetUIString(list.UpBtnName));
        BindText("MyRankText", "");
        LoopScrollManager.Clear(Need<RecyclingList>("ScrollView"));
        ranks.AskOwn(list, own => IfChosen(list, () => BindText("MyRankText", own is [var row, ..] ? $"{row.Place}" : TextManager.GetUIString("RankPanel_NoRank"))));
        ranks.Ask(list, rows => IfChosen(list, () =>
            LoopScrollManager.Start<RankCell>(Need<RecyclingList>("ScrollView"), rows.Count, Rows, (cell, index) => cell.Show(rows[index]))));
    }

    /// <summary>An answer may come when the player has long turned to another list, or closed the window.</summary>
    private void IfChosen(RankInfo list, Action show)
    {
        if (this != null && _chosen == list)
            show();
    }
}

/// <summary>Leads to a list.</summary>
[Layout("RankPanel/RankType")]
public sealed class RankTab : SubPanelLogic
{
    public void Show(RankInfo list, bool isChosen, Action<RankInfo> choose)
    {
        Open();
        BindText("MainText", TextManager.GetUIString(list.Name));
        Need("MainSelected").Active = isChosen;
        BindButton(Need<Button>("MainBtn"), () => choose(list), isClear: true);
    }
}

/// <summary>One of the best.</summary>
[Layout("RankPanel/RankPrefab")]
public sealed class RankCell : SubPanelLogic
{
    public void Show(RankRow row)
    {
        Open();
        BindText("RankText", $"{row.Place}");
        BindText("Title1", Text.Escape(row.Name));
        BindText("Title2", TextManager.GetUIString($"CreateRole_Career_0{row.Job}"));
        BindText("Title3", $"{row.Score}");
        Need<UISprite>("MyHeadInfo/head").spriteName = UtilTools.GetSpriteName(row.Job, row.Sex);
        BindButton(Node.GetComponent<Button>()!, () => ThirdRolePanel.Show(row.Name), isClear: true);
    }
}
