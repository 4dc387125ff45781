using System.Numerics;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tweens;

/// <summary>The values that tweens can change. Unless it is reversed, a tween starts from the value at the end of its delay.</summary>
public static class TweenExtensions
{
    public static Tween TweenScale(this Node node, Vector3 to, double seconds) =>
        Make(node, static node => node.LocalScale, static (node, value) => node.LocalScale = value, to, seconds, Blends.Vector3);

    public static Tween TweenScale(this Node node, float to, double seconds) => node.TweenScale(new Vector3(to), seconds);

    public static Tween TweenScaleY(this Node node, float to, double seconds) =>
        Make(node, static node => node.LocalScale.Y,
            static (node, value) => node.LocalScale = node.LocalScale with { Y = value }, to, seconds, Blends.Float);

    public static Tween TweenPosition(this Node node, Vector3 to, double seconds) =>
        Make(node, static node => node.Position, static (node, value) => node.Position = value, to, seconds, Blends.Vector3);

    public static Tween TweenLocalX(this Node node, float to, double seconds) =>
        Make(node, static node => node.LocalPosition.X,
            static (node, value) => node.LocalPosition = node.LocalPosition with { X = value }, to, seconds, Blends.Float);

    public static Tween TweenLocalY(this Node node, float to, double seconds) =>
        Make(node, static node => node.LocalPosition.Y,
            static (node, value) => node.LocalPosition = node.LocalPosition with { Y = value }, to, seconds, Blends.Float);

    /// <summary>Rotates to an angle, in the shorter direction.</summary>
    public static Tween TweenRotation(this Node node, Vector3 eulerAngles, double seconds) =>
        Make(node, static node => node.LocalRotation, static (node, value) => node.LocalRotation = value,
            Angles.FromEuler(eulerAngles), seconds, Blends.Turn);

    /// <summary>Rotates by angles, also by more than a full turn.</summary>
    public static Tween TweenTurn(this Node node, Vector3 degrees, double seconds) => new TurnTween(node, degrees, seconds);

    /// <summary>Moves along points in the world. Where they are close together, the node isn't slower.</summary>
    /// <param name="isSmooth">Rounds the corners; the points are still met.</param>
    /// <param name="facesForward">Rotates the node in the direction of movement.</param>
    public static Tween TweenPath(
        this Node node, IReadOnlyList<Vector3> points, double seconds, bool isSmooth = false, bool facesForward = false) =>
        new PathTween(node, points, seconds, isSmooth, facesForward);

    /// <summary>Shakes the node around its position, less and less, and leaves it where it was.</summary>
    /// <param name="strength">The greatest offset on each axis.</param>
    /// <param name="swings">How often it changes its direction.</param>
    /// <param name="randomness">0 shakes to and fro, 90 in all directions.</param>
    public static Tween TweenShake(this Node node, double seconds, Vector3 strength, int swings = 10, float randomness = 90) =>
        new ShakeTween(node, seconds, strength, swings, randomness);

    public static Tween TweenAnchoredPosition(this Area area, Vector2 to, double seconds) =>
        Make(area, static area => area.AnchoredPosition,
            static (area, value) => area.AnchoredPosition = value, to, seconds, Blends.Vector2);

    public static Tween TweenAnchoredX(this Area area, float to, double seconds) =>
        Make(area, static area => area.AnchoredPosition.X,
            static (area, value) => area.AnchoredPosition = area.AnchoredPosition with { X = value }, to, seconds, Blends.Float);

    public static Tween TweenAnchoredY(this Area area, float to, double seconds) =>
        Make(area, static area => area.AnchoredPosition.Y,
            static (area, value) => area.AnchoredPosition = area.AnchoredPosition with { Y = value }, to, seconds, Blends.Float);

    public static Tween TweenSize(this Area area, Vector2 to, double seconds) =>
        Make(area, static area => area.Size, static (area, value) => area.Size = value, to, seconds, Blends.Vector2);

    /// <summary>
    /// Neighbours in the row or column make room at each step. Without a preferred size, it starts from the node's current size.
    /// </summary>
    public static Tween TweenPreferredSize(this Sizing sizing, Vector2 to, double seconds) =>
        Make(sizing, PreferredSizeOf,
            static (sizing, value) => (sizing.PreferredWidth, sizing.PreferredHeight) = (value.X, value.Y), to, seconds, Blends.Vector2);

    public static Tween TweenColor(this Widget widget, Color to, double seconds) =>
        Make(widget, static widget => widget.Color, static (widget, value) => widget.Color = value, to, seconds, Blends.Color);

    public static Tween TweenAlpha(this Widget widget, float to, double seconds) =>
        Make(widget, static widget => widget.Color.A,
            static (widget, value) => widget.Color = widget.Color with { A = value }, to, seconds, Blends.Float);

    public static Tween TweenOpacity(this OpacityGroup group, float to, double seconds) =>
        Make(group, static group => group.Opacity, static (group, value) => group.Opacity = value, to, seconds, Blends.Float);

    public static Tween TweenFill(this Image image, float to, double seconds) =>
        Make(image, static image => image.FillAmount, static (image, value) => image.FillAmount = value, to, seconds, Blends.Float);

    public static Tween TweenValue(this Slider slider, float to, double seconds) =>
        Make(slider, static slider => slider.Value, static (slider, value) => slider.Value = value, to, seconds, Blends.Float);

    private static Tween Make<TOwner, T>(TOwner owner, Func<TOwner, T> read, Action<TOwner, T> write, T to, double seconds, Blend<T> blend)
        where TOwner : EngineObject => new ValueTween<TOwner, T>(owner, owner, read, write, to, seconds, blend);

    private static Vector2 PreferredSizeOf(Sizing sizing)
    {
        var size = sizing.Node.Area?.Size ?? Vector2.Zero;
        return new(sizing.PreferredWidth >= 0 ? sizing.PreferredWidth : size.X,
            sizing.PreferredHeight >= 0 ? sizing.PreferredHeight : size.Y);
    }
}
