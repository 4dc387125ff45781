namespace Orrin.Client.Ui;

/// <summary>A tab for <c>UIBase.BindTab</c>. All parts are optional.</summary>
public sealed class ToggleTab
{
    public delegate bool ToggleEnableAction();

    public Button? m_TabBtn;
    public Text? m_TabText;

    /// <summary>Visible while the tab is chosen. Tabs that share a highlight ignore this node and the next one.</summary>
    public Node? m_ActiveObj;

    /// <summary>Visible while the tab isn't chosen.</summary>
    public Node? m_NoActiveObj;

    /// <summary>The page that the tab opens.</summary>
    public Node? m_TabPanel;

    /// <summary>Called when the tab has been chosen and its page is visible.</summary>
    public Action? m_ToggleAction;

    /// <summary>Not used.</summary>
    public Node? m_RedPoint;

    /// <summary>Called before the tab is chosen. False prevents it.</summary>
    public ToggleEnableAction? m_ToggleEnableAction;

    /// <summary>The seconds for which the tab can't be pressed again.</summary>
    public float m_ProtectTime;
}
