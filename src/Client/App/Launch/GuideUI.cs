using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.App;

/// <summary>
/// What the player sees until the login's scene is there: how the start goes on, its questions, and what he has to agree to. It needs neither
/// window manager nor asset store.
/// </summary>
public sealed class GuideUI : Component
{
    private const string Layout = "Local/Prefabs/UI/GuideUI";
    private const float CreepStep = 0.01f;
    private const float CreepEnd = 0.95f;

    private Node? m_GuidePanel;
    private Text contentText = null!;
    private Slider progressRate = null!;
    private Node mNoticePanel = null!;
    private Text titleText = null!;
    private Text noticeText = null!;
    private Button confirmBtn = null!;
    private Button cancelBtn = null!;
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
        if (World.FindByTag("UICamera") is not { } eye || World.Bundles.TakeBuiltIn(Layout) is not Node template)
            throw new InvalidOperationException("the launcher's screen is missing");

        m_GuidePanel = template.Copy();
        m_GuidePanel.Active = true;
        m_GuidePanel.AttachTo(eye);
        contentText = Find<Text>("Loading/content");
        progressRate = Find<Slider>("Loading/Slider");
        mNoticePanel = Find("NoticePanel");
        titleText = Find<Text>("labTitle");
        noticeText = Find<Text>("labContent");
        confirmBtn = Find<Button>("btnConfirm");
        cancelBtn = Find<Button>("btnCancel");
        permissionPanel = Find("PermissionPanel");
        policyPanel = Find("PolicyPanel");
        Find<Button>("RequestBtn").Clicked.Add(_ => PlatformUtils.RequestPermission());
        BindPolicy();
    }

    public void ShowInfo(string strInfo) => contentText.Content = strInfo;

    public void ShowProgressRate(float curValue, float totalValue)
    {
        progressRate.Node.Active = true;
        progressRate.Value = totalValue > 0 ? Math.Min(curValue, totalValue) / totalValue : 1;
    }

    /// <summary>Asks a question, in place of the one that shows. A press closes the box before its action runs.</summary>
    /// <param name="buttonCount">One confirms; two also leave a choice.</param>
    public void ShowMsgBox(
        int buttonCount, string content, string confirmBtnString, string cancelBtnString, Action? confirmCallback, Action? cancelCallback)
    {
        titleText.Content = Config.GetUdpateLangage("GuideUI_desc_001");
        noticeText.Content = content;
        Bind(confirmBtn, confirmBtnString, "SureBtn", confirmCallback);
        Bind(cancelBtn, cancelBtnString, "CancleBtn", cancelCallback);
        cancelBtn.Node.Active = buttonCount > 1;
        mNoticePanel.Active = true;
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

    private void Bind(Button button, string label, string usualLabel, Action? action)
    {
        button.Node.GetComponentBelow<Text>(includeInactive: true)!.Content = label.Length > 0 ? label : Config.GetUdpateLangage(usualLabel);
        button.Clicked.Clear();
        button.Clicked.Add(_ =>
        {
            mNoticePanel.Active = false;
            action?.Invoke();
        });
    }

    /// <summary>Two of the three points must be agreed to.</summary>
    private void BindPolicy()
    {
        Toggle policy01 = Find<Toggle>("PolicyToggle01"), policy02 = Find<Toggle>("PolicyToggle02");
        var confirm = Find<Button>("PolicyConfirmBtn");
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

    private Node Find(string path) => m_GuidePanel!.FindChild(path) ?? throw new InvalidOperationException($"the launcher's screen lacks {path}");

    private T Find<T>(string path) where T : Component =>
        Find(path).GetComponent<T>() ?? throw new InvalidOperationException($"{path} of the launcher's screen has no {typeof(T).Name}");
}
