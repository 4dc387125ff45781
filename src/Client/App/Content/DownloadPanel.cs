using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.Framework.Objects;

namespace Orrin.Client.App;

/// <summary>Shows how the download of further content goes, and gives the reward for it. Made small, only a button with the progress remains.</summary>
public sealed class DownloadPanel : PanelLogic
{
    private Node panelGo = null!;
    private Node progressPart = null!;
    private Node awartItemsParent = null!;
    private Node itemGo = null!;
    private Button btnDownLoadProgress = null!;
    private Button btnFunc1 = null!;
    private Button btnFunc2 = null!;

    private static bool IsAwardTaken => ObjectManager.mRole?.mDataObject?.QueryPropInt(ObjPropDefine.DlcAward, out int taken) == true && taken != 0;

    /// <summary>Opens the window, or only its small button.</summary>
    public static void Show(bool maxsize)
    {
        if (UIManager.GetPanelScript<DownloadPanel>() is { } window)
            window.MinimizePanel(!maxsize);
        else
            UIManager.CreatePanel<DownloadPanel>(true, maxsize);
    }

    public void MinimizePanel(bool b)
    {
        panelGo.Active = !b;
        btnDownLoadProgress.Node.Active = b;
    }

    protected override void OnInit()
    {
        panelGo = Need("SelectModule");
        progressPart = Need("SelectModule/Progress");
        awartItemsParent = Need("AwardContainer");
        itemGo = Need("AwardItem");
        btnDownLoadProgress = Need<Button>("DownloadBtn");
        btnFunc1 = Need<Button>("PauseBtn");
        btnFunc2 = Need<Button>("ContinueBtn");
        itemGo.Active = false;
        BindButton(btnDownLoadProgress, OnClickDownLoadBtn);
        BindButton(Need<Button>("CloseBtn"), OnClickCloseBtn);
    }

    /// <param name="showParams">Whether it opens large; without it, small.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        if (DLCManager.IsClientDLCCompleted())
        {
            HideSelf();
            return;
        }

        DLCManager.onDLCProcess += OnDownLoadProgress;
        DLCManager.onDLCFinish += OnDLCDownLoadFinish;
        DLCManager.onDLCStateChange += OnDLCStateChange;
        PlatformUtils.onNetworkReachabilityChange += OnDLCStateChange;
        BindPropManager.BindProp(ObjectManager.mRole, ObjPropDefine.DlcAward, OnDLCAwardStateChange, FirstCall: false);
        GenerateAwardItems();
        SetBtnPosition();
        ShowStage();
        MinimizePanel(showParams is not [true]);
    }

    protected override void OnClose(bool forceClose)
    {
        DLCManager.onDLCProcess -= OnDownLoadProgress;
        DLCManager.onDLCFinish -= OnDLCDownLoadFinish;
        DLCManager.onDLCStateChange -= OnDLCStateChange;
        PlatformUtils.onNetworkReachabilityChange -= OnDLCStateChange;
        BindPropManager.UnBindProp(ObjectManager.mRole, ObjPropDefine.DlcAward, OnDLCAwardStateChange);
        foreach (var cell in awartItemsParent.Children)
        {
            if (cell.GetComponent<NormalItem>() != null)
                UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell);
            else
                cell.Destroy();
        }
    }

    private void ShowStage()
    {
        DLCManager.GetCurrentDLCProcess(out int level, out float done, out float all);
        bool isComplete = DLCManager.IsClientDLCCompleted();
        if (isComplete)
            ShowAwardPart();
        else if (DLCManager.dlcState == DLC_STATE.DOWNLOADING)
            ShowDownStage(all);
        else
            ShowTipsStage(all);
        Need("DownloadBtn/DownloadAwardBtn").Active = isComplete;
        Need("DownloadBtn/Progress").Active = !isComplete;
        OnDownLoadProgress(level, done, all);
    }

    private void ShowTipsStage(float size)
    {
        Present("DownloadPanel_Desc02", Say("DownLoadPanelNoWifi", size), ("DownLoadPanelDealyDownLoad", () => MinimizePanel(true)),
            ("DownLoadPanelStartDownLoad", StartDownLoad));
        progressPart.Active = false;
    }

    /// <summary>Only who pays for what he loads is asked whether it may go on.</summary>
    private void ShowDownStage(float size)
    {
        string tip = Say("DownLoadPanelNormal", size);
        if (PlatformUtils.networkReachability == NetworkReachability.ReachableViaCarrierDataNetwork)
            Present("DownloadPanel_Desc01", tip, ("DownLoadPanelPauseDownLoad", DLCManager.CancelUpdate), ("DownLoadPanelContinueDownLoad", StartDownLoad));
        else
            Present("DownloadPanel_Desc01", tip);
    }

    private void ShowAwardPart()
    {
        if (ObjectManager.mRole == null)
            Present("DownLoadPanelGetAward", "DownLoadPanelGetAwardTip1", ("DownLoadPanelComfirm", HideSelf));
        else
            Present("DownLoadPanelGetAward", "DownLoadPanelGetAwardTip", ("DownLoadPanelGetAward", () => MessageHandler.OnLogicGetDLCAward()));
    }

    private static string Say(string text, float megaBytes) => string.Format(TextManager.GetUIString(text), megaBytes.ToString("0.0"));

    private void Present(string title, string tip, params ReadOnlySpan<(string Label, Action Action)> choices)
    {
        BindText("SelectModule/Title", title, isPath: true);
        BindText("Desc", tip);
        progressPart.Active = true;
        ReadOnlySpan<Button> buttons = [btnFunc1, btnFunc2];
        for (int i = 0; i < buttons.Length; i++)
        {
            buttons[i].Node.Active = i < choices.Length;
            if (i >= choices.Length)
                continue;
            BindText(buttons[i].Node.GetComponentBelow<Text>(), choices[i].Label);
            BindButton(buttons[i], choices[i].Action);
        }
    }

    private void GenerateAwardItems()
    {
        Need("Get").Active = IsAwardTaken;
        foreach (string award in GameConfigManager.GetStrVal("DLCAward").Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (award.Split(':') is not [var id, var count])
                continue;
            var item = UtilsProp.GetItemInfo(id, 0);
            if (ObjectManager.mRole != null && UIManager.CreateNormalItem(item, UtilTools.IntParse(count), tip: true).OrNull() is { } cell)
                cell.Node.SetParent(awartItemsParent);
            else
                ShowPlainItem(item?.strPhoto, count);
        }
    }

    /// <summary>Outside the world there are no item cells yet.</summary>
    private void ShowPlainItem(string? picture, string count)
    {
        var cell = itemGo.Copy(awartItemsParent);
        cell.Active = true;
        cell.FindChild("ItemCount")!.GetComponent<Text>()!.Content = count;
        if (picture != null)
            BindImage(cell.FindChild("ItemPic")!.GetComponent<Image>(), ResourceDefine.IconItemPath + picture);
    }

    /// <summary>The role choice has a place of its own for the small button.</summary>
    private void SetBtnPosition()
    {
        if (UIManager.GetPanelScript<ChooseRolePanel>() is { } choice)
            btnDownLoadProgress.Node.Position = choice.GetDownLoadPos();
    }

    private void StartDownLoad()
    {
        int level = ObjectManager.mRole?.mLevel ?? ChooseRolePanel.GetCurrentChooseRole()?.iRoleLevel ?? -1;
        if (level < 0 || DLCManager.dlcState == DLC_STATE.DOWNLOADING)
            return;
        DLCManager.CleanDLCState(UserNetworkAuthorization.Cellular);
        DLCManager.CheckAndUpdate(level);
    }

    private void OnClickDownLoadBtn()
    {
        ShowStage();
        MinimizePanel(false);
    }

    private void OnClickCloseBtn()
    {
        if (DLCManager.IsClientDLCCompleted() && ObjectManager.mRole == null)
            HideSelf();
        else
            MinimizePanel(true);
    }

    /// <summary>Sizes are megabytes.</summary>
    private void OnDownLoadProgress(int level, float finish, float totle)
    {
        if (level < 0 || finish >= totle)
            return;
        Need<Text>("Value").Content = $"{finish:N}/{totle:N}";
        float share = finish / totle;
        Need<Slider>("SelectModule/Progress/Slider").Value = Need<Slider>("DownloadBtn/Progress/Slider").Value = share;
        Need<Text>("Num").Content = $"{share * 100:F1}";
    }

    private void OnDLCStateChange()
    {
        // Between two levels there is nothing to say.
        if (DLCManager.dlcState != DLC_STATE.STOP)
            ShowStage();
    }

    private void OnDLCDownLoadFinish(int level)
    {
        if (!DLCManager.IsClientDLCCompleted())
            return;
        if (IsAwardTaken)
            HideSelf();
        else
            ShowStage();
    }

    private void OnDLCAwardStateChange(IGameSceneObject? role)
    {
        if (IsAwardTaken && DLCManager.IsClientDLCCompleted())
            HideSelf();
    }
}
