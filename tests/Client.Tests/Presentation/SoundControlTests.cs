using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Sound;

namespace Orrin.Client.Tests.Presentation;

public sealed class SoundControlTests : PanelFixture
{
    private const string Music = "music_valley";

    public SoundControlTests()
    {
        AuthoredTables.Register();
        World.Sound.HasOutput = true;
        SystemSetting.LoadDefaultConfig();
        new Node("sounds").AddComponent<SoundControl>();
    }

    [Fact]
    public void MusicPlaysOnceAndStepsBackWhileSomebodySpeaks()
    {
        Assert.True(SoundControl.PlayMusicBg(Music));
        Assert.True(SoundControl.PlayMusicBg(Music));
        Settle();
        var source = Assert.Single(SourcesOf(MainCamera.Node));
        float usual = source.Volume;
        Assert.InRange(usual, 0.1f, 1);

        TemplateManager.GetTemplateData<SoundsData>()!.OtherSounds.TryAdd("hello", new() { Id = "hello", clip = "Sounds/Roles/die1", type = 4, volume = 1 });
        var speaker = new Node("speaker");
        Assert.True(SoundControl.PlayObjectAudio(speaker, "hello", bCGAudio: false));
        Settle();
        Assert.InRange(source.Volume, 0.01f, usual / 2);
        SoundControl.RemoveAudio(speaker);
        Wait(1);
        Assert.Equal(usual, source.Volume);
    }

    [Fact]
    public void SilencedSoundsAndThoseOfDestroyedThingsLeaveNothingBehind()
    {
        var bell = new Node("bell");
        SoundControl.PlayObjectAudio(bell, "river", bCGAudio: false);
        SoundControl.PlayObjectAudio(bell, "river", bCGAudio: false);
        Settle();
        var source = Assert.Single(SourcesOf(bell));
        SystemSetting.Sound = false;
        Assert.Equal(0, source.Volume);
        SystemSetting.Sound = true;
        Assert.True(source.Volume > 0);

        bell.DestroyNow();
        Wait(1);
        Assert.False(SoundControl.RemoveAudio(bell));
        Assert.False(SoundControl.PlayObjectAudio(new("mute"), "no such sound", bCGAudio: false));
    }

    private static AudioSource[] SourcesOf(Node node)
    {
        var sources = new List<AudioSource>();
        node.GetComponents(sources);
        return [.. sources.Where(source => source != null)];
    }
}
