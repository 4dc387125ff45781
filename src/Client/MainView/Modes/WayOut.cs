namespace Orrin.Client.MainView;

/// <summary>
/// At the top while the role stays somewhere for a time only, such as a dungeon or a battle: how much of it is left, and the way out.
/// Several may need it at once, as an errand within a zone: the latest one has it, and the one before gets it back.
/// </summary>
public sealed class WayOut : MainBlock
{
    private readonly List<Stay> _stays = [];

    /// <summary>The player's time runs out: this is no moment to learn something else.</summary>
    public static bool IsOn => PlayerMainPanel.Get<WayOut>() is { _stays.Count: > 0 };

    /// <summary>
    /// The player may still go. Once a board tells how it ended, the way out is gone, and with it the question whether he is sure.
    /// </summary>
    public static bool IsOpen => PlayerMainPanel.Get<WayOut>() is { } way && way.Need("FightTime/QuitActivity").ActiveInTree;

    /// <summary>The same owner may add later what he doesn't know yet.</summary>
    /// <param name="seconds">Null leaves the time as it is, or open.</param>
    /// <param name="leave">Runs when the player wants to go. Null leaves him no way out but the one he had.</param>
    /// <param name="question">The key of what he is asked before; without one he goes at once.</param>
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

    /// <summary>Leaves once the player is sure.</summary>
    /// <param name="isNeeded">Once this is false, the question goes.</param>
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

    /// <summary>The last half minute is red.</summary>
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
