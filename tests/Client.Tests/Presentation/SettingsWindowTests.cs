using Orrin.Client.Presentation;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Presentation;

public sealed class SettingsWindowTests : PanelFixture
{
    private const string Saved = "ImageQuality";

    [Fact]
    public void OnlyAQualityThatThePlayerChoseIsSaved()
    {
        TemplateManager.Init(null);
        Settle();
        Preferences.Delete(Saved);
        SystemSetting.Init();
        Assert.False(HasSavedAfter(static () => { }));
        Assert.True(HasSavedAfter(() => Press(nameof(PlayerSettingPanel), "Tab01")));
        Assert.Equal(GameQuality.LOW, SystemSetting.ImageQuality);
        Preferences.Delete(Saved);
        SystemSetting.Init();
    }

    private bool HasSavedAfter(Action visit)
    {
        UIManager.CreatePanel<PlayerSettingPanel>();
        Settle();
        visit();
        UIManager.HidePanel<PlayerSettingPanel>();
        Settle();
        return Preferences.Has(Saved);
    }
}
