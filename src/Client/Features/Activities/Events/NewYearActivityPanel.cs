/*
 * Lists the exchanges of the new-year event in copied rows and keeps them current while the window
 * is open. OnOpen fills the rows from the exchange table and listens to the bag, and OnClose ends
 * the listening and closes the rows. Answers from the server drive the rest: a list without the
 * event hides the window, and the event's details start the countdown.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The new-year event, in which players exchange collected items.</summary>
public sealed class NewYearActivityPanel : PanelLogic
{
    private const int NewYear = (int)DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR;
    private const int NewYearExchange = 1;

    private NodeCopies _rows = null!;

    protected override void OnInit()
    {
        _rows = new(Need("ExChangeItem"));
        BindButton("Root/BG/CloseBtn", HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        _rows.Show([.. (TemplateManager.GetTemplateData<ExchangeData>()?.GetAll() ?? []).Where(static row => row.Type == NewYearExchange)],
            (node, row) =>
            {
                // Init runs once for a node, when its component is added. A node that already has
                // the component only gets the new row through Open.
                if (node.GetComponent<ExChangeItem>() == null)
                    node.AddComponent<ExChangeItem>().Init();
                node.GetComponent<ExChangeItem>()!.Open(row);
            });
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnPackageUpdate);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Welfare>().GetActivityListCallBack.Add(this, OnList);
        role.Get<Welfare>().ShowActivityAwardCallBack.Add(this, ShowTime);
        Welfare.OnLogicRequestWelfareState(NewYear);
    }

    protected override void OnClose(bool forceClose)
    {
        // Pairs with the Add in OnOpen, which runs again at the next opening.
        Instance.Get<PackageDataView>()!.Changed.Remove(OnPackageUpdate);
        foreach (var row in _rows.All)
            row.GetComponent<ExChangeItem>()!.Close();
    }

    /// <summary>The event may end while the window is open.</summary>
    private void OnList(Welfare welfare)
    {
        if (welfare.Find(NewYear) == null)
            HideSelf();
    }

    private void ShowTime(WelfareInfo info)
    {
        if (info.ID == NewYear)
            CountDown.Start(Need<Text>("Time"), info.surplusTime, static left =>
                UtilTools.FormatWith(TextManager.GetUIString("NewYearActivityPanel_Time"), UtilTools.ChangeSecsToTime(left)));
    }

    /// <summary>
    /// Only a CHANAGE looks up the item in the slot, so that rows can refresh for that item. For
    /// other news, or if the slot yields no item, the name is null and the rows are told to refresh
    /// everything.
    /// </summary>
    private void OnPackageUpdate(BagChange news)
    {
        string? item = news.Type == UpdataType.CHANAGE
            ? Instance.Get<PackageDataView>()!.GetPackItemByIndex(news.Index)?.itemInfo?.strID
            : null;
        foreach (var row in _rows.All)
            row.GetComponent<ExChangeItem>()!.RefreshItem(item, all: item is null);
    }
}
