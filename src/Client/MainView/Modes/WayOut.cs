namespace Orrin.Client.MainView;

/// <summary>
/// Shows the remaining time and the way out at the top of the screen, in places where the role only stays for a while, such as a dungeon or
/// a battle. If several features need it at the same time, the last one gets it, and the one before gets it back afterwards.
/// </summary>
public sealed class WayOut : MainBlock
{
    private readonly List<Stay> _stays = [];

    /// <summary>Whether the player's time is limited at the moment. Tutorials should wait then.</summary>
    public static bool IsOn => PlayerMainPanel.Get<WayOut>() is { _stays.Count: > 0 };

    /// <summary>
    /// Whether the player can still leave. When the result of a fight is shown, the button is gone, and so is the question whether he
    /// really wants to leave.
    /// </summary>
    public static bool IsOpen => PlayerMainPanel.Get<WayOut>() is { } way && way.Need("FightTime/QuitActivity").ActiveInTree;

    /// <summary>Shows the time and the way out for an owner. He can call this again to add what he didn't know before.</summary>
    /// <param name="seconds">The remaining seconds; null doesn't change them.</param>
    /// <param name="leave">Called when the player wants to leave; null doesn't change it.</param>
    /// <param name="question">The key of a question that he has to confirm first; empty for none.</param>
    public void Begin(object owner, double? seconds = null, Action? leave = null, string question = "")
    {
        var before = _stays.Find(stay => stay.Owner == owner);
        _stays.RemoveAll(stay => stay.Owner == owner);
        _stays.Add(new(owner, seconds is { } left ? World.Clock.RealTime + left : before?.End, leave ?? before?.Leave,
            leave == null && before != null ? before.Question : question));
        Show();
    }

    public void End(object owner)
    {
        if (_stays.RemoveAll(stay => stay.Owner == owner) > 0)
            Show();
    }

    /// <summary>Asks the player whether he wants to leave.</summary>
    /// <param name="isNeeded">The question disappears when this returns false.</param>
    public static void Ask(string question, Action leave, Func<bool>? isNeeded = null) =>
        SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString(question), style: PromptType.Style.CANCEL_OK,
            funOk: _ => leave(), isNeeded: isNeeded);

    protected internal override void OnInit() => BindButton(Need<Button>("FightTime/QuitActivity"), Leave);

    protected internal override void OnLeave()
    {
        _stays.Clear();
        Show();
    }

    private void Show()
    {
        bool isOn = _stays.Count > 0;
        Need("FightTime").Active = isOn;
        Node.GetComponent<PlayerMainPanel>()!.ShowFuncActivityPreBtn(!isOn);
        if (!isOn)
            return;
        Need<Image>("FightTime").Enabled = _stays[^1].End != null;
        Need("FightTime/QuitActivity").Active = _stays[^1].Leave != null;
        var text = Need<Text>("FightTime/CountDown");
        CountDown.Stop(text);
        text.Content = "";
        if (_stays[^1].End is { } end)
            CountDown.Start(text, end - World.Clock.RealTime, Write);
    }

    /// <summary>The last 30 seconds are shown in red.</summary>
    private static string Write(int left) =>
        left is > 0 and < 30 ? $"<color=#FF0000>{UtilTools.TimeFormatWithoutHour(left)}</color>" : UtilTools.TimeFormatWithoutHour(left);

    private void Leave()
    {
        if (_stays is not [.., { Leave: { } leave } stay])
            return;
        if (stay.Question.Length == 0)
            leave();
        else
            Ask(stay.Question, leave, () => IsOpen && _stays.Exists(one => one.Owner == stay.Owner));
    }

    private sealed record Stay(object Owner, double? End, Action? Leave, string Question);
}
