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

    private Node m_GuidePanel = null!;
    private Text contentText = null!;
    private Slider progressRate = null!;
    private LauncherBox _box = null!;
    private Node permissionPanel = null!;
    private Node policyPanel = null!;

    /// <summary>Lets the progress bar creep on by itself, almost to its end.</summary>
    public bool BStartUpdateSlider
    {
        get;
        set
        {
            field = value;
            progressRate.Node.Active = true;
        }
    }

    /// <summary>Shows a text of the launcher as what happens now.</summary>
    public static void ShowProgressInfo(string content) => Instance.Get<GuideUI>().OrNull()?.ShowInfo(Config.GetUdpateLangage(content));

    public static void ShowPermissionPanel(bool show)
    {
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher.permissionPanel.Active = show;
    }

    public static void ShowPolicyPanel(bool show)
    {
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
            launcher.policyPanel.Active = show;
    }

    /// <summary>Makes the screen, in front of the camera for windows.</summary>
    public void CreateBackPanel()
    {
        if (m_GuidePanel != null)
            return;
        m_GuidePanel = BuiltInWindow.Open(nameof(GuideUI), order: 0);
        contentText = m_GuidePanel.Need<Text>("Loading/content");
        progressRate = m_GuidePanel.Need<Slider>("Loading/Slider");
        _box = new(m_GuidePanel.Need("NoticePanel"));
        permissionPanel = m_GuidePanel.Need("PermissionPanel");
        policyPanel = m_GuidePanel.Need("PolicyPanel");
        permissionPanel.Need<Button>("RequestBtn").Clicked.Add(_ => PlatformUtils.RequestPermission());
        BindPolicy();
    }

    public void ShowInfo(string strInfo) => contentText.Content = strInfo;

    public void ShowProgressRate(float curValue, float totalValue)
    {
        progressRate.Node.Active = true;
        progressRate.Value = totalValue > 0 ? Math.Min(curValue, totalValue) / totalValue : 1;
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

    public void ShowLoading(bool b) => m_GuidePanel.Need("Loading").Active = b;

    public void HideLogo()
    {
        m_GuidePanel.Need("LogoBG").Active = false;
        ShowLoading(true);
    }

    /// <summary>Shows two versions, each with its patch.</summary>
    public void SetVersion(string appVer, int maxPatch, string sourceAppVer, int sourceMaxPatch) =>
        m_GuidePanel.Need<Text>("Loading/CombineVersion").Content = $"{appVer}.{maxPatch:0000}/{sourceAppVer}.{sourceMaxPatch:0000}";

    /// <summary>Shows the version that is here and the one that comes.</summary>
    public void SetVersion(string strSourceVersion, string strDestVersion)
    {
        m_GuidePanel.Need<Text>("Loading/SourceVersion").Content = strDestVersion.Length > 0 ? strDestVersion : "0.0.0";
        m_GuidePanel.Need<Text>("Loading/DestVersion").Content = strSourceVersion;
    }

    /// <summary>Ends the launcher, but leaves its picture to whoever shows something in front of it.</summary>
    public Node LeavePicture()
    {
        Instance.Clean<GuideUI>();
        Node.Destroy();
        foreach (var part in m_GuidePanel.Children)
            part.Active = part.Name is "MainBG" or "Dawn";
        return m_GuidePanel;
    }

    /// <summary>Ends the screen: the login is there.</summary>
    public void OnEntryGame()
    {
        Instance.Clean<GuideUI>();
        if (m_GuidePanel != null)
            m_GuidePanel.DestroyNow();
        Node.Destroy();
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFrame()
    {
        if (BStartUpdateSlider)
            progressRate.Value = Math.Max(progressRate.Value, Math.Min(progressRate.Value + CreepStep, CreepEnd));
    }

    /// <summary>Two of the three points must be agreed to.</summary>
    private void BindPolicy()
    {
        Toggle policy01 = policyPanel.Need<Toggle>("PolicyToggle01"), policy02 = policyPanel.Need<Toggle>("PolicyToggle02");
        var confirm = policyPanel.Need<Button>("PolicyConfirmBtn");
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
