using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Quests.Talk;

/// <summary>
/// How the world looks during a talk: the two turn to each other, the camera looks over the player's shoulder, and nobody else is in the
/// picture. All of it is given back by <see cref="End"/>, whatever has become of them meanwhile.
/// </summary>
internal sealed class DialogueView
{
    /// <summary>The camera glides and people turn at this rate.</summary>
    private const float Rate = 5;

    private const int OtherPeople = GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Player | GameLayer.Mask_Effect;

    /// <summary>How high the camera stands, and at which height it looks.</summary>
    private const float Up = 1.85f, FaceHeight = 1.05f;

    /// <summary>To the listener's side, and behind him: over either shoulder, and where that won't do, past him.</summary>
    private static readonly Vector2[] s_besideListener =
        [new(1.6f, 2.4f), new(-1.6f, 2.4f), new(1.9f, 1.6f), new(-1.9f, 1.6f), new(2.2f, 0), new(-2.2f, 0)];

    /// <summary>Degrees: closer than in play, so that faces can be read.</summary>
    private const float Lens = 40;

    /// <summary>Whoever is so near to the player belongs to the company.</summary>
    private const float Company = 10;

    /// <summary>Seen from the speaker, where nobody listens.</summary>
    private static readonly Vector3 s_before = new(-0.26f, 2.1f, 3.96f);

    private readonly List<(Node Node, int Layer)> _layers = [];
    private readonly List<(GameObjectUnit Unit, Quaternion Before, Quaternion Now, bool TurnsBack)> _turned = [];
    /// <summary>Who talks, and whose body is still being loaded.</summary>
    private readonly List<string> _awaited = [];

    private (Dialogue Talk, DialogueTpl Row)? _late;
    private FirstPersonCameraControl? _follower;
    private Camera? _camera;
    private Vector3 _place;
    private Quaternion _turn;
    private (Vector3 Place, Quaternion Turn) _before;

    /// <summary>The body of the one who speaks.</summary>
    [LiveResult]
    public Node? Speaker { get; private set; }

    /// <summary>Who speaks may still be on his way into a scene that has just come. The view waits for him, the words don't.</summary>
    public void Begin(Dialogue talk, DialogueTpl row) => _late = TryBegin(talk, row) ? null : (talk, row);

    private bool TryBegin(Dialogue talk, DialogueTpl row)
    {
        var unit = FindUnit(talk.npcId);
        Speaker = unit?.ins.OrNull();
        if (unit == null || Speaker == null)
            return false;
        var listener = ObjectManager.mRole?.mDynamicUnit;
        if (listener?.ins != null)
        {
            Turn(unit, listener.position, turnsBack: true);
            Turn(listener, unit.position, turnsBack: false);
        }
        Focus([BodyOf(talk.npcId), ObjectManager.mRole?.mFBX, BodyOf(talk.npcId2), .. Others(talk, row)]);
        _awaited.AddRange(((string[])[talk.npcId, talk.npcId2]).Where(static config => config.Length > 0 && BodyOf(config) == null));
        MoveCamera(unit, listener, talk, row);
        return true;
    }

    /// <summary>Once a frame.</summary>
    public void Advance(float seconds)
    {
        if (_late is { } late)
            Begin(late.Talk, late.Row);
        LiftWhoArrives();
        float share = 1 - MathF.Exp(-Rate * seconds);
        foreach (var (unit, _, now, _) in _turned)
            unit.rotation = Quaternion.Slerp(unit.rotation, now, share);
        if (_follower == null || _camera == null)
            return;
        _camera.FieldOfView = float.Lerp(_camera.FieldOfView, Lens, share);
        _follower.Node.Position = Vector3.Lerp(_follower.Node.Position, _place, share);
        _follower.Node.Rotation = Quaternion.Slerp(_follower.Node.Rotation, _turn, share);
    }

    private void LiftWhoArrives()
    {
        for (int i = _awaited.Count - 1; i >= 0; i--)
        {
            if (BodyOf(_awaited[i]).OrNull() is not { } body)
                continue;
            Lift(body);
            _awaited.RemoveAt(i);
        }
    }

    public void End()
    {
        if (_late is { } late)
            LogSystem.LogWarning($"{late.Talk.npcId} wasn't there to speak");
        _late = null;
        _awaited.Clear();
        if (_camera != null)
        {
            _camera.EndOverride(this);
            if (_follower != null)
                _camera.FieldOfView = _follower.ViewField;
        }
        foreach (var (node, layer) in _layers)
            if (node != null)
                node.Layer = layer;
        _layers.Clear();
        foreach (var (unit, before, _, turnsBack) in _turned)
            if (turnsBack)
                unit.rotation = before;
        _turned.Clear();
        if (_follower != null)
        {
            (_follower.Node.Position, _follower.Node.Rotation) = (_before.Place, _before.Turn);
            _follower.Enabled = true;
        }
        (_follower, _camera, Speaker) = (null, null, null);
    }

    private static GameObjectUnit? FindUnit(string config)
    {
        if (config.Length == 0)
            return null;
        return SpecialCullingManager.taskNpcDic.GetValueOrDefault(config) ?? NearestOf(config)?.mDynamicUnit;
    }

    /// <summary>The model alone, without arrows and effects around it.</summary>
    private static Node? BodyOf(string config) =>
        config.Length == 0 ? null
            : SpecialCullingManager.taskNpcDic.TryGetValue(config, out var placed) ? placed.ins
            : NearestOf(config)?.mFBX;

    /// <summary>There may be several of a kind.</summary>
    private static CGameObject? NearestOf(string config)
    {
        var here = ObjectManager.mRole?.Position ?? default;
        return ObjectManager.mObjects.Values.Where(one => one.mConfig == config).MinBy(one => Vector3.DistanceSquared(one.Position, here));
    }

    /// <summary>Those beside the speaker who put in a word.</summary>
    private static IEnumerable<Node?> Others(Dialogue talk, DialogueTpl row) => ObjectManager.mObjects.Values
        .Where(one => one is CNpcObject && one.mConfig != talk.npcId && one.mConfig != talk.npcId2
            && row.TalkDataList.Exists(sentence => sentence.Name == one.Name)
            && ObjectManager.mRole is { } role && GameScene.FlatDistance(one.Position, role.Position) < Company)
        .Select(static one => one.mFBX);

    private void Turn(GameObjectUnit unit, Vector3 to, bool turnsBack)
    {
        var before = unit.rotation;
        unit.LookAt(to);
        _turned.Add((unit, before, unit.rotation, turnsBack));
        unit.rotation = before;
    }

    /// <summary>Leaves only those who talk in the picture.</summary>
    private void Focus(params ReadOnlySpan<Node?> speakers)
    {
        _camera = GameScene.mainScene?.mainCamera.OrNull();
        if (_camera == null)
            return;
        foreach (var speaker in speakers)
            if (speaker != null)
                Lift(speaker);
        _camera.Override(this, MaskRule.Without, OtherPeople);
    }

    private void Lift(Node node)
    {
        _layers.Add((node, node.Layer));
        node.Layer = GameLayer.Layer_Dialogue;
        for (int i = 0; i < node.ChildCount; i++)
            Lift(node.GetChild(i));
    }

    private void MoveCamera(GameObjectUnit speaker, GameObjectUnit? listener, Dialogue talk, DialogueTpl row)
    {
        _follower = talk.needTween ? Instance.Get<FirstPersonCameraControl>().OrNull() : null;
        if (_follower == null)
            return;
        _before = (_follower.Node.Position, _follower.Node.Rotation);
        _follower.Enabled = false;
        (_place, _turn) = talk.npcDialogPos != Vector3.Zero ? From(speaker, talk.npcDialogPos, talk.npcDialogRot)
            : row.CameraPos.Length > 0
                ? From(speaker, TemplateUtilTools.ParseVector3(row.CameraPos), TemplateUtilTools.ParseVector3(row.CameraRot))
            : listener != null ? OverShoulder(speaker.position, listener.position)
            : Towards(speaker.position + Vector3.Transform(s_before, speaker.rotation), speaker.position);
        _place = AboveGround(_place);
    }

    private static Vector3 AboveGround(Vector3 place) =>
        place with { Y = Math.Max(place.Y, (GameScene.mainScene?.SampleHeight(place, interpolation: true) ?? 0) + 0.5f) };

    private static (Vector3, Quaternion) From(GameObjectUnit speaker, Vector3 place, Vector3 angles) =>
        (speaker.position + Vector3.Transform(place, speaker.rotation), speaker.rotation * Angles.FromEuler(angles));

    private static (Vector3, Quaternion) OverShoulder(Vector3 speaker, Vector3 listener)
    {
        var way = (speaker - listener) with { Y = 0 };
        way = way.LengthSquared() < 0.01f ? Vector3.UnitZ : Vector3.Normalize(way);
        Vector3 side = new(way.Z, 0, -way.X);
        return Towards(EyeOf(ClearView.Choose(s_besideListener, EyeOf, speaker, listener, (speaker + listener) / 2)), speaker);

        Vector3 EyeOf(Vector2 beside) => AboveGround(listener + (side * beside.X) - (way * beside.Y) + (Vector3.UnitY * Up));
    }

    private static (Vector3, Quaternion) Towards(Vector3 place, Vector3 person) =>
        (place, Angles.LookAlong(person + (Vector3.UnitY * FaceHeight) - place));
}
