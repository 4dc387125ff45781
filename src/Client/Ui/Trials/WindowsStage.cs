namespace Orrin.Client.Ui.Trials;

/// <summary>
/// Opens, covers, hides and closes windows of all layers, while tips and broadcasts appear. Escape closes the uppermost window.
/// </summary>
public sealed class WindowsStage : PanelStage
{
    protected override void Open()
    {
        TrialPanel.Prepare();
        UIManager.InitBackgroundPanel();
        FinishLoading();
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

        // The first two are below all others, so they are left out.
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
