using Orrin.Client.Presentation;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Presentation;

public sealed class SettingsWindowTests : PanelFixture
{
    private const string Saved = "ImageQuality";

    [Fact]
    public void OnlyAQualityThatThePlayerChoseIsSaved()
    {
        TemplateManager.Init(null);
        FinishLoading();
        Preferences.Delete(Saved);
        SystemSetting.Init();
        Assert.False(HasSavedAfter(static () => { }));
        Assert.True(HasSavedAfter(() => Click(nameof(PlayerSettingPanel), "Tab01")));
        Assert.Equal(GameQuality.LOW, SystemSetting.ImageQuality);
        Preferences.Delete(Saved);
        SystemSetting.Init();
    }

    [Fact]
    public void AVolumeStandsWhereItIsHeard()
    {
        UIManager.CreatePanel<PlayerSettingPanel>();
        FinishLoading();
        var music = UIManager.GetPanelScript<PlayerSettingPanel>()!.Node.FindBelow("music")!;
        var slider = music.FindBelow("Slider")!.GetComponent<Slider>()!;
        slider.Value = 0.51f;
        Assert.Equal(0.6f, slider.Value, 0.001f);
        Assert.Equal("60", music.FindBelow("musicVol")!.GetComponent<Text>()!.Content);
    }

    private bool HasSavedAfter(Action visit)
    {
        UIManager.CreatePanel<PlayerSettingPanel>();
        FinishLoading();
        visit();
        UIManager.HidePanel<PlayerSettingPanel>();
        FinishLoading();
        return Preferences.Has(Saved);
    }
}
