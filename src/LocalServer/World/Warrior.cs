using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;

namespace Orrin.LocalServer.World;

/// <summary>
/// Steers a role that nobody plays, where there is fighting: he strikes his foe, else does what he is there for. Long ways he goes by the
/// roads. Whoever steers the role after this ends it.
/// </summary>
internal abstract class Warrior
{
    private const float Restless = 0.8f;

    /// <summary>How far from the middle of the road he goes, so that a troop isn't one man.</summary>
    private const float Aside = 1.6f;

    /// <summary>So near he goes straight for his foe. Where roads meet, they would lead him to and fro between two of them.</summary>
    private const float Straight = 8;

    private static readonly TimeSpan s_thought = TimeSpan.FromSeconds(0.35);

    private readonly Blade _blade;
    private readonly (float X, float Z) _aside =
        (Random.Shared.NextSingle() * 2 * Aside - Aside, Random.Shared.NextSingle() * 2 * Aside - Aside);

    protected Warrior(Player role)
    {
        Role = role;
        _blade = new Blade(role, [role.World.Rules.Get<SkillRules>().Of($"{role.Job}1101")], other => Sides.AreEnemies(role, other));
    }

    public Player Role { get; }

    /// <summary>Who has the credit for what he does, if not himself.</summary>
    public virtual Player? Captain => null;

    /// <summary>Takes the role in hand. Each kind of warrior has a method of this name, by which he is sent off.</summary>
    protected void Begin()
    {
        Role.Mind = this;
        Role.Set(ObjPropDefine.PropActivatedRide, "");
        if (Role.Traveller is { } row)
            Role.ChangeSpeed(row.Speed);

        // A whole troop that thinks at the same moment would strike at the same moment.
        Role.World.After(s_thought * Random.Shared.NextDouble(), () => Role.World.Every(s_thought, Think));
    }

    /// <summary>Whom he has to fight now, or null.</summary>
    protected abstract Fighter? FindFoe();

    /// <summary>What he does in peace.</summary>
    protected abstract void Act();

    protected void Head(Place place)
    {
        Roads roads = Role.World.RoadsOf(Role.Scene!);
        Place next = roads.Next(Role.Place, place);

        // Where a building stands on the road, nobody gets to its middle.
        if (Role.Scene!.IsBuilt(next))
            next = roads.Next(next, place);
        next = Role.Scene!.Around(Role.Place, next with { X = next.X + _aside.X, Z = next.Z + _aside.Z });
        if (Role.Destination.DistanceTo(next) > Restless)
            Role.Walk(next);
    }

    private bool Think()
    {
        if (Role.Mind != this || Role.Scene is null)
            return false;
        if (Role.IsDead || _blade.IsBusy)
            return true;
        Fighter? foe = FindFoe();
        Role.Set(ObjPropDefine.PropFightState, foe is null ? 0 : 1);
        if (foe is null)
            Act();
        else if (foe.Place.DistanceTo(Role.Place) < Straight || Role.World.RoadsOf(Role.Scene).Next(Role.Place, foe.Place) == foe.Place)
            _blade.Fight(foe);
        else
            Head(foe.Place);
        return true;
    }
}
