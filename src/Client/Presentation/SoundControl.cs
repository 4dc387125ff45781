using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays the sounds of the sound table: music, windows, voices and whatever sounds in the scene. Only some things sound at once; the
/// nearest to the player's role do. Each operation tells whether the sound plays or will play.
/// </summary>
public sealed partial class SoundControl : Component
{
    private const int Music = 0;
    private const int Window = 1;
    private const int SceneSound = 2;
    private const int Voice = 4;
    private const int FramesBetweenSweeps = 30;

    private static SoundControl? s_current;

    private readonly Dictionary<Node, List<PlayingSound>> _dicAudio = [];

    /// <summary>Sounds that have fallen silent, for the next time. Their clips stay loaded as long as their nodes are there.</summary>
    private readonly SoundPool _resting = new();

    /// <summary>Sounds whose sources belong to others, and those of the windows.</summary>
    private readonly Dictionary<AudioSource, PlayingSound> _lent = [];
    private AudioSource? _uiAudioSource;
    private AudioSource? _fanfareSource;
    private AudioSource? _uiAudioSourceTaskDialogue;
    private string _curPlayingSound = "";

    [LiveResult]
    private static SoundControl? Current => s_current.OrNull();

    [LiveResult]
    private static Node? Ear => GameOrrin.mMineCamera.OrNull();

    /// <summary>Plays a sound of the windows by its number in the table.</summary>
    public static void PlayUIAudio(int index)
    {
        if (Current is not { } player || TemplateManager.GetTemplateData<SoundsData>()?.UISounds.GetValueOrDefault(index) is not { } row)
            return;
        if (player._uiAudioSource.OrNull() is { } last && player._lent.TryGetValue(last, out var playing) && playing.IsFanfare)
            (player._uiAudioSource, player._fanfareSource) = (player._fanfareSource, last);
        player.PlayFlat(ref player._uiAudioSource, row);
    }

    /// <summary>Plays what somebody says in a dialogue, in place of the line before.</summary>
    public static void PlayUIAudio_TaskDialogue(string id)
    {
        if (Current is { } player && TemplateManager.GetTemplateData<SoundsData>()?.GetTemplate(id) is { } row)
            player.PlayFlat(ref player._uiAudioSourceTaskDialogue, row);
    }

    /// <summary>Plays a sound on a node. During a cutscene only the cutscene's own are heard.</summary>
    public static bool PlayObjectAudio(Node? player, string id, bool bCGAudio)
    {
        if (player == null || id.Length == 0 || (SequenceControl.isTotlePlaying && !bCGAudio))
            return false;
        return FindRow(id) is { } row && Current?.PlayAudio(row, player) == true;
    }

    /// <summary>Plays the music of the scene in place of any other.</summary>
    public static bool PlayMusicBg(string id)
    {
        if (Ear is not { } ear || id.Length == 0)
            return false;
        if (Isplaying(ear, id))
            return true;
        RemoveAudio(ear);
        return PlayObjectAudio(ear, id, bCGAudio: true);
    }

    /// <summary>Plays a sample for a window, in place of the one before.</summary>
    public static bool PlayObjectAudio4UI(Node? player, string id)
    {
        var current = Current;
        if (current == null || player == null || id.Length == 0 || SequenceControl.isTotlePlaying)
            return false;
        if (current._curPlayingSound.Length > 0 && Ear is { } ear)
            RemoveAudio(ear, current._curPlayingSound);
        if (FindRow(id) is not { } row)
            return false;
        current._curPlayingSound = id;
        return current.PlayAudio(row, player);
    }

    /// <summary>Lets steps sound as long as they are not stopped.</summary>
    public static bool PlayObjectFootAudio(AudioSource? source, string id)
    {
        if (Current is not { } player || !SystemSetting.Sound || source == null || id.Length == 0)
            return false;
        if (player._lent.TryGetValue(source, out var playing) && playing.Row.Id == id && source.IsPlaying)
            return true;
        source.Stop();
        return FindRow(id) is { } row && player.Lend(source, row);
    }

    public static bool StopObjectFootAudio(AudioSource? source)
    {
        if (Current is not { } player || source == null)
            return false;
        if (player._lent.Remove(source, out var playing))
            playing.End();
        return true;
    }

    public static bool StopObjectAudio(Node? player, string id) => RemoveAudio(player, id);

    /// <summary>Ends all sounds of a node.</summary>
    public static bool RemoveAudio(Node? player) => End(player, static _ => true);

    /// <summary>Ends a sound of a node. False when the node has no sounds at all.</summary>
    public static bool RemoveAudio(Node? player, string id) => id.Length > 0 && End(player, sound => sound.Row.Id == id);

    public static bool StopLoopSound(Node? player) => End(player, static sound => sound.Row.Loop);

    public static void StopMusicBack()
    {
        RemoveAudio(Ear);
        RemoveAudio(FightNode);
    }

    public static bool Isplaying(Node? player, string id) => SoundsOf(player).Exists(sound => sound.Row.Id == id);

    /// <summary>Plays a sound again that the node has.</summary>
    public static void PlayExistAudioSource(Node? player, string id) => SoundsOf(player).Find(sound => sound.Row.Id == id)?.Source.Play();

    protected override void OnCreated()
    {
        s_current = this;
        Scene.Weather.LightningCurve.PlayerSound = static (player, id, isCutscene) => PlayObjectAudio(player, id, isCutscene);
        SceneSoundPlay.PlayObjectAudio = PlayObjectAudio;
        Listen();
    }

    protected override void OnFrame()
    {
        if (World.Clock.FrameCount % FramesBetweenSweeps == 0)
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

    private static bool End(Node? player, Predicate<PlayingSound> isMeant)
    {
        // A destroyed node may still have an entry.
        if (Current is not { } current || ReferenceEquals(player, null) || !current._dicAudio.TryGetValue(player!, out var sounds))
            return false;
        for (int i = sounds.Count - 1; i >= 0; i--)
            if (isMeant(sounds[i]))
                current.Silence(player!, sounds, i);
        if (sounds.Count == 0)
            current.Forget(player!, sounds);
        return true;
    }

    private static bool IsRefused(SoundTpl row) => row.type switch
    {
        Music => !SystemSetting.Music,
        Window or SceneSound => !SystemSetting.Sound && !row.Loop,
        Voice => !SystemSetting.RoleSound,
        _ => false,
    };

    private bool PlayAudio(SoundTpl row, Node player)
    {
        if (IsRefused(row) || (!_dicAudio.ContainsKey(player) && !MakeRoomFor(player)))
            return false;
        if (row.Loop && Isplaying(player, row.Id))
            return true;
        float volume = VolumeOf(row);
        if (_resting.Take(player, row) is { } rested)
        {
            _dicAudio[player].Add(rested);
            rested.PlayAgain(volume);
        }
        else
        {
            var started = new PlayingSound(player.AddComponent<AudioSource>(), row);
            _dicAudio[player].Add(started);
            started.Load(volume);
        }

        if (row.type == Voice)
            Duck();
        return true;
    }

    /// <summary>
    /// Lets a node sound, if need be instead of the one that is farthest from the player's role. False when that is the new one.
    /// </summary>
    private bool MakeRoomFor(Node player)
    {
        if (_dicAudio.Count >= SystemSetting.soundNum && ObjectManager.mRole is { } role)
        {
            var farthest = FindFarthest(role.Position);
            if (farthest != null && WayOnGround(player, role.Position) > WayOnGround(farthest, role.Position))
                return false;
            RemoveAudio(farthest);
        }

        _dicAudio.Add(player, ListPool<PlayingSound>.Get());
        return true;
    }

    [LiveResult]
    private Node? FindFarthest(Vector3 place)
    {
        Node? farthest = null;
        var (ear, fights) = (Ear, FightNode);
        foreach (var node in _dicAudio.Keys)
            if (node != null && node != ear && node != fights
                && (farthest == null || WayOnGround(node, place) > WayOnGround(farthest, place)))
                farthest = node;
        return farthest;
    }

    private static float WayOnGround(Node node, Vector3 place) =>
        (new Vector2(node.Position.X, node.Position.Z) - new Vector2(place.X, place.Z)).LengthSquared();

    /// <summary>Ends one of a node's sounds. What may come again soon, like a blow, only rests.</summary>
    private void Silence(Node player, List<PlayingSound> sounds, int place)
    {
        var sound = sounds[place];
        sounds.RemoveAt(place);
        if (player == null || !sound.TryRest())
        {
            sound.EndWithSource();
            return;
        }

        _resting.Keep(player, sound);
    }

    private void Forget(Node player, List<PlayingSound> sounds)
    {
        _dicAudio.Remove(player);
        ListPool<PlayingSound>.Recycle(sounds);
    }

    private void PlayFlat(ref AudioSource? source, SoundTpl row)
    {
        if (!SystemSetting.Sound || Ear is not { } ear)
            return;
        if (source == null)
            source = ear.AddComponent<AudioSource>();
        Lend(source, row);
    }

    private bool Lend(AudioSource source, SoundTpl row)
    {
        if (_lent.Remove(source, out var before))
            before.End();
        _lent[source] = new(source, row);
        _lent[source].Load(row.volume * SystemSetting.SoundVoice);
        return true;
    }

    /// <summary>Forgets what has fallen silent or is gone.</summary>
    private void ClearAudios()
    {
        // Entries may go while a dictionary is walked through.
        foreach (var (player, sounds) in _dicAudio)
        {
            for (int i = sounds.Count - 1; i >= 0; i--)
                if (sounds[i] is { IsOver: true, Row.Loop: false } || sounds[i].Source == null)
                    Silence(player, sounds, i);
                else
                    sounds[i].GoOn(World.Clock.RealTime);
            if (sounds.Count == 0 || player == null)
                Forget(player!, sounds);
        }

        _resting.Clear();
        foreach (var (source, sound) in _lent)
        {
            if (source != null)
                continue;
            sound.End();
            _lent.Remove(source!);
        }

        if (_isDucked && !_dicAudio.Values.Any(static sounds => sounds.Exists(static sound => sound.Row.type == Voice)))
            RecoverBGVolume();
    }
}
