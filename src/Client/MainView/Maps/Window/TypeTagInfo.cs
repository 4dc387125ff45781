/*
 * Shows the heading of one type of points and animates its height to make room for the list. The
 * single list node is shared: PointList folds the old tag and then calls Unfold on the new one,
 * which takes the list over as its child.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView.Maps;

/// <summary>The tag of one type of points, which opens to a list of them.</summary>
[Layout("MapPanel/TypeTag")]
public sealed class TypeTagInfo : UIBase
{
    private const float RowHeight = 50;
    private const float MaxHeight = 400;
    private const double AnimationSeconds = 0.2;

    public int Type { get; private set; }

    private Sizing Size => Node.GetOrAddComponent<Sizing>();

    public void Open(int type, Action choose)
    {
        Type = type;
        Size.PreferredHeight = RowHeight;
        Need<Text>("TabBtn/name").Content = MapConfigManager.GetTagNameByTypeAndSceneID(GameSceneManager.sceneID, type);
        BindButton(Need<Button>("TabBtn"), choose);
        ShowArrow(isOpen: false);
    }

    /// <param name="list">The list, which is moved below the tag.</param>
    public void Unfold(int count, Node list)
    {
        ShowArrow(isOpen: true);
        list.AttachTo(Node);
        list.Active = true;
        list.Area!.Stretch(top: RowHeight);
        // The extra row is the heading: 3 points give (3 + 1) * 50 = 200, while 8 would give 450
        // and are held at 400.
        AnimateHeight(Math.Min((count + 1) * RowHeight, MaxHeight));
    }

    public void Fold()
    {
        ShowArrow(isOpen: false);
        AnimateHeight(RowHeight);
    }

    private void ShowArrow(bool isOpen)
    {
        Need<Button>("TabBtn").IsChosen = isOpen;
        (Need("TabBtn/Icon1").Active, Need("TabBtn/Icon2").Active) = (!isOpen, isOpen);
    }

    private void AnimateHeight(float height)
    {
        // Stopping the running animation keeps a fold and an unfold in quick succession from
        // pulling the height both ways.
        Tween.Stop(Size);
        Size.TweenPreferredSize(new Vector2(Size.PreferredWidth, height), AnimationSeconds);
    }
}
