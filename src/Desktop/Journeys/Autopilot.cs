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

/// <summary>Plays the game with mouse and keyboard alone, for a routine. What doesn't come true in time is an exception.</summary>
internal sealed class Autopilot(World world)
{
    public const int RightButton = 1;

    /// <summary>Nearer than this to a place, the role is there.</summary>
    private const float There = 1.5f;

    /// <summary>So many seconds of the game without getting nearer mean that something is in the way, or that he runs in circles.</summary>
    private const double StuckSeconds = 5;

    /// <summary>How far the camera turns for a pixel of the mouse.</summary>
    private const float DegreesPerPixel = 0.2f;

    /// <summary>
    /// How much of the way to its direction the hand steers in a second, and the most pixels that the mouse moves in one.
    /// </summary>
    private const float Firmness = 12;
    private const float Swiftest = 960;

    /// <summary>For servers and disks, which go by the real time.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);

    public static CRoleObject Role => ObjectManager.mRole ?? throw new InvalidOperationException("There is no role.");

    public static FirstPersonCameraControl Camera => Instance.Get<FirstPersonCameraControl>()!;

    public Hand Hand { get; } = new(world);

    /// <summary>Degrees of the last pull of the mouse, which the camera follows only at the end of the next frame.</summary>
    private float _onTheWay;

    /// <summary>Where the role stands, as on a map: x and z.</summary>
    public static Vector2 Place => new(Role.Position.X, Role.Position.Z);

    /// <summary>A point of the screen that no window covers.</summary>
    public static Vector2 OpenView => new(Screen.Width * 0.5f, Screen.Height * 0.42f);

    public static void Expect(bool isSo, string what)
    {
        if (!isSo)
            throw new InvalidOperationException($"Expected {what}.");
    }

    public static Wait Until(Func<bool> isSo, string what)
    {
        var since = Stopwatch.StartNew();
        return Wait.Until(() => isSo() || (since.Elapsed > s_patience ? throw new TimeoutException($"Waited in vain for {what}.") : false));
    }

    /// <summary>The node of a window, once both show.</summary>
    [LiveResult]
    public static Node? Shown<T>(string name) where T : PanelLogic => Shown(typeof(T).Name, name);

    [LiveResult]
    private static Node? Shown(string window, string name) =>
        UIManager.GetPanelScript(window).OrNull() is { } panel && panel.IsShow()
            && panel.Node.FindChild(name) is { ActiveInTree: true } node
            ? node
            : null;

    /// <summary>Clicks on something as soon as it is there. It is missed if it is covered, as by a player.</summary>
    public Wait Click<T>(string name) where T : PanelLogic => Click(typeof(T).Name, name);

    public Wait Click(string window, string name) => Until(() => TryClick(window, name), $"{name} in {window}");

    /// <summary>Clicks on something if it is there already.</summary>
    public bool TryClick(string window, string name)
    {
        if (Shown(window, name) is not { } node || node.GetComponent<Button>().OrNull() is { Usable: false })
            return false;
        Hand.Click(node);
        return true;
    }

    /// <summary>Pulls the mouse across the view with its right button down.</summary>
    public Wait Drag(Vector2 way, double seconds)
    {
        double left = seconds;
        Grab();
        return Wait.Until(() =>
        {
            double part = Math.Min(left, world.Clock.FrameTime);
            Hand.MoveTo(Hand.Position + (way * (float)(part / seconds)));
            left -= part;
            if (left <= 0)
                Hand.Release(RightButton);
            return left <= 0;
        });
    }

    /// <summary>Turns the camera to a place.</summary>
    public Wait Face(Vector2 place)
    {
        Grab();
        return Until(
            () =>
            {
                if (SteerTo(place) > 1)
                    return false;
                Hand.Release(RightButton);
                return true;
            },
            $"the view of {place}");
    }

    /// <summary>Runs from place to place: one hand holds W, the other one steers. It ends early when the scene does.</summary>
    public Wait Run(params Vector2[] places)
    {
        var way = new Queue<Vector2>(places);
        var runner = Role;
        var (nearest, since) = (float.MaxValue, world.Clock.Time);
        Grab();
        Hand.Hold(Key.W);
        return Wait.Until(() =>
        {
            if (ObjectManager.mRole == runner && Vector2.Distance(Place, way.Peek()) < There)
            {
                way.Dequeue();
                nearest = float.MaxValue;
            }

            if (ObjectManager.mRole != runner || way.Count == 0)
            {
                Hand.LetGo(Key.W);
                Hand.Release(RightButton);
                return true;
            }

            float left = Vector2.Distance(Place, way.Peek());
            if (left < nearest - 1)
                (nearest, since) = (left, world.Clock.Time);
            if (world.Clock.Time > since + StuckSeconds)
                throw new InvalidOperationException($"Stuck at {Place} on the way to {way.Peek()}.");
            SteerTo(way.Peek());
            return false;
        });
    }

    /// <summary>Runs after somebody until he is near, has fallen, or proves hard to reach.</summary>
    public Wait Approach(CGameObject one, float near)
    {
        double end = world.Clock.Time + StuckSeconds;
        Grab();
        Hand.Hold(Key.W);
        return Wait.Until(() =>
        {
            var place = new Vector2(one.Position.X, one.Position.Z);
            if (!one.Dead && !Role.Dead && Vector2.Distance(Place, place) > near && world.Clock.Time < end)
            {
                SteerTo(place);
                return false;
            }

            Hand.LetGo(Key.W);
            Hand.Release(RightButton);
            return true;
        });
    }

    private void Grab()
    {
        Hand.MoveTo(OpenView);
        Hand.Press(button: RightButton);
        _onTheWay = 0;
    }

    /// <summary>Steers equally fast, however long the frames are. Answers how many degrees are left.</summary>
    private float SteerTo(Vector2 place)
    {
        var way = place - Place;
        float degrees = MathF.IEEERemainder((MathF.Atan2(way.X, way.Y) / Angles.DegreesToRadians) - Camera.Rotation, 360);
        float seconds = (float)world.Clock.FrameTime;
        float most = Swiftest * seconds;
        float pixels = Math.Clamp((degrees - _onTheWay) * (1 - MathF.Exp(-Firmness * seconds)) / DegreesPerPixel, -most, most);
        Hand.MoveBy(pixels, 0);
        _onTheWay = pixels * DegreesPerPixel;
        return Math.Abs(degrees);
    }
}
