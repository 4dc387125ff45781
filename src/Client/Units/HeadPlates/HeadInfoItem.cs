using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// A name that floats over a head. What the name is and in which colour is in HeadInfoItem.Name.cs, when it is seen
/// in HeadInfoItem.Room.cs.
/// </summary>
[Layout("PlayerHeadPanel/NpcName")]
public partial class HeadInfoItem : SubItemLogic
{
    /// <summary>A resting plate stays while its head moves no more than this, so that names don't nod with the breathing.</summary>
    private const float Rest = 2;

    /// <summary>A plate that moves follows exactly, until its head has been still for a while.</summary>
    private const float Still = 0.1f;
    private const double StillFor = 0.25;

    /// <summary>What is said breaks into lines beyond this width.</summary>
    private const float WidestTalk = 220;

    /// <summary>The builder of a guild stands in his building.</summary>
    private const float HeightOfBuilder = 12;

    /// <summary>The bar of a cart lies so far below the name of its driver.</summary>
    private const float UnderDriver = 10;

    private static readonly Vector3 s_offTheCanvas = new(1000);

    private Text? _nameText;
    private Node? _taskFlagImage;
    private Node? _goTalk;
    private Text? _textTalk;
    private Node? _cgHeadPoint;
    private Vector3 _offset;
    private float _usualSize;
    private double _moving;

    public CGameObject? obj { get; private set; }

    internal virtual PlayerHeadPanel.HeadInfoType Kind => PlayerHeadPanel.HeadInfoType.Other;

    /// <summary>What the plate follows: without a head, the body's root.</summary>
    [LiveResult]
    private Node? Head => (Driver ?? obj)?.headpoint.OrNull() ?? (Driver ?? obj)?.mVisualTrans.OrNull();

    /// <summary>Who drives the cart whose plate this is: he sits where it would be.</summary>
    private CGameObject? Driver => CNpcObject.bConvoyNpc(obj) ? obj!.linkChilds.Find(static one => one is not CNpcObject) : null;

    /// <summary>Where a point of the world lies on a canvas; far off it when it is behind the camera.</summary>
    public static Vector3 GetCGameObjPosOnCanvas(Node? headpoint, Camera mainCamera, Canvas canvas, Vector3 offset)
    {
        if (headpoint == null)
            return Vector3.Zero;
        var onScreen = mainCamera.WorldToScreen(headpoint.Position + offset);
        return onScreen.Z < 0 || canvas.Node.Area is not { } area ? s_offTheCanvas : new(area.ToLocal(new(onScreen.X, onScreen.Y)), 0);
    }

    /// <summary>Puts the plate over its head. After everything has moved.</summary>
    public virtual void UpdateUI(Camera mainCamera, Canvas canvas)
    {
        if (Head is { } head)
            Follow(head, mainCamera, canvas, OffsetFrom(head), Driver == null ? 0 : UnderDriver);
    }

    /// <summary>Follows the head of an actor in a film, after everything has moved. False once he is gone.</summary>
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
        _textTalk.Node.GetOrAddComponent<Sizing>().PreferredWidth = MathF.Ceiling(_textTalk.Measure(content, WidestTalk).X) + 1;
    }

    protected override void OnInit()
    {
        _offset = UtilTools.ParseVector3(GameConfigManager.GetStrVal("PlayerHeadPanelOffset"));
        _fade = Node.GetOrAddComponent<OpacityGroup>();
        _fade.Touchable = false;
        (_redBar, _greenBar) = (Node.Find("RSlider"), Node.Find("GSlider"));
        _nameText = GetText("NameText");
        _usualSize = _nameText.OrNull()?.FontSize ?? 0;
        _taskFlagImage = Node.FindChild("TaskFlagImage");
        _goTalk = Node.FindChild("Talk");
        _textTalk = _goTalk.FindChild<Text>("TalkText");
    }

    /// <summary>Takes false and an object of the scene; or true, a name and the head of an actor.</summary>
    protected override void OnOpen(params object?[] args)
    {
        _moving = StillFor;
        Claim.Forget();
        ShowTalk(false, "");
        BindActive(_taskFlagImage, false);
        if (args is [true, string name, var head])
        {
            (obj, _cgHeadPoint, Node.LocalScale) = (null, head as Node, Vector3.One);
            ShowLines(1, keepsBar: false);
            ShowName(name, Neutral, _usualSize);
            return;
        }

        // It fades in once it has found room.
        ShowLines(0, keepsBar: false);
        obj = args is [_, CGameObject owner, ..] ? owner : null;
        SetName();
    }

    protected override void OnClose() => (obj, _cgHeadPoint) = (null, null);

    private Vector3 OffsetFrom(Node head) =>
        head != obj?.mVisualTrans ? Vector3.Zero : IsGuildsBuilder ? new(0, HeightOfBuilder, 0) : _offset;

    private void Follow(Node target, Camera mainCamera, Canvas canvas, Vector3 offset, float below = 0)
    {
        if (Node.Area is not { } area)
            return;
        var aim = GetCGameObjPosOnCanvas(target, mainCamera, canvas, offset) - new Vector3(0, below, 0);
        float away = Vector2.Distance(area.AnchoredPosition, new(aim.X, aim.Y));
        if (_moving <= 0 && away <= Rest)
            return;
        _moving = away > Still ? StillFor : _moving - World.Clock.FrameTime;
        area.AnchoredPosition = new(aim.X, aim.Y);
    }
}
