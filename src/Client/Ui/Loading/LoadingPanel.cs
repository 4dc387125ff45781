using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Client.Ui;

/// <summary>Covers the screen while the scene changes, with a picture, a piece of advice and how far the scene is.</summary>
public sealed class LoadingPanel : PanelLogic
{
    private const int Pictures = 5;
    private const int Tips = 29;

    private Image m_Back = null!;
    private Text m_Content = null!;
    private Text m_RateText = null!;
    private Slider m_ProgressBar = null!;

    /// <summary>Hides the window, which stays ready.</summary>
    public void MineHide() => StepAside();

    /// <summary>Escape is for what the player sees, and below this he sees nothing yet.</summary>
    internal override bool TryClickClose() => true;

    protected override void OnInit()
    {
        m_Back = Need<Image>("back");
        m_Content = Need<Text>("content");
        m_RateText = Need<Text>("rate");
        m_ProgressBar = Need<Slider>("Slider");
        TextManager.ExtendFond(Font.Regular);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        BindImage(m_Back, $"{ResourceDefine.UITexPath}BackGrounds/loadingbeijing_{Random.Shared.Next(Pictures) + 1}");
        m_Content.Content = TextManager.GetUIString($"loadingtips_{Random.Shared.Next(Tips) + 1:000}");
        Show(0);
    }

    protected override void OnFrame() => Show(GameSceneManager.mfSceneProgress);

    private void Show(float progress)
    {
        int percent = (int)(progress * 100);
        if (m_ProgressBar.Value == progress && m_RateText.Content.Length > 0)
            return;
        m_ProgressBar.Value = progress;
        m_RateText.Content = $"{percent}%";
    }
}
