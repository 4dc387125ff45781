/*
 * Checks the player's settings window: which choices it saves, how its volume slider follows the
 * applied value, and whom it warns before leaving. The tests open PlayerSettingPanel, finish
 * loading, use its controls by node name and then read SystemSetting, Preferences or the text of
 * SystemPrompt.
 */
using Orrin.Client.Features;
using Orrin.Client.Presentation;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Presentation;

public sealed class SettingsWindowTests : PanelFixture
{
    private const string QualityKey = "ImageQuality";

    [Fact]
    public void OnlyAQualityChosenByThePlayerIsSaved()
    {
        TemplateManager.Init(null);
        FinishLoading();
        // Without a saved key, Init falls back to the recommended quality, so a key found later
        // must come from the window.
        Preferences.Delete(QualityKey);
        SystemSetting.Init();
        // The untouched window comes first, because the click in the next step leaves the key
        // behind.
        Assert.False(IsSavedAfter(static () => { }));
        Assert.True(IsSavedAfter(() => Click(nameof(PlayerSettingPanel), "Tab01")));
        Assert.Equal(GameQuality.LOW, SystemSetting.ImageQuality);
        // Preferences and SystemSetting outlive the test, so the chosen quality is removed and the
        // default loaded again.
        Preferences.Delete(QualityKey);
        SystemSetting.Init();
    }

    [Fact]
    public void TheVolumeSliderSnapsToTheAppliedVolume()
    {
        UIManager.CreatePanel<PlayerSettingPanel>();
        FinishLoading();
        var music = UIManager.GetPanelScript<PlayerSettingPanel>()!.Node.FindBelow("music")!;
        var slider = music.FindBelow("Slider")!.GetComponent<Slider>()!;
        slider.Value = 0.51f;
        // The slider must show the applied volume of 0.6 and not the 0.51 it was moved to, and the
        // label gives the same value as a percentage.
        Assert.Equal(0.6f, slider.Value, 0.001f);
        Assert.Equal("60", music.FindBelow("musicVol")!.GetComponent<Text>()!.Content);
    }

    /// <summary>The cart doesn't wait for long.</summary>
    [Theory]
    [InlineData("changeRole")]
    [InlineData("accountInfo")]
    [InlineData("quit")]
    public void WhoeverLeavesACartOnTheRoadIsWarned(string button)
    {
        // An EscortID other than 0 puts the role in charge of a cart.
        SampleRole.Enter().Get<Escorts>().EscortID = 1;
        UIManager.CreatePanel<PlayerSettingPanel>();
        FinishLoading();
        Click(nameof(PlayerSettingPanel), button);
        FinishLoading();
        Assert.EndsWith(" EscortWaits", TextOf(nameof(SystemPrompt), "content"));
        SampleRole.Leave();
    }

    /// <summary>
    /// Opens the window, uses it and closes it again, then tells whether a quality was saved. The
    /// key is read after closing, so saving at that moment counts too.
    /// </summary>
    private bool IsSavedAfter(Action useWindow)
    {
        UIManager.CreatePanel<PlayerSettingPanel>();
        FinishLoading();
        useWindow();
        UIManager.HidePanel<PlayerSettingPanel>();
        FinishLoading();
        return Preferences.Has(QualityKey);
    }
}
