/*
 * Checks how SystemSetting rounds, stores and announces volumes, and how the chosen quality
 * determines other values and the resolution. The settings are static and partly kept in
 * Preferences, so the constructor calls Init before each test, after creating a world and
 * registering the tables.
 */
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
    public void VolumesChangeInAudibleSteps(float value, float expected, bool isRaised)
    {
        // A value close to the present one is ignored, so the volume first goes to 1. The step to
        // 0.5 is then large enough to count, whatever was stored before.
        SystemSetting.MusicVoice = 1;
        SystemSetting.MusicVoice = 0.5f;
        bool wasRaised = false;
        SystemSetting.musicVoiceCallback.Add(_ => wasRaised = true);
        SystemSetting.MusicVoice = value;
        // From 0.5, a value of 0.55 becomes 0.6 and raises the callback, while 0.52 is too close
        // and changes nothing. Values outside 0 to 1 and NaN are refused, not clamped: 1.2 leaves
        // 0.5 and doesn't become 1.
        Assert.Equal((expected, isRaised), (SystemSetting.MusicVoice, wasRaised));
        Assert.Equal(expected, Preferences.GetFloat("MusicVoice"));
    }

    [Fact]
    public void UsesTheRecommendedQualityUntilThePlayerChoosesOne()
    {
        Preferences.Delete("ImageQuality");
        SystemSetting.Init();
        Assert.Equal((SystemSetting.GetRecommendQuality(), false), (SystemSetting.ImageQuality, Preferences.Has("ImageQuality")));
        // The value is the same as before, but assigning it counts as a choice and must be saved.
        SystemSetting.ImageQuality = SystemSetting.GetRecommendQuality();
        Assert.True(Preferences.Has("ImageQuality"));
    }

    [Fact]
    public void TheQualityLimitsTheResolutionAtAnyWindowSize()
    {
        var (width, height) = (Screen.Width, Screen.Height);
        SystemSetting.ImageQuality = GameQuality.LOW;
        var widths = new List<int>();
        foreach (var size in new[] { (2560, 1440), (1280, 720), (3840, 2160) })
        {
            Screen.Resize(size.Item1, size.Item2);
            widths.Add(ResolutionConstrain.Instance.width);
        }

        // Restores the size before the assertion, so that a failure doesn't leave a changed screen
        // to other tests.
        Screen.Resize(width, height);
        Assert.Equal([1280, 1280, 1280], widths);
    }

    [Fact]
    public void EachQualitySetsItsValuesAndUnknownOnesBecomeTheLowest()
    {
        SystemSetting.ImageQuality = GameQuality.LOW;
        Assert.Equal((40, false), (SystemSetting.effectWeight, SystemSetting.realtimeShadowForMain));
        // NONE has no values of its own and is replaced by SUPER_LOW, in the property as well as
        // in the effect weight.
        SystemSetting.ImageQuality = GameQuality.NONE;
        Assert.Equal((GameQuality.SUPER_LOW, 20), (SystemSetting.ImageQuality, SystemSetting.effectWeight));
        SystemSetting.ImageQuality = GameQuality.HIGH;
        Assert.Equal((160, true), (SystemSetting.effectWeight, SystemSetting.realtimeShadowForNPC));
    }
}
