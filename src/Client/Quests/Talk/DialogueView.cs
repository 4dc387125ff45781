/*
 * Arranges the camera, the layers and the facing of the people for one dialogue, and puts them
 * back afterwards. Begin finds the speaker and records what will change; if the speaker is
 * missing, Advance tries again on each call. Advance also moves the camera and turns the people a
 * little further towards the targets that MoveCamera and Turn have computed. End restores what was
 * recorded in the lists and in the camera fields, so it has to follow each Begin.
 */
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Quests.Talk;

/// <summary>The view during a dialogue: it shows the speakers, and hides other characters.</summary>
internal sealed class DialogueView
{
    /// <summary>How quickly the camera moves and the people turn.</summary>
    private const float BlendRatePerSecond = 5;

    /// <summary>
    /// The camera leaves these layers out. Speakers stay visible because their models are moved to
    /// the dialogue layer, which isn't among them.
    /// </summary>
    private const int HiddenLayers = GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Player | GameLayer.Mask_Effect;

    /// <summary>The camera is this high above the listener's feet. It looks at a point this high above the speaker's feet.</summary>
    private const float CameraHeight = 1.85f, LookHeight = 1.05f;

    /// <summary>Possible positions of the camera: X to the listener's side, Y behind the listener. Earlier ones are preferred.</summary>
    private static readonly Vector2[] s_cameraOffsets =
        [new(1.6f, 2.4f), new(-1.6f, 2.4f), new(1.9f, 1.6f), new(-1.9f, 1.6f), new(2.2f, 0), new(-2.2f, 0)];

    /// <summary>Narrower than in play, so that faces look larger.</summary>
    private const float FieldOfViewDegrees = 40;

    /// <summary>Other NPCs who have a sentence in the dialogue are only shown within this distance of the role.</summary>
    private const float GroupRadius = 10;

    /// <summary>The default position of the camera relative to the speaker, if there is no listener.</summary>
    private static readonly Vector3 s_frontOffset = new(-0.26f, 2.1f, 3.96f);

    private readonly List<(Node Node, int Layer)> _layers = [];
    /// <summary>
    /// Now is the rotation to reach, Before the one to restore. Only units with TurnsBack get it
    /// back.
    /// </summary>
    private readonly List<(GameObjectUnit Unit, Quaternion Before, Quaternion Now, bool TurnsBack)> _turned = [];
    /// <summary>The ids of speakers who have no model yet.</summary>
    private readonly List<string> _pendingModels = [];

    /// <summary>
    /// Set only while a named speaker can't be found. A dialogue without a speaker isn't retried.
    /// </summary>
    private (Dialogue Talk, DialogueTpl Row)? _pendingView;
    private FirstPersonCameraControl? _cameraControl;
    private Camera? _camera;
    private Vector3 _position;
    private Quaternion _rotation;
    private (Vector3 Position, Quaternion Rotation) _cameraBefore;

    /// <summary>The node of the speaker's unit.</summary>
    [LiveResult]
    public Node? Speaker { get; private set; }

    /// <summary>Starts the view. If the speaker hasn't appeared yet, the view starts later, but the text doesn't wait.</summary>
    public void Begin(Dialogue talk, DialogueTpl row) => _pendingView = TryBegin(talk, row) || talk.npcId.Length == 0 ? null : (talk, row);

    /// <summary>
    /// Fails before it records or changes anything but Speaker, so repeated attempts don't add
    /// entries twice.
    /// </summary>
    private bool TryBegin(Dialogue talk, DialogueTpl row)
    {
        var unit = FindUnit(talk.npcId);
        Speaker = unit?.ins.OrNull();
        if (unit == null || Speaker == null)
            return false;
        var listener = ObjectManager.mRole?.mDynamicUnit;
        if (listener?.ins != null)
        {
            // The speaker returns to its old rotation at the end, while the player's role stays
            // turned towards it.
            Turn(unit, listener.position, turnsBack: true);
            Turn(listener, unit.position, turnsBack: false);
        }
        Focus([ModelOf(talk.npcId), ObjectManager.mRole?.mFBX, ModelOf(talk.npcId2), .. OtherSpeakers(talk, row)]);
        // A unit can exist before its model does. These ids are checked again in
        // ShowLoadedSpeakers, as their models would otherwise stay on a hidden layer.
        _pendingModels.AddRange(((string[])[talk.npcId, talk.npcId2]).Where(static config => config.Length > 0 && ModelOf(config) == null));
        MoveCamera(unit, listener, talk, row);
        return true;
    }

    public void Advance(float seconds)
    {
        if (_pendingView is { } pending)
            Begin(pending.Talk, pending.Row);
        ShowLoadedSpeakers();
        // Covers the same share of the remaining way in the same time at any frame rate. A frame
        // of 1/60 s covers about 8%, and after one second less than 1% is left.
        float blend = 1 - MathF.Exp(-BlendRatePerSecond * seconds);
        foreach (var (unit, _, now, _) in _turned)
            unit.rotation = Quaternion.Slerp(unit.rotation, now, blend);
        if (_cameraControl == null || _camera == null)
            return;
        _camera.FieldOfView = float.Lerp(_camera.FieldOfView, FieldOfViewDegrees, blend);
        _cameraControl.Node.Position = Vector3.Lerp(_cameraControl.Node.Position, _position, blend);
        _cameraControl.Node.Rotation = Quaternion.Slerp(_cameraControl.Node.Rotation, _rotation, blend);
    }

    private void ShowLoadedSpeakers()
    {
        // Runs backwards, so that RemoveAt doesn't shift entries that are still to be checked.
        for (int i = _pendingModels.Count - 1; i >= 0; i--)
        {
            if (ModelOf(_pendingModels[i]).OrNull() is not { } model)
                continue;
            MoveToDialogueLayer(model);
            _pendingModels.RemoveAt(i);
        }
    }

    /// <summary>
    /// Clears all it has restored, so a second call changes nothing.
    /// </summary>
    public void End()
    {
        if (_pendingView is { } pending)
            LogSystem.LogWarning($"{pending.Talk.npcId} wasn't there to speak");
        _pendingView = null;
        _pendingModels.Clear();
        if (_camera != null)
        {
            _camera.EndOverride(this);
            if (_cameraControl != null)
                _camera.FieldOfView = _cameraControl.ViewField;
        }
        // A node may have been destroyed during the dialogue, and is skipped then.
        foreach (var (node, layer) in _layers)
            if (node != null)
                node.Layer = layer;
        _layers.Clear();
        foreach (var (unit, before, _, turnsBack) in _turned)
            if (turnsBack)
                unit.rotation = before;
        _turned.Clear();
        // The camera is put back before its control is enabled, so that the control continues from
        // where it stopped.
        if (_cameraControl != null)
        {
            (_cameraControl.Node.Position, _cameraControl.Node.Rotation) = (_cameraBefore.Position, _cameraBefore.Rotation);
            _cameraControl.Enabled = true;
        }
        (_cameraControl, _camera, Speaker) = (null, null, null);
    }

    /// <summary>
    /// NPCs placed for quests take precedence over other objects with the same id. ModelOf searches
    /// in the same order, so both find the same character.
    /// </summary>
    private static GameObjectUnit? FindUnit(string config)
    {
        if (config.Length == 0)
            return null;
        return SpecialCullingManager.taskNpcDic.GetValueOrDefault(config) ?? NearestOf(config)?.mDynamicUnit;
    }

    private static Node? ModelOf(string config) =>
        config.Length == 0 ? null
            : SpecialCullingManager.taskNpcDic.TryGetValue(config, out var placed) ? placed.ins
            : NearestOf(config)?.mFBX;

    /// <summary>The nearest object with this id, since there may be several.</summary>
    private static CGameObject? NearestOf(string config)
    {
        // Without a role, distances are measured from the origin. If no object has the id, MinBy
        // returns null.
        var rolePosition = ObjectManager.mRole?.Position ?? default;
        return ObjectManager.mObjects.Values.Where(obj => obj.mConfig == config)
            .MinBy(obj => Vector3.DistanceSquared(obj.Position, rolePosition));
    }

    /// <summary>The other NPCs nearby who have a sentence in the dialogue.</summary>
    private static IEnumerable<Node?> OtherSpeakers(Dialogue talk, DialogueTpl row) => ObjectManager.mObjects.Values
        .Where(obj => obj is CNpcObject { Name.Length: > 0 } && obj.mConfig != talk.npcId && obj.mConfig != talk.npcId2
            && row.TalkDataList.Exists(sentence => sentence.Name == obj.Name)
            && ObjectManager.mRole is { } role && GameScene.FlatDistance(obj.Position, role.Position) < GroupRadius)
        .Select(static obj => obj.mFBX);

    /// <summary>
    /// Uses LookAt only to compute the target rotation, and then undoes it, so that Advance can
    /// turn the unit gradually.
    /// </summary>
    private void Turn(GameObjectUnit unit, Vector3 to, bool turnsBack)
    {
        var before = unit.rotation;
        unit.LookAt(to);
        _turned.Add((unit, before, unit.rotation, turnsBack));
        unit.rotation = before;
    }

    /// <summary>Hides effects, and all characters except the speakers.</summary>
    private void Focus(params ReadOnlySpan<Node?> speakers)
    {
        // Without a main camera nothing is hidden, and Advance leaves the view alone.
        _camera = GameScene.mainScene?.mainCamera.OrNull();
        if (_camera == null)
            return;
        foreach (var speaker in speakers)
            if (speaker != null)
                MoveToDialogueLayer(speaker);
        _camera.Override(this, MaskRule.Without, HiddenLayers);
    }

    private void MoveToDialogueLayer(Node node)
    {
        // The layer is recorded for each node before it changes, since the children may be on
        // other layers than their parent.
        _layers.Add((node, node.Layer));
        node.Layer = GameLayer.Layer_Dialogue;
        for (int i = 0; i < node.ChildCount; i++)
            MoveToDialogueLayer(node.GetChild(i));
    }

    /// <summary>
    /// Only computes the target; Advance moves the camera there. The position comes from the
    /// dialogue, else from its table row, else from over the listener's shoulder, else from in
    /// front of the speaker. Without needTween, the camera stays under its usual control.
    /// </summary>
    private void MoveCamera(GameObjectUnit speaker, GameObjectUnit? listener, Dialogue talk, DialogueTpl row)
    {
        _cameraControl = talk.needTween ? Instance.Get<FirstPersonCameraControl>().OrNull() : null;
        if (_cameraControl == null)
            return;
        _cameraBefore = (_cameraControl.Node.Position, _cameraControl.Node.Rotation);
        _cameraControl.Enabled = false;
        (_position, _rotation) = talk.npcDialogPos != Vector3.Zero ? From(speaker, talk.npcDialogPos, talk.npcDialogRot)
            : row.CameraPos.Length > 0
                ? From(speaker, TemplateUtilTools.ParseVector3(row.CameraPos), TemplateUtilTools.ParseVector3(row.CameraRot))
            : listener != null ? OverShoulder(speaker.position, listener.position)
            : LookAt(speaker.position + Vector3.Transform(s_frontOffset, speaker.rotation), speaker.position);
        _position = AboveGround(_position);
    }

    /// <summary>
    /// Keeps the camera at least 0.5 above the ground: over ground at 3, a height of 2 becomes 3.5,
    /// and 5 stays. Without a scene, the ground counts as 0.
    /// </summary>
    private static Vector3 AboveGround(Vector3 position) =>
        position with { Y = Math.Max(position.Y, (GameScene.mainScene?.SampleHeight(position, interpolation: true) ?? 0) + 0.5f) };

    /// <summary>
    /// Offset and angles are relative to the speaker's rotation. Turn has already undone its
    /// LookAt, so this is the rotation from before the dialogue.
    /// </summary>
    private static (Vector3, Quaternion) From(GameObjectUnit speaker, Vector3 offset, Vector3 angles) =>
        (speaker.position + Vector3.Transform(offset, speaker.rotation), speaker.rotation * Angles.FromEuler(angles));

    private static (Vector3, Quaternion) OverShoulder(Vector3 speaker, Vector3 listener)
    {
        var direction = (speaker - listener) with { Y = 0 };
        // Closer than 0.1 on the ground, the two give no usable direction, and normalizing zero
        // would give NaN. A fixed direction is used instead.
        direction = direction.LengthSquared() < 0.01f ? Vector3.UnitZ : Vector3.Normalize(direction);
        Vector3 side = new(direction.Z, 0, -direction.X);
        // With the listener at the origin and the speaker at (0, 0, 3), the direction is (0, 0, 1)
        // and the side (1, 0, 0). The first offset then puts the camera at (1.6, 1.85, -2.4) on
        // flat ground at 0.
        return LookAt(EyeOf(ClearView.Choose(s_cameraOffsets, EyeOf, speaker, listener, (speaker + listener) / 2)), speaker);

        Vector3 EyeOf(Vector2 beside) =>
            AboveGround(listener + (side * beside.X) - (direction * beside.Y) + (Vector3.UnitY * CameraHeight));
    }

    /// <summary>
    /// Looks at a point above the person's feet, not at the feet, which is where a unit's position
    /// is.
    /// </summary>
    private static (Vector3, Quaternion) LookAt(Vector3 position, Vector3 person) =>
        (position, Angles.LookAlong(person + (Vector3.UnitY * LookHeight) - position));
}
