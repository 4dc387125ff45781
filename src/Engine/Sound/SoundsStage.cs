/*
 * Fills a window with controls to try out the mixer and spatial sound. Each world sound has two
 * nodes: a dot on the map, and a node in the world that carries the source. A Marker on the dot
 * copies its place to that node, and the source works out its loudness from there in every late
 * frame. Fill expects the window to hold the nodes that it looks up by name.
 */
using System.IO;
using System.Linq;
using System.Numerics;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Pointers;
using Orrin.Engine.Windows.Stages;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Sound;

/// <summary>Sounds that can be dragged around the listener, music, and the sounds of the windows.</summary>
public sealed class SoundsStage : WindowStage
{
    private const float UnitsPerMetre = 12;

    private static readonly (string Clip, float X, float Y)[] s_worldSounds =
        [("world/river", -150, 60), ("world/wind_bamboo", 130, 130), ("steps/role_stone_foot", 60, -90), ("world/market_crowd", -90, -150)];

    private static readonly string[] s_windowSounds =
        ["ui_click", "ui_tab", "ui_open", "ui_fail", "ui_reward", "ui_coins", "ui_task_done", "ui_level_up", "ui_equip",
            "ui_power_up", "ui_drink", "ui_inlay"];

    /// <summary>
    /// At the mixer's rate, this is half a second at about 382 Hz. It decays to about 0.25% of its
    /// level, so it doesn't end with a click. Sources whose clips aren't found share this object,
    /// so the mixer takes them for equal sounds.
    /// </summary>
    private static readonly AudioClip s_tone = new("tone",
        [.. Enumerable.Range(0, 24000).Select(i => MathF.Sin(i * 0.05f) * 0.3f * MathF.Exp(-i / 4000f))]);

    protected override void Fill(Node window)
    {
        // Must come before the first AddSource, since FindClip only searches bundles that are
        // open.
        World.Current.Bundles.OpenPacked("sounds");
        new Node("Ears").AddComponent<AudioListener>();
        var frame = window.Find("Frame")!;
        foreach (var (clip, x, y) in s_worldSounds)
            AddWorldSound(frame.Find("Field")!, clip, new(x, y));

        var side = frame.Find("Side")!;
        side.Find("Volume")!.GetComponent<Slider>()!.Changed.Add(value => World.Current.Sound.Volume = value);
        var music = AddSource(window, "music/login_music_01");
        music.Loops = true;
        side.Find("Music")!.GetComponent<Toggle>()!.Changed.Add(isOn => SetPlaying(music, isOn));
        foreach (string name in s_windowSounds)
            AddButton(side.Find("Sounds")!, name);
        side.Find("Playing")!.AddComponent<Counter>();
    }

    /// <summary>A clip from the asset store, or a plain tone if it isn't there.</summary>
    private static AudioClip FindClip(string name) =>
        World.Current.Bundles.Opened
            .Select(bundle => bundle.Load($"assets/assetdata/sounds/{name}.ogg")).OfType<AudioClip>().Append(s_tone).First();

    private static AudioSource AddSource(Node parent, string clip)
    {
        var source = new Node(clip, parent).AddComponent<AudioSource>();
        source.Clip = FindClip(clip);
        return source;
    }

    /// <summary>
    /// Off is not a pause: switching on again plays from the start.
    /// </summary>
    private static void SetPlaying(AudioSource source, bool isOn)
    {
        if (isOn)
            source.Play();
        else
            source.Stop();
    }

    private static void AddWorldSound(Node field, string clip, Vector2 position)
    {
        var dot = new Node(clip, field);
        dot.AddComponent<Area>().Size = new(28);
        dot.Area!.AnchoredPosition = position;
        dot.AddComponent<Image>().Style = "dot";
        var title = new Node("title", dot).AddComponent<Text>();
        title.Node.AddComponent<Area>().Size = new(160, 20);
        title.Node.Area!.AnchoredPosition = new(0, -22);
        (title.Content, title.FontSize, title.Align, title.Color) = (Path.GetFileName(clip), 14, Alignment.Centre, Palette.Paper);

        var source = AddSource(new Node("place"), clip);
        (source.Loops, source.IsSpatial, source.MinDistance, source.MaxDistance) = (true, true, 2, 25);
        var marker = dot.AddComponent<Marker>();
        marker.Source = source;
        marker.MoveSource();
        // Comes last, because a voice gets the loop setting only when it starts, and its first
        // loudness depends on the distances and the place.
        source.Play();
    }

    private static void AddButton(Node grid, string name)
    {
        var node = new Node(name, grid);
        node.AddComponent<Area>();
        node.AddComponent<Image>().Style = "button";
        var source = AddSource(node, "ui/" + name);
        // Play stops this source first, so a quick second click restarts the sound, while those of
        // other buttons go on.
        node.AddComponent<Button>().Clicked.Add(_ => source.Play());
        var title = new Node("title", node).AddComponent<Text>();
        title.Node.AddComponent<Area>().Stretch();
        (title.Content, title.FontSize, title.Align, title.Color) = (name, 15, Alignment.Centre, Palette.Paper);
    }

    /// <summary>Shows a source on the map. Dragging it moves the source.</summary>
    private sealed class Marker : PointerTarget
    {
        public AudioSource Source { get; set; } = null!;

        public override void OnDrag(PointerEvent pointer)
        {
            Node.Area!.AnchoredPosition = Node.Parent!.Area!.ToLocal(pointer.Position);
            MoveSource();
        }

        public void MoveSource()
        {
            var position = Node.Area!.AnchoredPosition / UnitsPerMetre;
            // The map's vertical axis becomes depth, and the height stays 0: a dot at (-150, 60)
            // puts the source at (-12.5, 0, 5). A listener at the origin is 13.5 away and, with
            // distances of 2 and 25, gets about 7% of the volume before panning.
            Source.Node.Position = new(position.X, 0, position.Y);
        }
    }

    /// <summary>
    /// Sounds that still fade out after a stop aren't counted. The node needs a Text beside this
    /// component.
    /// </summary>
    private sealed class Counter : Component
    {
        protected internal override void OnLateFrame() =>
            Node.GetComponent<Text>()!.Content = $"{World.Sound.PlayingCount} sounds play now.";
    }
}
