namespace Orrin.Client.Ui;

/// <summary>One tab of a window, for <see cref="UIBase.BindTab(IReadOnlyList{ToggleTab})"/>. What a tab hasn't got may stay null.</summary>
public sealed class ToggleTab
{
    public delegate bool ToggleEnableAction();

    public Button? m_TabBtn;
    public Text? m_TabText;

    /// <summary>Shown while the tab is chosen.</summary>
    public Node? m_ActiveObj;

    /// <summary>Shown while it isn't.</summary>
    public Node? m_NoActiveObj;

    /// <summary>The page behind the tab.</summary>
    public Node? m_TabPanel;

    /// <summary>Run when the tab was chosen, the page already shows.</summary>
    public Action? m_ToggleAction;

    /// <summary>For the window's own use.</summary>
    public Node? m_RedPoint;

    /// <summary>False refuses the choice.</summary>
    public ToggleEnableAction? m_ToggleEnableAction;

    /// <summary>For so many seconds the tab can't be pressed again.</summary>
    public float m_ProtectTime;
}
