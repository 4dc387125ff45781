using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>
/// What the player sees until the login's scene is there: how the start goes on, its questions, and what he has to agree to. It needs
/// neither window manager nor asset store.
/// </summary>
public sealed class GuideUI : Component
{
    private const float CreepStep = 0.01f;
    private const float CreepEnd = 0.95f;

    private Node _guidePanel = null!;
    private Text _contentText = null!;
    private Slider _progressRate = null!;
    private LauncherBox _box = null!;
    private Node _permissionPanel = null!;
    private Node _policyPanel = null!;

    /// <summary>Lets the progress bar creep on by itself, almost to its end.</summary>
    public bool BStartUpdateSlider
    {
        get;
        set
        {
            field = value;
            _progressRate.Node.Active = true;
        }
    }

    /// <summary>Shows a text of the launcher as what happens now.</summary>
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

    /// <summary>Makes the screen, in front of the camera for windows.</summary>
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

    /// <summary>Shows how far a download is, in megabytes, behind a launcher word. The bar then follows it and creeps no more.</summary>
    public void ShowDownload(string word, float done, float total)
    {
        BStartUpdateSlider = false;
        ShowProgressRate(done, total);
        ShowInfo($"{Config.GetUdpateLangage(word)}{done:0.00} MB / {total:0.00} MB");
    }

    /// <summary>Asks a question, in place of the one that shows. A press closes the box before its action runs.</summary>
    /// <param name="buttonCount">One confirms; two also leave a choice.</param>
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

    /// <summary>Shows the version that is here and the one that comes.</summary>
    public void SetVersion(string strSourceVersion, string strDestVersion)
    {
        _guidePanel.Need<Text>("Loading/SourceVersion").Content = strDestVersion.Length > 0 ? strDestVersion : "0.0.0";
        _guidePanel.Need<Text>("Loading/DestVersion").Content = strSourceVersion;
    }

    /// <summary>Ends the launcher, but leaves its picture to whoever shows something in front of it.</summary>
    public Node LeavePicture()
    {
        Instance.Clean<GuideUI>();
        Node.Destroy();
        foreach (var part in _guidePanel.Children)
            part.Active = part.Name is "MainBG" or "Dawn";
        return _guidePanel;
    }

    /// <summary>Ends the screen: the login is there.</summary>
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
            _progressRate.Value = Math.Max(_progressRate.Value, Math.Min(_progressRate.Value + CreepStep, CreepEnd));
    }

    /// <summary>Two of the three points must be agreed to.</summary>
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
