namespace Orrin.Client.Ui.Trials;

/// <summary>
/// Windows of every layer open, cover each other, hide, come back and stack, while tips and broadcasts run. Escape closes what lies on top.
/// </summary>
public sealed class WindowsStage : PanelStage
{
    protected override void Open()
    {
        TrialPanel.Prepare();
        UIManager.InitBackgroundPanel();
        Settle();
        SystemTextStage.Start();
        UIManager.CreatePanel<TrialMain>();
        UIManager.GetPanelScript<TrialMain>()!.StartRoutine(Play());
    }

    private static IEnumerator<Wait?> Play()
    {
        foreach (string name in TrialPanel.Names)
        {
            UIManager.CreatePanel(name);
            yield return Wait.Seconds(0.4);
        }

        // Always the same way, but for the two that lie below everything.
        string[] names = [.. TrialPanel.Names.Skip(2)];
        for (var random = new Random(1); ;)
        {
            string name = names[random.Next(names.Length)];
            if (UIManager.GetPanelScript(name)?.IsShow() == true)
                UIManager.HidePanel(name);
            else
                UIManager.CreatePanel(name);
            yield return Wait.Seconds(0.6);
        }
    }
}
