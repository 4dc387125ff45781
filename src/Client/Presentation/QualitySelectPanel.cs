/*
 * Offers four picture qualities, marks the recommended and the current one, and stores the
 * player's choice. The stage loads the default configuration before it creates the panel, whose
 * methods read SystemSetting. A press on a quality button goes through Choose and then hides the
 * window, and OnClose writes the new quality.
 */
namespace Orrin.Client.Presentation;

/// <summary>Lets the player choose the picture quality. The choice applies when the window closes.</summary>
public sealed class QualitySelectPanel : PanelLogic
{
    /// <summary>By quality: its button, and the text that recommends it.</summary>
    private static readonly (string Button, string Advice)[] s_levels =
        [("SuperLow", "QualitySettingTipSL"), ("Low", "QualitySettingTipL"), ("Mid", "QualitySettingTipM"), ("High", "QualitySettingTipH")];

    private Node _recommendGo = null!;
    private Node _selectGo = null!;

    /// <summary>What the player has chosen here.</summary>
    private GameQuality _curGameQuality = GameQuality.NONE;

    protected override void OnInit()
    {
        // Only the first opening sets the default screen count; the flag is then cleared, so later
        // openings keep the count in use.
        if (SystemSetting.First)
            SystemSetting.ScreenCount = SystemSetting.GetDefaultScreenCount(SystemSetting.ImageQuality);
        SystemSetting.First = false;
        _recommendGo = Need("Root/ButtonBG/Recommend");
        _selectGo = Need("Root/ButtonBG/Selected");
        for (int i = 0; i < s_levels.Length; i++)
        {
            // The index becomes the quality, so the order of s_levels must follow the values of
            // GameQuality. Being declared inside the loop, the variable gives each button its own
            // quality.
            var quality = (GameQuality)i;
            BindButton(ButtonOf(quality), () =>
            {
                Choose(quality);
                HideSelf();
            }, coolTime: 0.5f);
        }

        BindButton(Need<Button>("CloseBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("BGItem3/CloseBtn"), HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        var best = SystemSetting.GetRecommendQuality();
        MoveMark(_recommendGo, best);
        BindText(Need<Text>("Root/Content"), best == GameQuality.NONE ? "" : s_levels[(int)best].Advice);
        // Forgets the choice of an earlier opening, so that closing without a new one leaves the
        // quality alone.
        _curGameQuality = GameQuality.NONE;
        MoveMark(_selectGo, SystemSetting.ImageQuality);
        PlayOpenAnimation(Need("Root"));
    }

    protected override void OnClose(bool forceClose)
    {
        if (_curGameQuality != GameQuality.NONE)
            SystemSetting.ImageQuality = _curGameQuality;
    }

    private void Choose(GameQuality quality)
    {
        _curGameQuality = quality;
        MoveMark(_selectGo, quality);
        // The screen count and the effect switch change at once; only the quality itself waits for
        // OnClose.
        SystemSetting.ScreenCount = SystemSetting.GetDefaultScreenCount(quality);
        SystemSetting.ImageEffectSwitch = quality != GameQuality.SUPER_LOW;
    }

    private void MoveMark(Node mark, GameQuality quality)
    {
        mark.Active = quality != GameQuality.NONE;
        // Only X is taken from the button, so the mark keeps its own height. NONE has no button
        // and just hides the mark.
        if (mark.Active)
            mark.LocalPosition = mark.LocalPosition with { X = ButtonOf(quality).Node.LocalPosition.X };
    }

    private Button ButtonOf(GameQuality quality) => Need<Button>("Root/ButtonBG/" + s_levels[(int)quality].Button);
}

public sealed class QualitySelectPanelStage : PanelStage
{
    protected override void Open()
    {
        SystemSetting.LoadDefaultConfig();
        UIManager.CreatePanel<QualitySelectPanel>();
    }
}
