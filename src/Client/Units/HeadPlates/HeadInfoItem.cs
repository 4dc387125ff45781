using System.Numerics;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// The plate with the name above a head. Text and colour are in HeadInfoItem.Name.cs, visibility and size in HeadInfoItem.Visibility.cs.
/// </summary>
[Layout("PlayerHeadPanel/NpcName")]
public partial class HeadInfoItem : SubItemLogic
{
    /// <summary>A resting plate ignores shorter movements of the head on the canvas, so that names don't move with the breathing.</summary>
    private const float RestTolerance = 2;

    /// <summary>A head that moves no further than this on the canvas in a frame is still.</summary>
    private const float MoveThreshold = 0.1f;

    /// <summary>A plate follows its head exactly until the head has been still for this long. Then it rests.</summary>
    private const double RestSeconds = 0.25;

    /// <summary>Speech wraps beyond this width.</summary>
    private const float MaxTalkWidth = 220;

    /// <summary>A guild's builder stands inside the building, so the name is shown this high above the builder.</summary>
    private const float BuilderHeight = 12;

    /// <summary>How far a cart's plate is below that of its driver.</summary>
    private const float DriverOffset = 10;

    private static readonly Vector3 s_offScreen = new(1000);

    private Text? _nameText;
    private Node? _taskFlagImage;
    private Node? _goTalk;
    private Text? _textTalk;
    private Node? _cgHeadPoint;
    private Vector3 _offset;
    private float _defaultFontSize;
    private double _secondsToRest;

    public CGameObject? obj { get; private set; }

    internal virtual PlayerHeadPanel.HeadInfoType Kind => PlayerHeadPanel.HeadInfoType.Other;

    /// <summary>The node that the plate follows: the head, else the unit's root.</summary>
    [LiveResult]
    private Node? Head => (Driver ?? obj)?.headpoint.OrNull() ?? (Driver ?? obj)?.mVisualTrans.OrNull();

    /// <summary>If this is a cart's plate: the driver, or else the first player linked to the cart, who sits where it would be.</summary>
    private CGameObject? Driver => !CNpcObject.bConvoyNpc(obj) ? null
        : obj!.mFBX.OrNull()?.GetComponent<HorseVanBehavior>().OrNull()?.Driver
            ?? obj.linkChilds.Find(static child => child is not CNpcObject);

    /// <summary>Converts a point of the world to a position on a canvas; far off the canvas if it is behind the camera.</summary>
    public static Vector3 GetCGameObjPosOnCanvas(Node? headpoint, Camera mainCamera, Canvas canvas, Vector3 offset)
    {
        if (headpoint == null)
            return Vector3.Zero;
        var onScreen = mainCamera.WorldToScreen(headpoint.Position + offset);
        return onScreen.Z < 0 || canvas.Node.Area is not { } area ? s_offScreen : new(area.ToLocal(new(onScreen.X, onScreen.Y)), 0);
    }

    /// <summary>Moves the plate above its head. Call it after everything has moved.</summary>
    public virtual void UpdateUI(Camera mainCamera, Canvas canvas)
    {
        if (Head is { } head)
            Follow(head, mainCamera, canvas, OffsetOf(head), Driver == null ? 0 : DriverOffset);
    }

    /// <summary>Follows the head of an actor in a cutscene. Call it after everything has moved. False once the actor is gone.</summary>
    public bool CGUpdateName(Camera mainCamera, Canvas canvas)
    {
        if (_cgHeadPoint == null)
            return false;
        Follow(_cgHeadPoint, mainCamera, canvas, Vector3.Zero);
        return true;
    }

    public void ShowTalk(bool active, string content)
    {
        BindActive(_goTalk, active);
        if (!active || _textTalk == null)
            return;
        _textTalk.Content = content;
        _textTalk.Node.GetOrAddComponent<Sizing>().PreferredWidth = MathF.Ceiling(_textTalk.Measure(content, MaxTalkWidth).X) + 1;
    }

    protected override void OnInit()
    {
        _offset = UtilTools.ParseVector3(GameConfigManager.GetStrVal("PlayerHeadPanelOffset"));
        _fade = Node.GetOrAddComponent<OpacityGroup>();
        _fade.Touchable = false;
        (_redBar, _greenBar) = (Node.Find("RSlider"), Node.Find("GSlider"));
        _nameText = GetText("NameText");
        _defaultFontSize = _nameText.OrNull()?.FontSize ?? 0;
        _taskFlagImage = Node.FindChild("TaskFlagImage");
        _goTalk = Node.FindChild("Talk");
        _textTalk = _goTalk.FindChild<Text>("TalkText");
    }

    /// <summary>The arguments are false and an object of the scene; or true, a name and an actor's head.</summary>
    protected override void OnOpen(params object?[] args)
    {
        _secondsToRest = RestSeconds;
        Claim.Reset();
        ShowTalk(false, "");
        BindActive(_taskFlagImage, false);
        if (args is [true, string name, var head])
        {
            (obj, _cgHeadPoint, Node.LocalScale) = (null, head as Node, Vector3.One);
            ShowLines(1, keepBar: false);
            ShowName(name, Neutral, _defaultFontSize);
            return;
        }

        // It fades in once there is room for it.
        ShowLines(0, keepBar: false);
        obj = args is [_, CGameObject owner, ..] ? owner : null;
        SetName();
    }

    protected override void OnClose() => (obj, _cgHeadPoint) = (null, null);

    private Vector3 OffsetOf(Node head) =>
        head != obj?.mVisualTrans ? Vector3.Zero : IsGuildBuilder ? new(0, BuilderHeight, 0) : _offset;

    private void Follow(Node target, Camera mainCamera, Canvas canvas, Vector3 offset, float below = 0)
    {
        if (Node.Area is not { } area)
            return;
        var position = GetCGameObjPosOnCanvas(target, mainCamera, canvas, offset) - new Vector3(0, below, 0);
        float distance = Vector2.Distance(area.AnchoredPosition, new(position.X, position.Y));
        if (_secondsToRest <= 0 && distance <= RestTolerance)
            return;
        _secondsToRest = distance > MoveThreshold ? RestSeconds : _secondsToRest - World.Clock.FrameTime;
        area.AnchoredPosition = new(position.X, position.Y);
    }
}
