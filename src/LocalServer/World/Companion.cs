using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>A partner at a player's side.</summary>
public sealed class Companion : Fighter
{
    private readonly Action fell;
    private Might might;

    /// <param name="fell">Hears that he can't fight any more.</param>
    internal Companion(Player master, PartnerMainTpl row, int level, Might strength, int health, Action fell) : base(master.World)
    {
        (Master, this.fell) = (master, fell);
        Set(ObjPropDefine.PropType, BodyKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, row.npcID);
        Set(ObjPropDefine.PropMaster, master.Id);
        Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptPetNpc);
        Grow(level, strength, health);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropFightState, 0);
        Set(ObjPropDefine.PropMoveSpeed, master.Speed);
    }

    public Player Master { get; }

    public override Might Might => might;

    internal override Player Credited => Master;

    internal void Grow(int level, Might strength, int health)
    {
        might = strength;
        Set(ObjPropDefine.PropLevel, level);
        long left = Math.Max(1, HP + health - MaxHP);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, left);
    }

    private protected override void OnDied(Fighter? by) => fell();
}

/// <summary>
/// What a companion does: he keeps near his master, on foot and on horseback, and strikes whoever fights with one of them.
/// </summary>
internal sealed class CompanionMind
{
    private const float Near = 2;
    private const float Behind = 3.5f;
    private const float TooFar = 30;

    /// <summary>How far from his master he follows an enemy.</summary>
    private const float Leash = 14;
    private const float Restless = 0.7f;
    private const int Hurt = 60;

    /// <summary>He sets out for the next step of a way so many seconds before he reaches this one.</summary>
    private const float Ahead = 0.4f;

    private static readonly TimeSpan Thought = TimeSpan.FromSeconds(0.3);
    private static readonly TimeSpan Memory = TimeSpan.FromSeconds(8);

    private readonly Companion companion;
    private readonly SkillRule[] skills;
    private readonly Blade blade;

    /// <summary>
    /// Where his master has gone since they were last together. Who goes there as well meets no wall, and takes the bridge.
    /// </summary>
    private readonly Queue<Place> trail = [];
    private SkillRule? cure;
    private Place lastStep;
    private Fighter? foe;

    private CompanionMind(Companion companion, SkillRule stroke, SkillRule special)
    {
        this.companion = companion;
        skills = special.Heal > 0 ? [stroke] : [stroke, special];
        cure = special.Heal > 0 ? special : null;
        blade = new Blade(companion, skills, one => Sides.AreEnemies(companion, one));
    }

    private Player Master => companion.Master;

    /// <param name="special">What he can do besides: a stronger blow, or to heal his master.</param>
    public static CompanionMind Wake(Companion companion, SkillRule stroke, SkillRule special)
    {
        var mind = new CompanionMind(companion, stroke, special);
        companion.World.Every(Thought, mind.Think);
        return mind;
    }

    /// <summary>From now on he does it as well as this.</summary>
    public void Learn(SkillRule special)
    {
        if (cure is not null)
            cure = special;
        else
            skills[^1] = special;
    }

    private bool Think()
    {
        if (companion.Scene is not { } scene || companion.IsDead)
            return false;
        if (Master.Scene != scene)
        {
            scene.Remove(companion);
            return false;
        }

        if (Master.Place.DistanceTo(lastStep) > Near)
            trail.Enqueue(lastStep = Master.Place);
        if (!blade.IsBusy)
            Act();
        return true;
    }

    private void Act()
    {
        float distance = companion.Place.DistanceTo(Master.Place);
        foe = distance > Leash ? null : FindFoe();
        companion.Set(ObjPropDefine.PropFightState, foe is null ? 0 : 1);
        bool isTogether = distance <= Behind && companion.Destination.DistanceTo(companion.Place) == 0;
        if (foe is not null || isTogether || distance > TooFar)
            trail.Clear();
        if (cure is not null && blade.IsRested(cure) && !Master.IsDead && Master.HP * 100 < Master.MaxHP * Hurt)
            Cure(cure);
        else if (foe is not null)
            blade.Fight(foe);
        else if (!isTogether)
            Follow(distance);
    }

    private Fighter? FindFoe() => ((Fighter?[])[foe, Master.Foe, companion.Foe]).FirstOrDefault(one =>
        one is { CanBeStruck: true } && Sides.AreEnemies(companion, one)
        && one.Place.DistanceTo(Master.Place) <= Leash && IsStillAtIt(one));

    /// <summary>
    /// Whoever has given up the fight, or never strikes, is left alone a while after the master's own last blow. What partners do doesn't
    /// count: two of them would strike for ever, and keep their players in the fight.
    /// </summary>
    private bool IsStillAtIt(Fighter enemy) => HasStruck(Master, enemy)
        || (enemy.Credited is { } rival
            ? rival.Bout is not null || HasStruck(rival, Master)
            : enemy.Get(ObjPropDefine.PropFightState, 0) != 0);

    private static bool HasStruck(Player one, Fighter other) =>
        one.LastBlow.At == (other.Credited ?? other) && Net.ServerLoop.Now - one.LastBlow.Time < Memory;

    private void Cure(SkillRule skill)
    {
        companion.Stand(companion.Place.Towards(Master.Place));
        blade.Begin(skill, null);
        Blows.Heal(Master, Master.MaxHP * skill.Heal / 100);
    }

    private void Follow(float distance)
    {
        if (distance > TooFar)
        {
            companion.Stand(Beside(Master.Place));
            return;
        }

        // He hurries after somebody who is far ahead, and then keeps step.
        companion.ChangeSpeed(Master.Speed * (distance > 2 * Behind ? 1.3f : 1));
        while (trail.TryPeek(out Place passed) && passed.DistanceTo(companion.Place) < companion.Speed * Ahead)
            trail.Dequeue();
        Place goal = trail.TryPeek(out Place next) && next.DistanceTo(Master.Place) > Behind ? next : Beside(Master.Place);
        if (companion.Destination.DistanceTo(goal) > Restless)
            companion.Walk(goal);
    }

    /// <summary>A step to the left, and a little behind.</summary>
    public static Place Beside(Place place)
    {
        (float x, float z) = (MathF.Sin(place.Facing), MathF.Cos(place.Facing));
        return place with { X = place.X - z - x, Z = place.Z + x - z };
    }
}
