using System.Diagnostics;
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Journeys;

/// <summary>Plays the game with the mouse and the keyboard, for use in routines.</summary>
internal sealed class Autopilot(World world)
{
    public const int RightButton = 1;

    /// <summary>The role has arrived when it is closer to a position than this.</summary>
    private const float ArrivalDistance = 1.5f;

    /// <summary>Without progress for this many seconds of game time, the role is stuck, or runs in circles.</summary>
    private const double StuckSeconds = 5;

    /// <summary>How far the camera turns for a pixel of the mouse, at the default camera speed.</summary>
    private const float DegreesPerPixel = 0.2f;

    /// <summary>How fast the camera approaches its direction: the rate of an exponential decay, per second.</summary>
    private const float SteeringRate = 12;
    private const float MaxPixelsPerSecond = 960;

    /// <summary>In real time, since servers and disks don't follow the game's clock.</summary>
    private static readonly TimeSpan s_timeout = TimeSpan.FromMinutes(2);

    public static CRoleObject Role => ObjectManager.mRole ?? throw new InvalidOperationException("There is no role.");

    public static FirstPersonCameraControl Camera => Instance.Get<FirstPersonCameraControl>()!;

    public Hand Hand { get; } = new(world);

    /// <summary>The degrees of the last mouse movement, which the camera may not have followed yet.</summary>
    private float _pendingDegrees;

    /// <summary>The role's position on the map: x and z.</summary>
    public static Vector2 MapPosition => new(Role.Position.X, Role.Position.Z);

    /// <summary>A point of the screen that the main window leaves free.</summary>
    public static Vector2 OpenView => new(Screen.Width * 0.5f, Screen.Height * 0.42f);

    public static void Expect(bool condition, string what)
    {
        if (!condition)
            throw new InvalidOperationException($"Expected {what}.");
    }

    public static Wait Until(Func<bool> condition, string what)
    {
        var since = Stopwatch.StartNew();
        return Wait.Until(() => condition() || (since.Elapsed > s_timeout ? throw new TimeoutException($"Waited too long for {what}.")
            : false));
    }

    /// <summary>A node of a window; null unless both are visible.</summary>
    [LiveResult]
    public static Node? Shown<T>(string name) where T : PanelLogic => Shown(typeof(T).Name, name);

    [LiveResult]
    private static Node? Shown(string window, string name) =>
        UIManager.GetPanelScript(window).OrNull() is { } panel && panel.IsShow()
            && panel.Node.FindChild(name) is { ActiveInTree: true } node
            ? node
            : null;

    /// <summary>
    /// Clicks on a node as soon as it is visible and usable. If something covers the node, that gets the click, as with a player.
    /// </summary>
    public Wait Click<T>(string name) where T : PanelLogic => Click(typeof(T).Name, name);

    public Wait Click(string window, string name) => Until(() => TryClick(window, name), $"{name} in {window}");

    /// <summary>Clicks on a node if it is visible and usable.</summary>
    public bool TryClick(string window, string name)
    {
        if (Shown(window, name) is not { } node || node.GetComponent<Button>().OrNull() is { Usable: false })
            return false;
        Hand.Click(node);
        return true;
    }

    /// <summary>Drags the mouse across the view with the right button.</summary>
    public Wait Drag(Vector2 offset, double seconds)
    {
        double remaining = seconds;
        StartDragging();
        return Wait.Until(() =>
        {
            double step = Math.Min(remaining, world.Clock.FrameTime);
            Hand.MoveTo(Hand.Position + (offset * (float)(step / seconds)));
            remaining -= step;
            if (remaining <= 0)
                Hand.Release(RightButton);
            return remaining <= 0;
        });
    }

    /// <summary>Turns the camera towards a position.</summary>
    public Wait Face(Vector2 position)
    {
        StartDragging();
        return Until(
            () =>
            {
                if (SteerTo(position) > 1)
                    return false;
                Hand.Release(RightButton);
                return true;
            },
            $"the view of {position}");
    }

    /// <summary>Runs from point to point: holds W and steers with the mouse. Ends early if the scene changes.</summary>
    public Wait Run(params Vector2[] points)
    {
        var path = new Queue<Vector2>(points);
        var runner = Role;
        var (nearest, progressTime) = (float.MaxValue, world.Clock.Time);
        StartDragging();
        Hand.HoldKey(Key.W);
        return Wait.Until(() =>
        {
            if (ObjectManager.mRole == runner && Vector2.Distance(MapPosition, path.Peek()) < ArrivalDistance)
            {
                path.Dequeue();
                nearest = float.MaxValue;
            }

            if (ObjectManager.mRole != runner || path.Count == 0)
            {
                Hand.ReleaseKey(Key.W);
                Hand.Release(RightButton);
                return true;
            }

            float distance = Vector2.Distance(MapPosition, path.Peek());
            if (distance < nearest - 1)
                (nearest, progressTime) = (distance, world.Clock.Time);
            if (world.Clock.Time > progressTime + StuckSeconds)
                throw new InvalidOperationException($"Stuck at {MapPosition} on the way to {path.Peek()}.");
            SteerTo(path.Peek());
            return false;
        });
    }

    /// <summary>Runs towards a character for at most <see cref="StuckSeconds"/>, until it is near or one of the two is dead.</summary>
    public Wait Approach(CGameObject target, float maxDistance)
    {
        double end = world.Clock.Time + StuckSeconds;
        StartDragging();
        Hand.HoldKey(Key.W);
        return Wait.Until(() =>
        {
            var position = new Vector2(target.Position.X, target.Position.Z);
            if (!target.Dead && !Role.Dead && Vector2.Distance(MapPosition, position) > maxDistance && world.Clock.Time < end)
            {
                SteerTo(position);
                return false;
            }

            Hand.ReleaseKey(Key.W);
            Hand.Release(RightButton);
            return true;
        });
    }

    private void StartDragging()
    {
        Hand.MoveTo(OpenView);
        Hand.Press(button: RightButton);
        _pendingDegrees = 0;
    }

    /// <summary>
    /// Turns the camera towards a position, at a speed that doesn't depend on the frame rate. Returns how many degrees it was off before.
    /// </summary>
    private float SteerTo(Vector2 position)
    {
        var direction = position - MapPosition;
        float degrees = MathF.IEEERemainder((MathF.Atan2(direction.X, direction.Y) / Angles.DegreesToRadians) - Camera.Rotation, 360);
        float seconds = (float)world.Clock.FrameTime;
        float maxPixels = MaxPixelsPerSecond * seconds;
        float pixels = Math.Clamp((degrees - _pendingDegrees) * (1 - MathF.Exp(-SteeringRate * seconds)) / DegreesPerPixel, -maxPixels,
            maxPixels);
        Hand.MoveBy(pixels, 0);
        _pendingDegrees = pixels * DegreesPerPixel;
        return Math.Abs(degrees);
    }
}
