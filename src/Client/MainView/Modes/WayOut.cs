namespace Orrin.Client.MainView;

/// <summary>
/// Shows the remaining time and the exit button at the top of the screen, for example in a dungeon or a battle. If several features use it
/// at the same time, it shows the values of the latest one. When that feature ends, the values of the one before return.
/// </summary>
public sealed class WayOut : MainBlock
{
    private readonly List<Entry> _entries = [];

    /// <summary>Whether a feature uses it.</summary>
    public static bool IsOn => PlayerMainPanel.Get<WayOut>() is { _entries.Count: > 0 };

    /// <summary>Whether the exit button is visible.</summary>
    public static bool IsOpen => PlayerMainPanel.Get<WayOut>() is { } block && block.Need("FightTime/QuitActivity").ActiveInTree;

    /// <summary>Shows the time and the exit button for an owner, which can call this again to add missing values.</summary>
    /// <param name="seconds">The remaining seconds; null doesn't change them.</param>
    /// <param name="leave">Called when the player wants to leave; null doesn't change it.</param>
    /// <param name="question">The key of a question that the player has to confirm first; empty for none. Only used together with
    /// <paramref name="leave"/>.</param>
    public void Begin(object owner, double? seconds = null, Action? leave = null, string question = "")
    {
        var existing = _entries.Find(entry => entry.Owner == owner);
        _entries.RemoveAll(entry => entry.Owner == owner);
        _entries.Add(new(owner, seconds is { } remaining ? World.Clock.RealTime + remaining : existing?.End, leave ?? existing?.Leave,
            leave == null && existing != null ? existing.Question : question));
        Show();
    }

    public void End(object owner)
    {
        if (_entries.RemoveAll(entry => entry.Owner == owner) > 0)
            Show();
    }

    /// <summary>Asks the player to confirm an action, usually to leave.</summary>
    /// <param name="isNeeded">The question disappears when this returns false.</param>
    public static void Ask(string question, Action leave, Func<bool>? isNeeded = null) =>
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString(question), style: PromptType.Style.CANCEL_OK,
            funOk: _ => leave(), isNeeded: isNeeded);

    protected internal override void OnInit() => BindButton(Need<Button>("FightTime/QuitActivity"), Leave);

    protected internal override void OnLeave()
    {
        _entries.Clear();
        Show();
    }

    private void Show()
    {
        bool isOn = _entries.Count > 0;
        Need("FightTime").Active = isOn;
        Node.GetComponent<PlayerMainPanel>()!.ShowFuncActivityPreBtn(!isOn);
        if (!isOn)
            return;
        Need<Image>("FightTime").Enabled = _entries[^1].End != null;
        Need("FightTime/QuitActivity").Active = _entries[^1].Leave != null;
        var text = Need<Text>("FightTime/CountDown");
        CountDown.Stop(text);
        text.Content = "";
        if (_entries[^1].End is { } end)
            CountDown.Start(text, end - World.Clock.RealTime, FormatTime);
    }

    /// <summary>The last 29 seconds are shown in red.</summary>
    private static string FormatTime(int remaining) =>
        remaining is > 0 and < 30
            ? $"<color=#FF0000>{UtilTools.TimeFormatWithoutHour(remaining)}</color>"
            : UtilTools.TimeFormatWithoutHour(remaining);

    private void Leave()
    {
        if (_entries is not [.., { Leave: { } leave } entry])
            return;
        if (entry.Question.Length == 0)
            leave();
        else
            Ask(entry.Question, leave, () => IsOpen && _entries.Exists(other => other.Owner == entry.Owner));
    }

    private sealed record Entry(object Owner, double? End, Action? Leave, string Question);
}
