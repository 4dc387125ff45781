/*
 * Turns the XML of a cutscene into timed events, actors, movement tracks and curves for the
 * camera. The constructor does all the work: it sizes the curves by the length of the scene, reads
 * the child elements in file order, and bakes the camera last, because a shot ends where the next
 * one begins. Curves and tracks share one time grid, in which index i stands for second i /
 * PosesPerSecond. Input that an element's readers can't use ends in a PackException that points at
 * the element.
 */
using System.Globalization;
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Client.Presentation;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Storage;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>Reads a cutscene from its XML file. The attribute "at" of most elements is the second at which they happen.</summary>
internal sealed class CutsceneScript
{
    /// <summary>
    /// The rate of the curves and of the tracks for camera and actors. MakeCamera passes it on with
    /// the curves.
    /// </summary>
    public const int PosesPerSecond = 30;
    /// <summary>
    /// The node name of the camera's track.
    /// </summary>
    public const string Camera = "Camera";

    /// <summary>
    /// How long a Line of Words lasts if it has no "seconds".
    /// </summary>
    private const float DefaultLineSeconds = 4;

    private readonly string _file;
    /// <summary>
    /// In file order. BakeCamera expects their times to ascend.
    /// </summary>
    private readonly List<(float At, float Lens, (Vector3 From, Vector3 To)[] Views)> _shots = [];
    /// <summary>
    /// One value for each pose. Shades and returns stay 0 unless the scene has a Shade or a Return.
    /// </summary>
    private readonly float[] _lenses, _shades, _returns;

    public CutsceneScript(string file, XElement root)
    {
        _file = file;
        (Seconds, Scene) = (NumberOf(root, "seconds"), (int)NumberOf(root, "scene"));
        // The extra pose is for the end of the scene: 10 seconds make 301. The arrays must exist
        // before any element is read, since the curves and walks take their length from them.
        int poses = (int)(Seconds * PosesPerSecond) + 1;
        (_lenses, _shades, _returns) = (new float[poses], new float[poses], new float[poses]);
        foreach (var element in root.Elements())
            Read(element);
        if (_shots.Count == 0)
            throw Fault(root, "needs a Shot");
        BakeCamera();
    }

    public float Seconds { get; }

    public int Scene { get; }

    /// <summary>
    /// In the order of reading, not sorted by time: a walk adds its "Idle" before later elements
    /// add earlier events.
    /// </summary>
    public List<ComponentDraft> Events { get; } = [];

    public List<USeqDynamicUnit> Actors { get; } = [];

    /// <summary>
    /// Walks in file order, then the camera's track.
    /// </summary>
    public List<ClipTrack> Tracks { get; } = [];

    /// <summary>
    /// The cast matters: without it, the draft would hold an int. The curves are passed on as they
    /// are, not copied.
    /// </summary>
    public ComponentDraft MakeCamera() => new(typeof(CutsceneCamera))
    {
        [nameof(CutsceneCamera.PosesPerSecond)] = (float)PosesPerSecond,
        [nameof(CutsceneCamera.Lenses)] = _lenses,
        [nameof(CutsceneCamera.Shades)] = _shades,
        [nameof(CutsceneCamera.Returns)] = _returns,
    };

    private void Read(XElement element)
    {
        switch (element.Name.LocalName)
        {
            case "Shot": ReadShot(element); break;
            // Rises smoothly from 0 at "at" to 1 at the end of the scene.
            case "Return": Bake(_returns, [(NumberOf(element, "at"), 0), (Seconds, 1)], isSoft: true); break;
            // The text is a list of pairs of second and value, such as "0 1, 2 0", which gives 0.5
            // at second 1.
            case "Shade": Bake(_shades, [.. element.Value.Split(',').Select(pair => Pair(element, pair))], isSoft: false); break;
            case "Actor": ReadActor(element); break;
            case "Words": AddWords(element); break;
            case "Talk":
                AddSpan<VisibleDialogEvent>(element, nameof(VisibleDialogEvent.bShow),
                    (nameof(VisibleDialogEvent.talkId), TextOf(element, "talk")));
                break;
            case "Card":
                // A card is always shown by the same panel; "kind" and "of" choose what it shows.
                // A Window names its panel itself.
                AddSpan<VisiblePanelEvent>(
                    element, nameof(VisiblePanelEvent.bShow), (nameof(VisiblePanelEvent.panelName), nameof(CGShowPanel)),
                    (nameof(VisiblePanelEvent.type), (int)Enum.Parse<CGShowPanel.CGPanelEnum>(TextOf(element, "kind"))),
                    (nameof(VisiblePanelEvent.panelParams), TextOf(element, "of")));
                break;
            case "Window":
                AddSpan<VisiblePanelEvent>(element, nameof(VisiblePanelEvent.bShow),
                    (nameof(VisiblePanelEvent.panelName), TextOf(element, "name")));
                break;
            case "Music":
                AddSpan<ChangeBGSoundEvent>(element, nameof(ChangeBGSoundEvent.bPlay),
                    (nameof(ChangeBGSoundEvent.soundID), TextOf(element, "id")));
                break;
            case "Sound":
                AddSpan<SoundEvent>(element, nameof(SoundEvent.bPlay),
                    (nameof(SoundEvent.soundIds), new List<string> { TextOf(element, "id") }));
                break;
            case "Video": Add<PlayMovieEvent>(NumberOf(element, "at"), (nameof(PlayMovieEvent.movieName), TextOf(element, "name"))); break;
            default: throw Fault(element, "is nothing that a cutscene has");
        }
    }

    private void ReadShot(XElement shot)
    {
        var views = shot.Elements("View").Select(view => (VectorOf(view, "from"), VectorOf(view, "to"))).ToArray();
        if (views.Length == 0)
            throw Fault(shot, "needs a View");
        // The lens belongs to the whole shot, so it jumps at a cut and doesn't blend between
        // views.
        _shots.Add((NumberOf(shot, "at"), NumberOf(shot, "lens", 45), views));
    }

    /// <summary>Within a shot, the camera passes the views with equal time between them. Then it cuts to the next shot.</summary>
    private void BakeCamera()
    {
        var track = new ClipTrack { Node = Camera, Positions = new Vector3[_lenses.Length], Rotations = new Quaternion[_lenses.Length] };
        for (int pose = 0; pose < _lenses.Length; pose++)
        {
            float second = (float)pose / PosesPerSecond;
            // The tolerance lets a shot begin on its own pose despite rounding. Before the first
            // shot's time, the index would be -1, so the first shot stands in.
            int index = Math.Max(0, _shots.FindLastIndex(shot => shot.At <= second + 0.001f));
            var (at, lens, views) = _shots[index];
            float end = index + 1 < _shots.Count ? _shots[index + 1].At : Seconds;
            // A shot at 4 with the next at 8 is half done at second 6. The clamp holds the first
            // view before the shot's time.
            var view = CameraPaths.Along(views, Math.Clamp((second - at) / (end - at), 0, 1));
            (track.Positions[pose], track.Rotations[pose], _lenses[pose]) = (view.Position, view.Rotation, lens);
        }
        Tracks.Add(track);
    }

    private void ReadActor(XElement actor)
    {
        string name = TextOf(actor, "name");
        // Here "at" is a place on the ground, x and z, and not a second.
        var (position, facing) = (GroundPositionOf(actor, "at"), NumberOf(actor, "facing", 0));
        // A "model" makes the actor a StaticNpc, and its "role" isn't read. Without a model, the
        // role is required. The name links the actor to its events and its track.
        Actors.Add(new()
        {
            unitName = name,
            unitType = actor.Attribute("model") == null
                ? Enum.Parse<USeqDynamicUnits.CGUnitType>(TextOf(actor, "role"))
                : USeqDynamicUnits.CGUnitType.StaticNpc,
            modelPath = actor.Attribute("model")?.Value ?? "",
            unitPos = position,
            unitEulerAngles = new(0, facing, 0),
            unitScale = new(NumberOf(actor, "scale", 1)),
            needHeadName = actor.Attribute("named")?.Value == "true",
        });
        foreach (var act in actor.Elements("Do"))
            AddAction(NumberOf(act, "at"), name, TextOf(act, "action"), speed: 0);
        if (actor.Elements("Go").Any())
            Tracks.Add(BakeWalk(actor, name, position, facing));
    }

    /// <summary>
    /// Fills the whole track with the starting place, then lets each leg overwrite it from its
    /// start onwards. Legs must therefore be in order of time.
    /// </summary>
    private ClipTrack BakeWalk(XElement actor, string name, Vector3 position, float facing)
    {
        var track = new ClipTrack { Node = name, Positions = new Vector3[_lenses.Length], Rotations = new Quaternion[_lenses.Length] };
        Array.Fill(track.Positions, position);
        Array.Fill(track.Rotations, Angles.FromEuler(new(0, facing, 0)));
        foreach (var leg in actor.Elements("Go"))
        {
            var (at, seconds, to) = (NumberOf(leg, "at"), NumberOf(leg, "seconds"), GroundPositionOf(leg, "to"));
            var rotation = Angles.LookAlong(to - position);
            // Runs to the end of the scene, so that the actor stands at the goal until another leg
            // takes over. A leg at 2 that takes 3 seconds starts at pose 60, is halfway at pose
            // 105, and rests from pose 150.
            for (int pose = (int)(at * PosesPerSecond); pose < _lenses.Length; pose++)
            {
                float t = Math.Clamp(((float)pose / PosesPerSecond - at) / seconds, 0, 1);
                (track.Positions[pose], track.Rotations[pose]) = (Vector3.Lerp(position, to, t), rotation);
            }
            // The speed comes from the distance: 6 metres in 3 seconds give 2.
            AddAction(at, name, "Run", Vector3.Distance(position, to) / seconds);
            AddAction(at + seconds, name, "Idle", speed: 0);
            // The next leg starts where this one ended.
            position = to;
        }
        return track;
    }

    private void AddAction(float at, string name, string action, float speed) =>
        Add<ActorEvent>(at, (nameof(ActorEvent.unitName), name), (nameof(ActorEvent.Action), action), (nameof(ActorEvent.Speed), speed));

    /// <summary>
    /// Only the whole element has a start; its lines have durations. "talk" may be missing and is
    /// then empty.
    /// </summary>
    private void AddWords(XElement words)
    {
        var sentences = words.Elements("Line")
            .Select(line => new Talk { Content = line.Value.Trim(), Time = NumberOf(line, "seconds", DefaultLineSeconds) }).ToList();
        Add<VisibleWordEvent>(
            NumberOf(words, "at"),
            (nameof(VisibleWordEvent.Sentences), sentences), (nameof(VisibleWordEvent.talkId), words.Attribute("talk")?.Value ?? ""));
    }

    /// <summary>Adds an event, and a second one for its end if the element has one.</summary>
    private void AddSpan<T>(XElement element, string switchProperty, params (string, object)[] values) where T : SequenceEvent
    {
        Add<T>(NumberOf(element, "at"), values);
        // Music from 3 until 10 becomes two events with the same values. Only the one at 10 sets
        // the switch, to false; the first leaves it at its default.
        if (element.Attribute("until") != null)
            Add<T>(NumberOf(element, "until"), [.. values, (switchProperty, false)]);
    }

    private void Add<T>(float at, params (string Name, object Value)[] values) where T : SequenceEvent
    {
        var draft = new ComponentDraft(typeof(T)) { [nameof(SequenceEvent.Time)] = at };
        foreach (var (name, value) in values)
            draft[name] = value;
        Events.Add(draft);
    }

    /// <summary>
    /// Samples the keys at each pose. They must be in order of time; outside them, the nearest
    /// key's value holds.
    /// </summary>
    private static void Bake(float[] curve, (float At, float Value)[] keys, bool isSoft)
    {
        for (int pose = 0; pose < curve.Length; pose++)
        {
            float second = (float)pose / PosesPerSecond;
            // The first key after this second. With keys at 0 and 2, second 1 finds index 1 and
            // blends keys 0 and 1. Before the first key and after the last, both ends are the same
            // key, and t is 1 to avoid a division by zero.
            int next = Array.FindIndex(keys, key => key.At > second);
            var (from, to) = (keys[next < 0 ? ^1 : Math.Max(0, next - 1)], keys[next < 0 ? ^1 : next]);
            float t = to.At > from.At ? Math.Clamp((second - from.At) / (to.At - from.At), 0, 1) : 1;
            curve[pose] = float.Lerp(from.Value, to.Value, isSoft ? Curves.Smooth(0, 1, t) : t);
        }
    }

    /// <summary>
    /// NumbersIn throws unless there are exactly two numbers, so the default is never returned.
    /// </summary>
    private (float, float) Pair(XElement element, string text) =>
        NumbersIn(element, text, 2) is [var at, var value] ? (at, value) : default;

    private string TextOf(XElement element, string name) => element.Attribute(name)?.Value ?? throw Fault(element, $"needs \"{name}\"");

    /// <summary>
    /// The default replaces only a missing attribute. One that is present but malformed is still a
    /// fault.
    /// </summary>
    private float NumberOf(XElement element, string name, float? defaultValue = null) =>
        element.Attribute(name) == null && defaultValue != null ? defaultValue.Value : NumbersIn(element, TextOf(element, name), 1)[0];

    private Vector3 VectorOf(XElement element, string name) => new(NumbersIn(element, TextOf(element, name), 3));

    /// <summary>
    /// Takes x and z; the height is 0.
    /// </summary>
    private Vector3 GroundPositionOf(XElement element, string name) =>
        NumbersIn(element, TextOf(element, name), 2) is [var x, var z] ? new(x, 0, z) : default;

    private float[] NumbersIn(XElement element, string text, int count)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        // The invariant culture keeps the decimal point the same on every machine. NaN marks a
        // word that isn't a number, so the check below refuses it, as it does a wrong count.
        float[] numbers =
            [.. parts.Select(part => float.TryParse(part, CultureInfo.InvariantCulture, out float number) ? number : float.NaN)];
        return numbers.Length == count && !numbers.Any(float.IsNaN) ? numbers
            : throw Fault(element, $"has \"{text}\" where {count} numbers belong");
    }

    private PackException Fault(XElement element, string message)
    {
        // The position is 0 unless the XML was loaded with line information.
        var lineInfo = (IXmlLineInfo)element;
        return new(_file, $"{element.Name} {message}", lineInfo.LineNumber, lineInfo.LinePosition);
    }
}
