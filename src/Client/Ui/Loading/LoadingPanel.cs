/*
 * Picks a random picture and tip at each opening, then copies the progress of the scene manager
 * into a slider and a percentage on each frame. Opening and frames both go through Show, which
 * writes only when the value has changed. The window doesn't decide itself when loading is over:
 * it stays until MineHide is called.
 */
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Client.Ui;

/// <summary>Covers the screen while a scene loads. Shows a picture, a tip and the progress.</summary>
public sealed class LoadingPanel : PanelLogic
{
    /// <summary>
    /// The pictures are numbered from 1 without gaps. Next(5) gives 0 to 4, so the names end in 1
    /// to 5.
    /// </summary>
    private const int PictureCount = 5;
    private const int TipCount = 29;

    private Image _background = null!;
    private Text _content = null!;
    private Text _rateText = null!;
    private Slider _progressBar = null!;

    public void MineHide() => HideAndStayLoaded();

    /// <summary>Takes Escape without doing anything, because the player can't see the windows below.</summary>
    internal override bool TryClickClose() => true;

    protected override void OnInit()
    {
        _background = Need<Image>("back");
        _content = Need<Text>("content");
        _rateText = Need<Text>("rate");
        _progressBar = Need<Slider>("Slider");
        TextManager.ExtendFond(Font.Regular);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        BindImage(_background, $"{ResourceDefine.UITexPath}BackGrounds/loadingbeijing_{Random.Shared.Next(PictureCount) + 1}");
        // The number is padded to three digits to match the text keys: a draw of 10 gives
        // loadingtips_011.
        _content.Content = TextManager.GetUIString($"loadingtips_{Random.Shared.Next(TipCount) + 1:000}");
        // Puts the bar back to the start, since the window stays loaded and may still show the end
        // of the last load.
        Show(0);
    }

    protected override void OnFrame() => Show(GameSceneManager.mfSceneProgress);

    private void Show(float progress)
    {
        // The cast cuts off the fraction, so 0.999 shows as 99% and 100% appears only at full
        // progress.
        int percent = (int)(progress * 100);
        // Saves setting the same text on each frame. The length check lets the first Show(0)
        // through when the slider is already at 0 but no text has been written.
        if (_progressBar.Value == progress && _rateText.Content.Length > 0)
            return;
        _progressBar.Value = progress;
        _rateText.Content = $"{percent}%";
    }
}
