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

/// <summary>Fights with the player's keys. Call one of the methods for fighting in each frame.</summary>
internal sealed class KeyboardFighter(Autopilot pilot)
{
    public const string Chief = "bandit_chief";

    /// <summary>Within this distance, a basic attack reaches the enemy, since it begins with a step forward.</summary>
    public const float AttackDistance = 3.5f;

    /// <summary>The reaction time of a player, in seconds.</summary>
    private const double ReactionSeconds = 0.35;

    /// <summary>How long the role attacks after an attack of the chief. Then it prepares for the next one.</summary>
    private const double AttackWindowSeconds = 0.9;

    /// <summary>The animation state of the exhausted chief.</summary>
    private const string ExhaustedState = "skill4";

    private static readonly (Key Key, CustomKeyCode Place)[] s_skills =
        [(Key.D1, CustomKeyCode.Skill1), (Key.D2, CustomKeyCode.Skill2), (Key.D3, CustomKeyCode.Skill3), (Key.D4, CustomKeyCode.Skill4)];

    /// <summary>
    /// The animation states of the chief's attacks, with the seconds until they land and the distance that is safe: from him if the attack
    /// hits all around, else to his side.
    /// </summary>
    private static readonly Dictionary<string, (double Time, bool IsAround, float Reach)> s_announcedAttacks = new()
    {
        ["skill1"] = (1.7, true, 4.4f),
        ["skill2"] = (1.5, false, 1.6f),
        ["skill3"] = (1.7, false, 2.1f),
    };

    private readonly HashSet<Key> _held = [];
    private string _announced = "";
    private double _announcedAt;
    private double _attackEndedAt;
    private double _nextDodge;

    /// <summary>The key of a skill that is ready.</summary>
    public static Key? ReadySkill =>
        s_skills.FirstOrDefault(static skill => IsReady(skill.Place)) is { Key: not default(Key) } ready ? ready.Key : null;

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Fights an enemy. Against the chief, the role also avoids attacks.</summary>
    public void Fight(CNpcObject enemy)
    {
        if (enemy.mNpcInfo?.ID == Chief)
            FightChief(enemy);
        else
            Attack(enemy);
    }

    /// <summary>Attacks between the chief's attacks, and leaves the areas of his attacks after the reaction time.</summary>
    public void FightChief(CNpcObject chief)
    {
        string now = s_announcedAttacks.Keys.FirstOrDefault(chief.IsPlayingAnimState) ?? "";
        if (now != _announced)
            (_announced, _announcedAt) = (now, Now);
        bool isWarned = _announced.Length > 0 && chief.frameEvt!.CurrentHitIndex < 0;
        if (_announced.Length > 0 && !isWarned)
            _attackEndedAt = Now;
        if (isWarned && Now > _announcedAt + ReactionSeconds)
            LeaveArea(chief, s_announcedAttacks[_announced], Now - _announcedAt);
        else
            Attack(chief,
                Now < _attackEndedAt + AttackWindowSeconds || chief.IsPlayingAnimState(ExhaustedState),
                Now < _attackEndedAt + 0.3 || chief.IsPlayingAnimState(ExhaustedState));
    }

    /// <param name="attacks">Whether the role uses the basic attack.</param>
    /// <param name="usesSkills">Most skills take longer than a basic attack.</param>
    public void Attack(CNpcObject enemy, bool attacks = true, bool usesSkills = true)
    {
        var direction = new Vector2(enemy.Position.X, enemy.Position.Z) - Autopilot.MapPosition;
        bool isNear = direction.Length() <= AttackDistance;
        Steer(isNear ? default : Vector2.Normalize(direction));
        SetKey(Key.F, isNear && attacks);
        if (isNear && usesSkills && ReadySkill is { } ready)
            pilot.Hand.PressKey(ready);
    }

    /// <summary>Releases the keys that it holds.</summary>
    public void Release()
    {
        foreach (Key key in _held.ToArray())
            SetKey(key, false);
    }

    /// <summary>Runs out of the marked area. If there isn't enough time, the role dodges at the last moment.</summary>
    private void LeaveArea(CNpcObject chief, (double Time, bool IsAround, float Reach) attack, double elapsed)
    {
        SetKey(Key.F, false);
        var offset = Autopilot.MapPosition - new Vector2(chief.Position.X, chief.Position.Z);
        var side = new Vector2(chief.Forward.Z, -chief.Forward.X);
        var direction = attack.IsAround ? offset : side * (Vector2.Dot(side, offset) < 0 ? -1 : 1);
        bool isOut = (attack.IsAround ? offset.Length() : MathF.Abs(Vector2.Dot(side, offset))) > attack.Reach;
        Steer(isOut || direction == Vector2.Zero ? default : Vector2.Normalize(direction));
        if (isOut || elapsed < attack.Time - 0.4 || Now < _nextDodge)
            return;
        _nextDodge = Now + 1;
        pilot.Hand.PressKey(Key.Q);
    }

    private static bool IsReady(CustomKeyCode key)
    {
        var keys = Instance.Get<VirtualKeyControl>()!;
        return keys.GetLockState(key) == VirtualKeyLock.UnLock && keys.GetFreezeByKeyCode(key) is { IsCD: false };
    }

    private void SetKey(Key key, bool isDown)
    {
        if (isDown && _held.Add(key))
            pilot.Hand.HoldKey(key);
        else if (!isDown && _held.Remove(key))
            pilot.Hand.ReleaseKey(key);
    }

    /// <summary>Holds the movement keys that are closest to a direction.</summary>
    private void Steer(Vector2 direction)
    {
        const float KeyThreshold = 0.38f;
        var (x, y) = MathF.SinCos(Camera.Rotation * MathF.PI / 180);
        float right = (direction.X * y) - (direction.Y * x), ahead = (direction.X * x) + (direction.Y * y);
        SetKey(Key.D, right > KeyThreshold);
        SetKey(Key.A, right < -KeyThreshold);
        SetKey(Key.W, ahead > KeyThreshold);
        SetKey(Key.S, ahead < -KeyThreshold);
    }
}
