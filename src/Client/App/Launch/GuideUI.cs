using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>
/// The launcher's screen until the login opens: the progress of the start, questions and the user agreement. It needs neither the window
/// manager nor the asset store.
/// </summary>
public sealed class GuideUI : Component
{
    private const float AutoProgressPerFrame = 0.01f;
    private const float MaxAutoProgress = 0.95f;

    private Node _guidePanel = null!;
    private Text _contentText = null!;
    private Slider _progressRate = null!;
    private LauncherBox _box = null!;
    private Node _permissionPanel = null!;
    private Node _policyPanel = null!;

    /// <summary>Moves the progress bar on by itself, almost to its end.</summary>
    public bool BStartUpdateSlider
    {
        get;
        set
        {
            field = value;
            _progressRate.Node.Active = true;
        }
    }

    /// <summary>Shows one of the launcher's texts as the current step.</summary>
    public static void ShowProgressInfo(string content) => Instance.Get<GuideUI>().OrNull()?.ShowInfo(Config.GetUdpateLangage(content));

    public static void ShowPermissionPanel(bool show)
    {
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher._permissionPanel.Active = show;
    }

    public static void ShowPolicyPanel(bool show)
    {
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher._policyPanel.Active = show;
    }

    /// <summary>Creates the screen in front of the UI camera.</summary>
    public void CreateBackPanel()
    {
        if (_guidePanel != null)
            return;
        _guidePanel = BuiltInWindow.Open(nameof(GuideUI), order: 0);
        _contentText = _guidePanel.Need<Text>("Loading/content");
        _progressRate = _guidePanel.Need<Slider>("Loading/Slider");
        _box = new(_guidePanel.Need("NoticePanel"));
        _permissionPanel = _guidePanel.Need("PermissionPanel");
        _policyPanel = _guidePanel.Need("PolicyPanel");
        _permissionPanel.Need<Button>("RequestBtn").Clicked.Add(_ => PlatformUtils.RequestPermission());
        BindPolicy();
    }

    public void ShowInfo(string strInfo) => _contentText.Content = strInfo;

    public void ShowProgressRate(float curValue, float totalValue)
    {
        _progressRate.Node.Active = true;
        _progressRate.Value = totalValue > 0 ? Math.Min(curValue, totalValue) / totalValue : 1;
    }

    /// <summary>
    /// Shows the progress of a download in megabytes after one of the launcher's texts. The bar then no longer moves by itself.
    /// </summary>
    public void ShowDownload(string word, float done, float total)
    {
        BStartUpdateSlider = false;
        ShowProgressRate(done, total);
        ShowInfo($"{Config.GetUdpateLangage(word)}{done:0.00} MB / {total:0.00} MB");
    }

    /// <summary>Shows a question in place of the current one. A button closes the box before its action runs.</summary>
    /// <param name="buttonCount">1 for a confirmation, 2 for a choice.</param>
    public void ShowMsgBox(
        int buttonCount, string content, string confirmBtnString, string cancelBtnString, Action? confirmCallback, Action? cancelCallback)
    {
        if (buttonCount is 1 or 2)
            _box.Show(content, confirmBtnString, buttonCount == 2 ? cancelBtnString : null, confirmCallback, cancelCallback);
    }

    public void ShowLoading(bool b) => _guidePanel.Need("Loading").Active = b;

    public void HideLogo()
    {
        _guidePanel.Need("LogoBG").Active = false;
        ShowLoading(true);
    }

    /// <summary>Shows two versions, each with its patch.</summary>
    public void SetVersion(string appVer, int maxPatch, string sourceAppVer, int sourceMaxPatch) =>
        _guidePanel.Need<Text>("Loading/CombineVersion").Content = $"{appVer}.{maxPatch:0000}/{sourceAppVer}.{sourceMaxPatch:0000}";

    /// <summary>Shows two versions; an empty second one as 0.0.0.</summary>
    public void SetVersion(string strSourceVersion, string strDestVersion)
    {
        _guidePanel.Need<Text>("Loading/SourceVersion").Content = strDestVersion.Length > 0 ? strDestVersion : "0.0.0";
        _guidePanel.Need<Text>("Loading/DestVersion").Content = strSourceVersion;
    }

    /// <summary>Ends the launcher, and leaves its background picture to the caller.</summary>
    public Node DetachPicture()
    {
        Instance.Clean<GuideUI>();
        Node.Destroy();
        foreach (var part in _guidePanel.Children)
            part.Active = part.Name is "MainBG" or "Dawn";
        return _guidePanel;
    }

    /// <summary>Destroys the launcher.</summary>
    public void OnEntryGame()
    {
        Instance.Clean<GuideUI>();
        if (_guidePanel != null)
            _guidePanel.DestroyNow();
        Node.Destroy();
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFrame()
    {
        if (BStartUpdateSlider)
            _progressRate.Value = Math.Max(_progressRate.Value, Math.Min(_progressRate.Value + AutoProgressPerFrame, MaxAutoProgress));
    }

    /// <summary>The player must tick the first two points of the agreement. The third one is voluntary.</summary>
    private void BindPolicy()
    {
        Toggle policy01 = _policyPanel.Need<Toggle>("PolicyToggle01"), policy02 = _policyPanel.Need<Toggle>("PolicyToggle02");
        var confirm = _policyPanel.Need<Button>("PolicyConfirmBtn");
        confirm.Usable = false;
        policy01.Changed.Add(_ => confirm.Usable = policy01.IsOn && policy02.IsOn);
        policy02.Changed.Add(_ => confirm.Usable = policy01.IsOn && policy02.IsOn);
        confirm.Clicked.Add(_ =>
        {
            Preferences.Set("PolicyShow", 1);
            ShowPolicyPanel(false);
            PlatformUtils.CallInitSDK();
        });
    }
}
