using System.Linq;
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>Fights with the keys that players have. He reads the blows of the bandits' chief. Call it once a frame.</summary>
internal sealed class Swordsman(Autopilot pilot)
{
    public const string Chief = "bandit_chief";

    /// <summary>From here on a stroke and its step reach the enemy.</summary>
    public const float StrikingDistance = 3.5f;

    /// <summary>So long a player takes to see what is coming.</summary>
    private const double Reaction = 0.35;

    /// <summary>
    /// Who strikes longer than that after a blow is still at it when the next one is announced: strokes can't be broken off.
    /// </summary>
    private const double Window = 0.9;

    /// <summary>In this one he stands open.</summary>
    private const string Gasps = "skill4";

    private static readonly (Key Key, CustomKeyCode Place)[] s_skills =
        [(Key.D1, CustomKeyCode.Skill1), (Key.D2, CustomKeyCode.Skill2), (Key.D3, CustomKeyCode.Skill3), (Key.D4, CustomKeyCode.Skill4)];

    /// <summary>
    /// What the chief does before a blow, when that lands, and how far one has to go until then: away from him, or aside.
    /// </summary>
    private static readonly Dictionary<string, (double Time, bool IsAround, float Reach)> s_answers = new()
    {
        ["skill1"] = (1.7, true, 4.4f),
        ["skill2"] = (1.5, false, 1.6f),
        ["skill3"] = (1.7, false, 2.1f),
    };

    private readonly HashSet<Key> _held = [];
    private string _shown = "";
    private double _seen;
    private double _landed;
    private double _nextDodge;

    /// <summary>A skill whose time has come.</summary>
    public static Key? ReadySkill =>
        s_skills.FirstOrDefault(static skill => IsReady(skill.Place)) is { Key: not default(Key) } ready ? ready.Key : null;

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Fights anybody as he deserves.</summary>
    public void Fight(CNpcObject enemy)
    {
        if (enemy.mNpcInfo?.ID == Chief)
            Answer(enemy);
        else
            Attack(enemy);
    }

    /// <summary>Strikes after each blow of the chief, and leaves where the next one will land as soon as he has seen it.</summary>
    public void Answer(CNpcObject chief)
    {
        string now = s_answers.Keys.FirstOrDefault(chief.IsPlayingAnimState) ?? "";
        if (now != _shown)
            (_shown, _seen) = (now, Now);
        bool isWarned = _shown.Length > 0 && chief.frameEvt!.CurrentHitIndex < 0;
        if (_shown.Length > 0 && !isWarned)
            _landed = Now;
        if (isWarned && Now > _seen + Reaction)
            Leave(chief, s_answers[_shown], Now - _seen);
        else
            Attack(chief,
                Now < _landed + Window || chief.IsPlayingAnimState(Gasps), Now < _landed + 0.3 || chief.IsPlayingAnimState(Gasps));
    }

    /// <param name="strikes">Otherwise it only keeps near.</param>
    /// <param name="usesSkills">They take longer than a stroke.</param>
    public void Attack(CNpcObject enemy, bool strikes = true, bool usesSkills = true)
    {
        var way = new Vector2(enemy.Position.X, enemy.Position.Z) - Autopilot.Place;
        bool isNear = way.Length() <= StrikingDistance;
        Steer(isNear ? default : Vector2.Normalize(way));
        Keep(Key.F, isNear && strikes);
        if (isNear && usesSkills && ReadySkill is { } ready)
            pilot.Hand.Strike(ready);
    }

    /// <summary>Takes the hands off the keys.</summary>
    public void Release()
    {
        foreach (Key key in _held.ToArray())
            Keep(key, false);
    }

    /// <summary>Runs out of the marked ground. Who is too late dodges in the last moment.</summary>
    private void Leave(CNpcObject chief, (double Time, bool IsAround, float Reach) blow, double passed)
    {
        Keep(Key.F, false);
        var apart = Autopilot.Place - new Vector2(chief.Position.X, chief.Position.Z);
        var side = new Vector2(chief.Forward.Z, -chief.Forward.X);
        var way = blow.IsAround ? apart : side * (Vector2.Dot(side, apart) < 0 ? -1 : 1);
        bool isOut = (blow.IsAround ? apart.Length() : MathF.Abs(Vector2.Dot(side, apart))) > blow.Reach;
        Steer(isOut || way == Vector2.Zero ? default : Vector2.Normalize(way));
        if (isOut || passed < blow.Time - 0.4 || Now < _nextDodge)
            return;
        _nextDodge = Now + 1;
        pilot.Hand.Strike(Key.Q);
    }

    private static bool IsReady(CustomKeyCode key)
    {
        var keys = Instance.Get<VirtualKeyControl>()!;
        return keys.GetLockState(key) == VirtualKeyLock.UnLock && keys.GetFreezeByKeyCode(key) is { IsCD: false };
    }

    private void Keep(Key key, bool isDown)
    {
        if (isDown && _held.Add(key))
            pilot.Hand.Hold(key);
        else if (!isDown && _held.Remove(key))
            pilot.Hand.LetGo(key);
    }

    /// <summary>Holds those keys that lead nearest to a direction.</summary>
    private void Steer(Vector2 way)
    {
        const float Enough = 0.38f;
        var (x, y) = MathF.SinCos(Camera.Rotation * MathF.PI / 180);
        float right = (way.X * y) - (way.Y * x), ahead = (way.X * x) + (way.Y * y);
        Keep(Key.D, right > Enough);
        Keep(Key.A, right < -Enough);
        Keep(Key.W, ahead > Enough);
        Keep(Key.S, ahead < -Enough);
    }
}
