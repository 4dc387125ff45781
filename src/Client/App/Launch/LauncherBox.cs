using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>
/// The message box that came with the program. It needs neither window manager nor asset store, so it can still speak when these are what
/// has failed, and only its buttons close it.
/// </summary>
internal sealed class LauncherBox(Node box)
{
    /// <summary>Above all windows of the game.</summary>
    private const int Order = 40;

    /// <summary>
    /// Asks in a box of its own, which no other question replaces and no change of scene takes away; a routine can wait for the answer.
    /// </summary>
    /// <param name="confirm">The key of a launcher word, as is <paramref name="cancel"/>; without that there is one button.</param>
    /// <param name="answer">Hears whether the player has confirmed.</param>
    public static Wait Ask(string text, string confirm, string? cancel, Action<bool> answer)
    {
        Node window = BuiltInWindow.Open(nameof(LauncherBox), Order);
        new LauncherBox(window).Show(
            text, Config.GetUdpateLangage(confirm), cancel == null ? null : Config.GetUdpateLangage(cancel),
            () => Close(true), () => Close(false));
        window.GetComponent<Canvas>()!.StartRoutine(Rest(window.Need<Button>("btnConfirm")));
        return Wait.Until(() => window == null);

        void Close(bool hasConfirmed)
        {
            window.Destroy();
            answer(hasConfirmed);
        }
    }

    /// <summary>Asks about something that the game can't do without: the second button leaves it.</summary>
    /// <param name="goesOn">Hears whether the player stays.</param>
    public static Wait AskOrLeave(string text, Action<bool> goesOn, string confirm = "ReTryBtn") => Ask(text, confirm, "ExitBtn", stays =>
    {
        if (!stays)
            UtilTools.QuitGame();
        goesOn(stays);
    });

    /// <summary>Takes the place of what the box has shown. A press hides it before its action runs.</summary>
    /// <param name="cancel">Null leaves one button; empty labels are the usual ones.</param>
    public void Show(string text, string confirm, string? cancel, Action? onConfirm, Action? onCancel)
    {
        box.Need<Text>("labTitle").Content = Config.GetUdpateLangage("GuideUI_desc_001");
        box.Need<Text>("labContent").Content = text;
        Bind(box.Need<Button>("btnConfirm"), confirm, "SureBtn", onConfirm);
        Bind(box.Need<Button>("btnCancel"), cancel, "CancleBtn", onCancel);
        box.Active = true;
    }

    private static IEnumerator<Wait?> Rest(Button confirm)
    {
        while (true)
        {
            yield return Wait.EndOfFrame;
            Screen.Rest();
            if (World.Current.Input.WasPressed(Key.Enter) || World.Current.Input.WasPressed(Key.PadEnter))
                confirm.Clicked.Raise(confirm.Node);
        }
    }

    private void Bind(Button button, string? label, string usualLabel, Action? action)
    {
        button.Node.Active = label != null;
        button.Node.Need<Text>("Text").Content = string.IsNullOrEmpty(label) ? Config.GetUdpateLangage(usualLabel) : label;
        button.Clicked.Clear();
        button.Clicked.Add(_ =>
        {
            box.Active = false;
            action?.Invoke();
        });
    }
}
