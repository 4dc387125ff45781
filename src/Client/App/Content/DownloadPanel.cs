/*
 * Presents the state of DLCManager's download and lets the player pause it, resume it, put it off
 * or claim the award. Show opens the window or resizes the open one. OnOpen subscribes to
 * DLCManager, the network and the role's award property. A change of download state or network
 * leads to ShowStage, which asks DLCManager anew and picks one of three stages, each laid out by
 * ShowText. The window keeps no download state of its own, and HideWhenDone closes it once the
 * award is taken and all content is here.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>
/// Shows the progress of the content download, and gives the award for it. Minimised, only a small button remains.
/// </summary>
public sealed class DownloadPanel : PanelLogic
{
    private Node _panelGo = null!;
    private Text _textTitle = null!;
    private Text _textTipContent = null!;
    private Text _textCurProgress = null!;
    private Slider _sliderProgress = null!;
    /// <summary>
    /// Holds both the progress bar and the award list, so hiding it hides the two together.
    /// </summary>
    private Node _progressPart = null!;
    private Node _awardItemsParent = null!;
    private Node _itemGo = null!;
    private Button _btnDownLoadProgress = null!;
    private Text _smallPercent = null!;
    private Slider _smallSlider = null!;
    private Button _btnFunc1 = null!;
    private Button _btnFunc2 = null!;

    private static bool IsMetered => PlatformUtils.networkReachability == NetworkReachability.ReachableViaCarrierDataNetwork;

    /// <summary>
    /// False without a role, or when the property can't be read. That is why IsAwardDue has to
    /// check for a role as well.
    /// </summary>
    private static bool IsAwardTaken =>
        ObjectManager.mRole?.mDataObject?.QueryPropInt(ObjPropDefine.DlcAward, out int taken) == true && taken != 0;

    /// <summary>A player who completed the download before choosing a role gets the award in the world.</summary>
    private static bool IsAwardDue => DLCManager.HasDownloaded && ObjectManager.mRole != null && !IsAwardTaken;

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
        // OnOpen ends with a call of this method, so this is also what fills the window for the
        // first time.
        ShowStage();
        _panelGo.Active = !b;
        _btnDownLoadProgress.Node.Active = b;
        // The main window may be shown again later, and would cover this one.
        Node.GetComponent<Canvas>()!.Order = b ? UIFlag : UIFlag + 1;
    }

    protected override void OnInit()
    {
        _panelGo = Need("SelectModule");
        _textTitle = Need<Text>("SelectModule/Title/Text");
        _textTipContent = Need<Text>("SelectModule/BG/Up/Main/Desc");
        _progressPart = Need("SelectModule/BG/Mid");
        _textCurProgress = Need<Text>("SelectModule/BG/Mid/Progress/ProgressDesc/Value");
        _sliderProgress = Need<Slider>("SelectModule/BG/Mid/Progress/Image/Slider");
        _awardItemsParent = Need("SelectModule/BG/Mid/Award/Scroll View/Viewport/AwardContainer");
        _btnFunc1 = Need<Button>("SelectModule/BG/Down/PauseBtn");
        _btnFunc2 = Need<Button>("SelectModule/BG/Down/ContinueBtn");
        _btnDownLoadProgress = Need<Button>("DownloadBtn");
        _smallPercent = Need<Text>("DownloadBtn/Num");
        _smallSlider = Need<Slider>("DownloadBtn/Slider");
        _itemGo = Need("AwardItem");
        _itemGo.Active = false;
        BindButton(_btnDownLoadProgress, () => MinimizePanel(false));
        BindButton(Need<Button>("SelectModule/CloseBtn"), OnClickCloseBtn);
    }

    /// <param name="showParams">Whether the window opens at full size; minimised by default.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        // Leaves before anything is subscribed. With all content here and no role yet, no award is
        // due either, so the window can't be opened again until a role is in the world.
        if (DLCManager.IsClientDLCCompleted() && !IsAwardDue)
        {
            HideSelf();
            return;
        }

        DLCManager.onDLCProcess += OnDownLoadProgress;
        DLCManager.onDLCFinish += OnDLCDownLoadFinish;
        DLCManager.onDLCStateChange += ShowStage;
        PlatformUtils.onNetworkReachabilityChange.Add(this, OnNetworkChange);
        ObjectManager.mRole?.Changes(ObjPropDefine.DlcAward).Add(this, OnDLCAwardStateChange);
        GenerateAwardItems();
        StartRoutine(SetBtnPosition());
        // Only a single argument of true gives full size; no argument, or false, leaves the small
        // button.
        MinimizePanel(showParams is not [true]);
    }

    protected override void OnClose(bool forceClose)
    {
        DLCManager.onDLCProcess -= OnDownLoadProgress;
        DLCManager.onDLCFinish -= OnDLCDownLoadFinish;
        DLCManager.onDLCStateChange -= ShowStage;
        PlatformUtils.onNetworkReachabilityChange.Remove(OnNetworkChange);
        // The list can mix both kinds of cell: those from CreateNormalItem go back to their pool,
        // while the template copies made by ShowPlainItem are destroyed.
        foreach (var cell in _awardItemsParent.Children)
        {
            if (cell.GetComponent<NormalItem>() != null)
                UIManager.RecycleCommonUI<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem, cell);
            else
                cell.Destroy();
        }
    }

    /// <summary>
    /// The network decides which texts and buttons are shown, so the stage is laid out again even
    /// if the download hasn't changed.
    /// </summary>
    private void OnNetworkChange(NetworkReachability state) => ShowStage();

    /// <summary>Between the downloads of two levels, the previous state stays visible.</summary>
    private void ShowStage()
    {
        // Without a task the level is −1. If content is still missing, no stage is chosen below,
        // and OnDownLoadProgress ignores that level too.
        DLCManager.GetCurrentDLCProcess(out int level, out float done, out float all);
        bool isComplete = DLCManager.IsClientDLCCompleted();
        if (isComplete)
            ShowAwardPart();
        else if (DLCManager.dlcState == DLC_STATE.DOWNLOADING)
            ShowDownStage(all);
        else if (level >= 0)
            ShowTipsStage(all);
        Need("DownloadBtn/DownloadAwardBtn").Active = isComplete;
        _smallPercent.Node.Active = _smallSlider.Node.Active = Need("DownloadBtn/Arrow").Active = !isComplete;
        // Hides only the bar. The award list in the same part stays visible.
        Need("SelectModule/BG/Mid/Progress").Active = !isComplete;
        OnDownLoadProgress(level, done, all);
    }

    /// <summary>
    /// Shown for a task that exists but isn't downloading: it was paused, has failed, or
    /// DLCManager.MayStart held it back.
    /// </summary>
    private void ShowTipsStage(float size)
    {
        ShowText("DownloadPanel_Desc02", Format(IsMetered ? "DownLoadPanelNoWifi" : "DownLoadPanelBrokenOff", size),
            ("DownLoadPanelDealyDownLoad", () => MinimizePanel(true)),
            ("DownLoadPanelStartDownLoad", StartDownLoad));
        // Has to follow ShowText, which turns this part on for every stage.
        _progressPart.Active = false;
    }

    /// <summary>Only on a metered network can the player pause the download.</summary>
    private void ShowDownStage(float size)
    {
        string tip = Format("DownLoadPanelNormal", size);
        if (IsMetered)
            ShowText("DownloadPanel_Desc01", tip,
                ("DownLoadPanelPauseDownLoad", DLCManager.CancelUpdate), ("DownLoadPanelContinueDownLoad", StartDownLoad));
        else
            ShowText("DownloadPanel_Desc01", tip);
    }

    /// <summary>
    /// Without a role the only button closes the window, and the award can be claimed later in the
    /// world. With a role the button just sends the request; the window closes when the changed
    /// DlcAward property arrives.
    /// </summary>
    private void ShowAwardPart()
    {
        if (ObjectManager.mRole == null)
            ShowText("DownLoadPanelGetAward", "DownLoadPanelGetAwardTip1", ("DownLoadPanelComfirm", HideSelf));
        else
            ShowText("DownLoadPanelGetAward", "DownLoadPanelGetAwardTip",
                ("DownLoadPanelGetAward", () => MessageHandler.OnLogicGetDLCAward()));
    }

    /// <summary>
    /// Takes a text key but returns finished text, with the size to one decimal: 48 becomes 48.0.
    /// </summary>
    private static string Format(string text, float megaBytes) => string.Format(TextManager.GetUIString(text), megaBytes.ToString("0.0"));

    /// <summary>
    /// The first choice goes to _btnFunc1 and the second to _btnFunc2; further ones would be
    /// ignored. One choice hides the second button, and none hides the whole row.
    /// </summary>
    private void ShowText(string title, string tip, params ReadOnlySpan<(string Label, Action Action)> choices)
    {
        BindText(_textTitle, title);
        BindText(_textTipContent, tip);
        _progressPart.Active = true;
        Need("SelectModule/BG/Down").Active = choices.Length > 0;
        ReadOnlySpan<Button> buttons = [_btnFunc1, _btnFunc2];
        for (int i = 0; i < buttons.Length; i++)
        {
            buttons[i].Node.Active = i < choices.Length;
            if (i >= choices.Length)
                continue;
            BindText(buttons[i].Node.GetComponentBelow<Text>(includeInactive: true), choices[i].Label);
            BindButton(buttons[i], choices[i].Action);
        }
    }

    private void GenerateAwardItems()
    {
        Need("SelectModule/BG/Mid/Award/Get").Active = IsAwardTaken;
        // The value is a list of id:count pairs separated by commas. An entry without exactly two
        // parts is skipped, so "a:5,b" shows only item a with the count 5.
        foreach (string award in GameConfigManager.GetStrVal("DLCAward").Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (award.Split(':') is not [var id, var count])
                continue;
            var item = UtilsProp.GetItemInfo(id, 0);
            if (ObjectManager.mRole != null && UIManager.CreateNormalItem(item, UtilTools.IntParse(count), tip: true).OrNull() is { } cell)
                cell.AddTo(_awardItemsParent);
            else
                ShowPlainItem(item, count);
        }
    }

    /// <summary>Shows an item without its usual cell: no role is in the world yet, or the cells are still loading.</summary>
    private void ShowPlainItem(ItemInfo? item, string count)
    {
        var cell = _itemGo.Copy(_awardItemsParent);
        cell.Active = true;
        cell.FindChild("ItemCount")!.GetComponent<Text>()!.Content = count;
        // An unknown item still shows its count, with the picture and frame of the template.
        if (item == null)
            return;
        BindImage(cell.FindChild<Image>("ItemPic"), ResourceDefine.IconItemPath + item.strPhoto);
        BindItemBox(cell.FindChild<UISprite>("ItemFrame"), item.iColorLevel);
    }

    /// <summary>The main window and the role choice each have a position for the small button, which is known after their layout.</summary>
    private IEnumerator<Wait?> SetBtnPosition()
    {
        yield return Wait.EndOfFrame;
        if (UIManager.GetPanelScript<PlayerMainPanel>() is { } main)
            _btnDownLoadProgress.Node.Position = main.GetDownLoadPos();
        else if (UIManager.GetPanelScript<ChooseRolePanel>() is { } choice)
            _btnDownLoadProgress.Node.Position = choice.GetDownLoadPos();
    }

    private void StartDownLoad()
    {
        // Before a role is in the world, the one selected in the role choice counts. A level of −1
        // must stop here, because CheckAndUpdate would read it as the player's own role, whose
        // level is 0 when there is none.
        int level = ObjectManager.mRole?.mLevel ?? ChooseRolePanel.GetCurrentChooseRole()?.iRoleLevel ?? -1;
        if (level < 0 || DLCManager.dlcState == DLC_STATE.DOWNLOADING)
            return;
        // Has to come before CheckAndUpdate: on mobile data, MayStart refuses a role that has
        // caught up unless cellular use is authorized and the pause is lifted.
        DLCManager.CleanDLCState(UserNetworkAuthorization.Cellular);
        DLCManager.CheckAndUpdate(level);
    }

    private void OnClickCloseBtn()
    {
        // Before a role is chosen, a finished download leaves nothing to do here. Otherwise the
        // small button remains as the way back to the download or the award.
        if (DLCManager.IsClientDLCCompleted() && ObjectManager.mRole == null)
            HideSelf();
        else
            MinimizePanel(true);
    }

    /// <summary>Sizes are megabytes.</summary>
    private void OnDownLoadProgress(int level, float finish, float totle)
    {
        // Also prevents a division by zero, since 0 of 0 returns here. For 12 of 48 the sliders
        // get 0.25 and the small text 25.0; a full 100 is never written.
        if (level < 0 || finish >= totle)
            return;
        _textCurProgress.Content = $"{finish:N}/{totle:N}";
        _sliderProgress.Value = _smallSlider.Value = finish / totle;
        _smallPercent.Content = $"{finish / totle * 100:F1}";
    }

    private void OnDLCDownLoadFinish(int level) => HideWhenDone();

    private void OnDLCAwardStateChange(CGameObject role) => HideWhenDone();

    /// <summary>
    /// DLCManager stores the new level before it raises onDLCFinish, so the check already sees it.
    /// Both conditions are tested because award and content can be completed in either order.
    /// </summary>
    private void HideWhenDone()
    {
        if (IsAwardTaken && DLCManager.IsClientDLCCompleted())
            HideSelf();
    }
}
