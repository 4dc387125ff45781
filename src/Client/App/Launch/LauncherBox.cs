using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>
/// The message box that comes with the program. It needs neither the window manager nor the asset store, so it can report when these have
/// failed.
/// </summary>
internal sealed class LauncherBox(Node box)
{
    /// <summary>Above all windows of the game.</summary>
    private const int CanvasOrder = 40;

    /// <summary>
    /// Shows a question in a box of its own, which neither other questions nor a change of scene close. A routine can wait for the answer.
    /// </summary>
    /// <param name="confirm">The key of a launcher text.</param>
    /// <param name="cancel">The same for the second button; null for a single button.</param>
    /// <param name="answer">Gets whether the player has confirmed.</param>
    public static Wait Ask(string text, string confirm, string? cancel, Action<bool> answer)
    {
        Node window = BuiltInWindow.Open(nameof(LauncherBox), CanvasOrder);
        new LauncherBox(window).Show(
            text, Config.GetUdpateLangage(confirm), cancel == null ? null : Config.GetUdpateLangage(cancel),
            () => Close(true), () => Close(false));
        window.GetComponent<Canvas>()!.StartRoutine(HandleInput(window.Need<Button>("btnConfirm")));
        return Wait.Until(() => window == null);

        void Close(bool hasConfirmed)
        {
            window.Destroy();
            answer(hasConfirmed);
        }
    }

    /// <summary>Asks about something that the game can't go on without: the second button quits the game.</summary>
    /// <param name="answer">Gets whether the player stays.</param>
    public static Wait AskOrLeave(string text, Action<bool> answer, string confirm = "ReTryBtn") => Ask(text, confirm, "ExitBtn", stays =>
    {
        if (!stays)
            UtilTools.QuitGame();
        answer(stays);
    });

    /// <summary>Replaces the box's content. A button hides the box before its action runs.</summary>
    /// <param name="cancel">Null for a single button. Empty labels show the default ones.</param>
    public void Show(string text, string confirm, string? cancel, Action? onConfirm, Action? onCancel)
    {
        box.Need<Text>("labTitle").Content = Config.GetUdpateLangage("GuideUI_desc_001");
        box.Need<Text>("labContent").Content = text;
        Bind(box.Need<Button>("btnConfirm"), confirm, "SureBtn", onConfirm);
        Bind(box.Need<Button>("btnCancel"), cancel, "CancleBtn", onCancel);
        box.Active = true;
    }

    private static IEnumerator<Wait?> HandleInput(Button confirm)
    {
        while (true)
        {
            yield return Wait.EndOfFrame;
            Screen.CancelHurry();
            if (World.Current.Input.WasPressed(Key.Enter) || World.Current.Input.WasPressed(Key.PadEnter))
                confirm.Clicked.Raise(confirm.Node);
        }
    }

    private void Bind(Button button, string? label, string defaultLabel, Action? action)
    {
        button.Node.Active = label != null;
        button.Node.Need<Text>("Text").Content = string.IsNullOrEmpty(label) ? Config.GetUdpateLangage(defaultLabel) : label;
        button.Clicked.Clear();
        button.Clicked.Add(_ =>
        {
            box.Active = false;
            action?.Invoke();
        });
    }
}
