using System.Numerics;

namespace Orrin.Client.Ui;

/// <summary>Tabs, of which one is chosen at a time.</summary>
public abstract partial class UIBase
{
    internal const int TabSound = 120;

    /// <summary>
    /// Lets each tab show its page, and remembers which one was pressed last. Returns one action for each tab, which chooses the tab. The
    /// window has to choose the first tab itself.
    /// </summary>
    public List<Action> BindTab(IReadOnlyList<ToggleTab> tabs)
    {
        var choices = new List<Action>();
        foreach (var tab in tabs)
        {
            int index = choices.Count;
            void Choose() => TabAction(tabs, tab);
            choices.Add(Choose);
            BindButton(tab.m_TabBtn, () =>
            {
                UIManager.SetTabSelect(Node.Name, index);
                Choose();
            }, coolTime: tab.m_ProtectTime, soundIndex: TabSound);
        }

        return choices;
    }

    /// <summary>Lets each tab show its page, and moves a shared highlight to the chosen tab. The choice isn't remembered.</summary>
    public List<Action> BindTab(IReadOnlyList<ToggleTab> tabs, Image? activeImg, Text? activeText)
    {
        var choices = new List<Action>();
        foreach (var tab in tabs)
        {
            void Choose() => TabAction(tabs, tab, activeImg, activeText);
            choices.Add(Choose);
            BindButton(tab.m_TabBtn, Choose, isClear: false, coolTime: tab.m_ProtectTime, soundIndex: TabSound);
        }

        return choices;
    }

    private static void TabAction(IReadOnlyList<ToggleTab> tabs, ToggleTab chosen)
    {
        if (chosen.m_ToggleEnableAction?.Invoke() == false)
            return;
        foreach (var tab in tabs)
        {
            ShowPage(tab, tab == chosen);
            BindActive(tab.m_ActiveObj, tab == chosen);
            BindActive(tab.m_NoActiveObj, tab != chosen);
        }

        chosen.m_ToggleAction?.Invoke();
    }

    private static void TabAction(IReadOnlyList<ToggleTab> tabs, ToggleTab chosen, Image? activeImg, Text? activeText)
    {
        if (chosen.m_ToggleEnableAction?.Invoke() == false)
            return;
        foreach (var tab in tabs)
        {
            ShowPage(tab, tab == chosen);
            BindActive(tab.m_TabText, tab != chosen || activeText == null);
        }

        if (MoveInto(chosen.m_TabBtn, activeImg) is { } highlight)
            highlight.SiblingIndex = 0;
        if (activeText != null)
            activeText.Content = chosen.m_TabText.OrNull()?.Content ?? "";
        MoveInto(chosen.m_TabBtn, activeText);
        chosen.m_ToggleAction?.Invoke();
    }

    private static void ShowPage(ToggleTab tab, bool isChosen)
    {
        BindActive(tab.m_TabPanel, isChosen);
        if (tab.m_TabBtn != null)
            tab.m_TabBtn.IsChosen = isChosen;
    }

    /// <summary>Makes a widget the last child of a tab, so that it shows in front.</summary>
    [LiveResult]
    private static Node? MoveInto(Button? tab, Widget? widget)
    {
        if (tab == null || widget == null)
            return null;
        widget.Node.Active = true;
        widget.Node.AttachTo(tab.Node);
        if (widget.Node.Area is { } area)
            area.AnchoredPosition = Vector2.Zero;
        widget.Node.SiblingIndex = tab.Node.ChildCount - 1;
        return widget.Node;
    }
}
