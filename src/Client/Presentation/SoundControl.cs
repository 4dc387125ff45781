using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays the sounds of the sound table: music, windows, voices and the scene. Only a limited number of nodes sound at once, those nearest
/// to the player's role. Windows and footsteps don't count.
/// </summary>
public sealed partial class SoundControl : Component
{
    private const int MusicType = 0;
    private const int WindowType = 1;
    private const int SceneSoundType = 2;
    private const int VoiceType = 4;
    private const int FramesBetweenCleanups = 30;

    private static SoundControl? s_current;

    private readonly Dictionary<Node, List<PlayingSound>> _dicAudio = [];

    /// <summary>Finished sounds for reuse. Their clips stay loaded as long as their nodes exist.</summary>
    private readonly SoundPool _finished = new();

    /// <summary>Sounds on sources that belong to other components, and those of the windows.</summary>
    private readonly Dictionary<AudioSource, PlayingSound> _bySource = [];
    private AudioSource? _uiAudioSource;
    private AudioSource? _fanfareSource;
    private AudioSource? _uiAudioSourceTaskDialogue;
    private string _curPlayingSound = "";

    [LiveResult]
    private static SoundControl? Current => s_current.OrNull();

    [LiveResult]
    private static Node? Listener => GameOrrin.mMineCamera.OrNull();

    /// <summary>Plays a sound of the windows by its number in the table.</summary>
    public static void PlayUIAudio(int index)
    {
        if (Current is not { } player || TemplateManager.GetTemplateData<SoundsData>()?.UISounds.GetValueOrDefault(index) is not { } row)
            return;
        if (player._uiAudioSource.OrNull() is { } last && player._bySource.TryGetValue(last, out var playing) && playing.IsFanfare)
            (player._uiAudioSource, player._fanfareSource) = (player._fanfareSource, last);
        player.PlayUnpositioned(ref player._uiAudioSource, row);
    }

    /// <summary>Plays the sound of a guide's step in place of the one before.</summary>
    public static void PlayUIAudio_TaskDialogue(string id)
    {
        if (Current is { } player && TemplateManager.GetTemplateData<SoundsData>()?.GetTemplate(id) is { } row)
            player.PlayUnpositioned(ref player._uiAudioSourceTaskDialogue, row);
    }

    /// <summary>Plays a sound on a node. During a cutscene, it only starts with <paramref name="bCGAudio"/>.</summary>
    public static bool PlayObjectAudio(Node? player, string id, bool bCGAudio)
    {
        if (player == null || id.Length == 0 || (SequenceControl.isTotlePlaying && !bCGAudio))
            return false;
        return FindRow(id) is { } row && Current?.PlayAudio(row, player) == true;
    }

    /// <summary>Plays music in place of the current one.</summary>
    public static bool PlayMusicBg(string id)
    {
        if (Listener is not { } listener || id.Length == 0)
            return false;
        if (Isplaying(listener, id))
            return true;
        RemoveAudio(listener);
        return PlayObjectAudio(listener, id, bCGAudio: true);
    }

    /// <summary>Plays a sound for a window. Ends the one before if that was played on the camera.</summary>
    public static bool PlayObjectAudio4UI(Node? player, string id)
    {
        var current = Current;
        if (current == null || player == null || id.Length == 0 || SequenceControl.isTotlePlaying)
            return false;
        if (current._curPlayingSound.Length > 0 && Listener is { } listener)
            RemoveAudio(listener, current._curPlayingSound);
        if (FindRow(id) is not { } row)
            return false;
        current._curPlayingSound = id;
        return current.PlayAudio(row, player);
    }

    /// <summary>Plays footsteps until they are stopped.</summary>
    public static bool PlayObjectFootAudio(AudioSource? source, string id)
    {
        if (Current is not { } player || !SystemSetting.Sound || source == null || id.Length == 0)
            return false;
        if (player._bySource.TryGetValue(source, out var playing) && playing.Row.Id == id && source.IsPlaying)
            return true;
        source.Stop();
        return FindRow(id) is { } row && player.PlayOn(source, row);
    }

    public static bool StopObjectFootAudio(AudioSource? source)
    {
        if (Current is not { } player || source == null)
            return false;
        if (player._bySource.Remove(source, out var playing))
            playing.End();
        return true;
    }

    public static bool StopObjectAudio(Node? player, string id) => RemoveAudio(player, id);

    /// <summary>Ends the sounds that <see cref="PlayObjectAudio"/> has started on a node.</summary>
    public static bool RemoveAudio(Node? player) => End(player, static _ => true);

    /// <summary>Ends a sound of a node. False without an id, or when the node has no sounds at all.</summary>
    public static bool RemoveAudio(Node? player, string id) => id.Length > 0 && End(player, sound => sound.Row.Id == id);

    public static bool StopLoopSound(Node? player) => End(player, static sound => sound.Row.Loop);

    public static void StopMusicBack()
    {
        RemoveAudio(Listener);
        RemoveAudio(FightNode);
    }

    public static bool Isplaying(Node? player, string id) => SoundsOf(player).Exists(sound => sound.Row.Id == id);

    /// <summary>Plays a sound again that the node already has.</summary>
    public static void PlayExistAudioSource(Node? player, string id) => SoundsOf(player).Find(sound => sound.Row.Id == id)?.Source.Play();

    protected override void OnCreated()
    {
        s_current = this;
        Scene.Weather.LightningCurve.PlayerSound = static (player, id, isCutscene) => PlayObjectAudio(player, id, isCutscene);
        SceneSoundPlay.PlayObjectAudio = PlayObjectAudio;
        SubscribeToSettings();
    }

    protected override void OnFrame()
    {
        if (World.Clock.FrameCount % FramesBetweenCleanups == 0)
            ClearAudios();
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_current, this))
            s_current = null;
    }

    private static SoundTpl? FindRow(string id)
    {
        var row = TemplateManager.GetTemplateData<SoundsData>()?.OtherSounds.GetValueOrDefault(id);
        if (row == null)
            LogSystem.LogWarning("not found sound file : ", id);
        return row;
    }

    private static List<PlayingSound> SoundsOf(Node? player) =>
        player != null && Current?._dicAudio.TryGetValue(player, out var sounds) == true ? sounds : [];

    private static bool End(Node? player, Predicate<PlayingSound> matches)
    {
        // A destroyed node may still have an entry.
        if (Current is not { } current || ReferenceEquals(player, null) || !current._dicAudio.TryGetValue(player!, out var sounds))
            return false;
        for (int i = sounds.Count - 1; i >= 0; i--)
            if (matches(sounds[i]))
                current.EndSound(player!, sounds, i);
        if (sounds.Count == 0)
            current.RemoveNode(player!, sounds);
        return true;
    }

    private static bool IsRefused(SoundTpl row) => row.type switch
    {
        MusicType => !SystemSetting.Music,
        WindowType or SceneSoundType => !SystemSetting.Sound && !row.Loop,
        VoiceType => !SystemSetting.RoleSound,
        _ => false,
    };

    private bool PlayAudio(SoundTpl row, Node player)
    {
        if (IsRefused(row) || (!_dicAudio.ContainsKey(player) && !MakeRoomFor(player)))
            return false;
        if (row.Loop && Isplaying(player, row.Id))
            return true;
        float volume = VolumeOf(row);
        if (_finished.Take(player, row) is { } reused)
        {
            _dicAudio[player].Add(reused);
            reused.PlayAgain(volume);
        }
        else
        {
            var started = new PlayingSound(player.AddComponent<AudioSource>(), row);
            _dicAudio[player].Add(started);
            started.Load(volume);
        }

        if (row.type == VoiceType)
            Duck();
        return true;
    }

    /// <summary>
    /// Registers a node, if necessary in place of the one that is farthest from the player's role. False if the new one is the farthest.
    /// Music always has room.
    /// </summary>
    private bool MakeRoomFor(Node player)
    {
        if (_dicAudio.Count >= SystemSetting.soundNum && player != Listener && player != FightNode && ObjectManager.mRole is { } role)
        {
            var farthest = FindFarthest(role.Position);
            if (farthest != null && HorizontalDistanceSquared(player, role.Position) > HorizontalDistanceSquared(farthest, role.Position))
                return false;
            RemoveAudio(farthest);
        }

        _dicAudio.Add(player, ListPool<PlayingSound>.Get());
        return true;
    }

    [LiveResult]
    private Node? FindFarthest(Vector3 position)
    {
        Node? farthest = null;
        var (listener, fightNode) = (Listener, FightNode);
        foreach (var node in _dicAudio.Keys)
            if (node != null && node != listener && node != fightNode
                && (farthest == null || HorizontalDistanceSquared(node, position) > HorizontalDistanceSquared(farthest, position)))
                farthest = node;
        return farthest;
    }

    private static float HorizontalDistanceSquared(Node node, Vector3 position) =>
        (new Vector2(node.Position.X, node.Position.Z) - new Vector2(position.X, position.Z)).LengthSquared();

    /// <summary>Ends one of a node's sounds. One that doesn't loop, such as a hit, may be kept for reuse.</summary>
    private void EndSound(Node player, List<PlayingSound> sounds, int index)
    {
        var sound = sounds[index];
        sounds.RemoveAt(index);
        if (player == null || !sound.TryRest())
        {
            sound.EndWithSource();
            return;
        }

        _finished.Add(player, sound);
    }

    private void RemoveNode(Node player, List<PlayingSound> sounds)
    {
        _dicAudio.Remove(player);
        ListPool<PlayingSound>.Recycle(sounds);
    }

    private void PlayUnpositioned(ref AudioSource? source, SoundTpl row)
    {
        if (!SystemSetting.Sound || Listener is not { } listener)
            return;
        if (source == null)
            source = listener.AddComponent<AudioSource>();
        PlayOn(source, row);
    }

    private bool PlayOn(AudioSource source, SoundTpl row)
    {
        if (_bySource.Remove(source, out var before))
            before.End();
        _bySource[source] = new(source, row);
        _bySource[source].Load(row.volume * SystemSetting.SoundVoice);
        return true;
    }

    /// <summary>Removes finished sounds and destroyed nodes.</summary>
    private void ClearAudios()
    {
        // A dictionary allows removals while it is enumerated.
        foreach (var (player, sounds) in _dicAudio)
        {
            for (int i = sounds.Count - 1; i >= 0; i--)
                if (sounds[i] is { IsOver: true, Row.Loop: false } || sounds[i].Source == null)
                    EndSound(player, sounds, i);
                else
                    sounds[i].RestartAfterPause(World.Clock.RealTime);
            if (sounds.Count == 0 || player == null)
                RemoveNode(player!, sounds);
        }

        _finished.Clear();
        foreach (var (source, sound) in _bySource)
        {
            if (source != null)
                continue;
            sound.End();
            _bySource.Remove(source!);
        }

        if (_isDucked && !_dicAudio.Values.Any(static sounds => sounds.Exists(static sound => sound.Row.type == VoiceType)))
            RecoverBGVolume();
    }
}
