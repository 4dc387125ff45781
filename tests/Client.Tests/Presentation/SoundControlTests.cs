/*
 * Checks which AudioSources SoundControl puts on which node, how loud they are and when they play.
 * Scene music and interface sounds sit on the main camera's node, fight music on the node that
 * carries SoundControl, and other sounds on the node they are played for. A test requests a sound,
 * calls FinishLoading so that the source exists, and inspects it through SourcesOf. The
 * constructor turns the sound output on, and the tests that wait for a clip to end turn it off.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Role.Stages;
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

    private readonly Node _sounds;

    public SoundControlTests()
    {
        AuthoredTables.Register();
        World.Sound.HasOutput = true;
        SystemSetting.LoadDefaultConfig();
        _sounds = new("sounds");
        _sounds.AddComponent<SoundControl>();
    }

    [Fact]
    public void MusicPlaysOnceAndIsQuieterDuringSpeech()
    {
        Assert.True(SoundControl.PlayMusicBg(Music));
        // Asking again for the music that was already requested also succeeds but must not add a
        // second source.
        Assert.True(SoundControl.PlayMusicBg(Music));
        FinishLoading();
        var source = Assert.Single(SourcesOf(MainCamera.Node));
        float normalVolume = source.Volume;
        Assert.InRange(normalVolume, 0.1f, 1);

        // Adds a sound of type 4, which counts as speech and lowers the music. TryAdd keeps a row
        // that is already there instead of failing.
        TemplateManager.GetTemplateData<SoundsData>()!.OtherSounds.TryAdd("hello",
            new() { Id = "hello", clip = "Sounds/Roles/die1", type = 4, volume = 1 });
        var speaker = new Node("speaker");
        Assert.True(SoundControl.PlayObjectAudio(speaker, "hello", bCGAudio: false));
        FinishLoading();
        // Speech takes away at least half of the music's volume without silencing it.
        Assert.InRange(source.Volume, 0.01f, normalVolume / 2);
        // A change of the setting must reach the source at once, even while speech holds the music
        // down.
        SystemSetting.MusicVoice = 0;
        Assert.Equal(0, source.Volume);
        SystemSetting.MusicVoice = normalVolume;
        SoundControl.RemoveAudio(speaker);
        // Removing the speaker's sound ends the speech, and within a second the music must be back
        // at its former volume.
        Wait(1);
        Assert.Equal(normalVolume, source.Volume);
    }

    [Fact]
    public void MutedSoundsReturnAndDestroyedNodesLeaveNone()
    {
        var bell = new Node("bell");
        SoundControl.PlayObjectAudio(bell, "river", bCGAudio: false);
        // The same sound on the same node is not doubled, so one source is expected below.
        SoundControl.PlayObjectAudio(bell, "river", bCGAudio: false);
        FinishLoading();
        var source = Assert.Single(SourcesOf(bell));
        // Muting sets the volume to 0 and keeps the source, which is why the sound can come back
        // when the setting is turned on again.
        SystemSetting.Sound = false;
        Assert.Equal(0, source.Volume);
        SystemSetting.Sound = true;
        Assert.True(source.Volume > 0);

        bell.DestroyNow();
        Wait(1);
        // False means that nothing was left to remove: the bell's entry went with its node.
        Assert.False(SoundControl.RemoveAudio(bell));
        Assert.False(SoundControl.PlayObjectAudio(new("mute"), "no such sound", bCGAudio: false));
    }

    [Fact]
    public void FightMusicMutesTheScenesMusicUntilItEnds()
    {
        SoundControl.PlayMusicBg(Music);
        FinishLoading();
        var scene = Assert.Single(SourcesOf(MainCamera.Node));
        float normalVolume = scene.Volume;
        SoundControl.SetFightMusic(true);
        // A repeated start must not add a second fight source.
        SoundControl.SetFightMusic(true);
        FinishLoading();
        var fight = Assert.Single(SourcesOf(_sounds));
        // The scene's music is kept at volume 0 while the fight music takes over its normal
        // volume.
        Assert.Equal((0, normalVolume, true), (scene.Volume, fight.Volume, fight.IsPlaying));

        // A quest's step changes the scene's music meanwhile.
        SoundControl.PlayMusicBg("music_town");
        FinishLoading();
        // The source is looked up again because the new music may not use the old one. It has to
        // start silent, as the fight goes on.
        scene = Assert.Single(SourcesOf(MainCamera.Node));
        Assert.Equal((0, true), (scene.Volume, fight.IsPlaying));

        SoundControl.SetFightMusic(false);
        // No time passes here: ending the fight removes its source and restores the scene's music
        // within the call.
        Assert.Empty(SourcesOf(_sounds));
        Assert.Equal((normalVolume, true), (scene.Volume, scene.IsPlaying));
        SoundControl.SetFightMusic(true);
        // Stopping the music also ends the fight state. Otherwise the music started next would
        // stay at 0, since nobody calls SetFightMusic(false).
        SoundControl.StopMusicBack();
        SoundControl.PlayMusicBg(Music);
        FinishLoading();
        Assert.Equal(normalVolume, Assert.Single(SourcesOf(MainCamera.Node)).Volume);

        // A fight starts while the scene's music is still loading.
        SoundControl.PlayMusicBg("music_mountain");
        SoundControl.SetFightMusic(true);
        FinishLoading();
        Assert.Equal(0, Assert.Single(SourcesOf(MainCamera.Node)).Volume);
    }

    [Fact]
    public void MusicStartsAmongManySounds()
    {
        var role = SampleRole.Enter();
        MainCamera.Node.Position = role.Position + new Vector3(0, 2, 6);
        // Starts as many sounds as soundNum says, near both the role and the camera. Each gets its
        // own node, because repeats on one node would share a source.
        for (int i = 0; i < SystemSetting.soundNum; i++)
            Assert.True(SoundControl.PlayObjectAudio(new("brook") { Position = role.Position }, "river", bCGAudio: false));
        Assert.True(SoundControl.PlayMusicBg(Music));
        SoundControl.SetFightMusic(true);
        FinishLoading();
        Assert.Single(SourcesOf(_sounds));
    }

    [Fact]
    public void MusicPausesBetweenRepetitions()
    {
        World.Sound.HasOutput = false;
        SoundControl.PlayMusicBg(Music);
        FinishLoading();
        var source = Assert.Single(SourcesOf(MainCamera.Node));
        // The three waits look at 5, 25 and 62 seconds after the clip's end. The pause must
        // therefore last longer than 25 seconds and be over by 62.
        Wait(source.Clip!.Seconds + 5);
        Assert.False(source.IsPlaying);
        // Isplaying stays true during the pause, when the source itself is silent. It tells that
        // the music is still in charge, not that it can be heard.
        Assert.True(SoundControl.Isplaying(MainCamera.Node, Music));
        Wait(20);
        Assert.False(source.IsPlaying);
        Wait(37);
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void RepeatedSoundsReuseTheirSource()
    {
        World.Sound.HasOutput = false;
        var fighter = new Node("fighter");
        PlayAttackSound();
        var source = Assert.Single(SourcesOf(fighter));
        // The source must have finished by itself, so that the next call finds it idle and starts
        // it again.
        Wait(source.Clip!.Seconds + 1);
        Assert.False(source.IsPlaying);
        PlayAttackSound();
        Assert.Equal(source, Assert.Single(SourcesOf(fighter)));
        Assert.True(source.IsPlaying);

        void PlayAttackSound()
        {
            Assert.True(SoundControl.PlayObjectAudio(fighter, "skill_11101", bCGAudio: false));
            FinishLoading();
        }
    }

    [Fact]
    public void ClicksDoNotInterruptAFanfare()
    {
        const int Click = 118, Fanfare = 117;
        SoundControl.PlayUIAudio(Fanfare);
        FinishLoading();
        var fanfare = Assert.Single(SourcesOf(MainCamera.Node));
        // The fanfare needs some length, or it could end by itself during the clicks and the check
        // below would blame them.
        Assert.InRange(fanfare.Clip!.Seconds, 2, 12);
        for (int click = 0; click < 3; click++)
        {
            SoundControl.PlayUIAudio(Click);
            FinishLoading();
        }

        Assert.True(fanfare.IsPlaying);
        // One source is the fanfare's and the other is shared by the three clicks. A new source
        // for each click would make four.
        Assert.Equal(2, SourcesOf(MainCamera.Node).Length);
    }

    private static AudioSource[] SourcesOf(Node node)
    {
        var sources = new List<AudioSource>();
        node.GetComponents(sources);
        // Drops entries that compare equal to null, so that the counts above cover just the
        // sources that still exist.
        return [.. sources.Where(source => source != null)];
    }
}
