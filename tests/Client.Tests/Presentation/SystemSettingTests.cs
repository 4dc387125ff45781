using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Presentation;

public sealed class SystemSettingTests
{
    public SystemSettingTests()
    {
        _ = new World();
        AuthoredTables.Register();
        SystemSetting.Init();
    }

    [Theory]
    [InlineData(0.55f, 0.6f, true)]
    [InlineData(0.52f, 0.5f, false)]
    [InlineData(1.2f, 0.5f, false)]
    [InlineData(-0.1f, 0.5f, false)]
    [InlineData(float.NaN, 0.5f, false)]
    public void VolumesMoveInHearableSteps(float asked, float kept, bool tells)
    {
        SystemSetting.MusicVoice = 1;
        SystemSetting.MusicVoice = 0.5f;
        bool told = false;
        SystemSetting.musicVoiceCallback.Add(_ => told = true);
        SystemSetting.MusicVoice = asked;
        Assert.Equal((kept, tells), (SystemSetting.MusicVoice, told));
        Assert.Equal(kept, Preferences.GetFloat("MusicVoice"));
    }

    [Fact]
    public void TheGameFollowsTheMachineUntilThePlayerChooses()
    {
        Preferences.Delete("ImageQuality");
        SystemSetting.Init();
        Assert.Equal((SystemSetting.GetRecommendQuality(), false), (SystemSetting.ImageQuality, Preferences.Has("ImageQuality")));
        SystemSetting.ImageQuality = SystemSetting.GetRecommendQuality();
        Assert.True(Preferences.Has("ImageQuality"));
    }

    [Fact]
    public void TheWorldIsNoFinerThanTheQualityAllowsWhateverTheWindowsSize()
    {
        var (width, height) = (Screen.Width, Screen.Height);
        SystemSetting.ImageQuality = GameQuality.LOW;
        var drawn = new List<int>();
        foreach (var size in new[] { (2560, 1440), (1280, 720), (3840, 2160) })
        {
            Screen.Resize(size.Item1, size.Item2);
            drawn.Add(ResolutionConstrain.Instance.width);
        }

        Screen.Resize(width, height);
        Assert.Equal([1280, 1280, 1280], drawn);
    }

    [Fact]
    public void TheQualityStaysAmongThoseThatThereAreAndBringsItsValues()
    {
        SystemSetting.ImageQuality = GameQuality.LOW;
        Assert.Equal((40, false), (SystemSetting.effectWeight, SystemSetting.realtimeShadowForMain));
        SystemSetting.ImageQuality = GameQuality.NONE;
        Assert.Equal((GameQuality.SUPER_LOW, 20), (SystemSetting.ImageQuality, SystemSetting.effectWeight));
        SystemSetting.ImageQuality = GameQuality.HIGH;
        Assert.Equal((160, true), (SystemSetting.effectWeight, SystemSetting.realtimeShadowForNPC));
    }
}
