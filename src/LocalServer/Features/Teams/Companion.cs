using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>
/// A traveller who has joined a team: he stays with its leader, strikes whoever fights with one of them, and goes his own ways again when the team is over.
/// </summary>
internal sealed class Companion
{
    private const float Near = 3;
    private const float Far = 6;

    /// <summary>How far from the leader he follows an enemy.</summary>
    private const float Leash = 16;

    private static readonly TimeSpan Thought = TimeSpan.FromSeconds(0.3);
    private static readonly TimeSpan Faint = TimeSpan.FromSeconds(8);

    private readonly GameWorld world;
    private readonly Traveller row;
    private readonly Scene home;
    private readonly Comrade body;
    private readonly Blade blade;
    private Team? team;
    private TimeSpan fell;

    private Companion(GameWorld world, Traveller row, Body traveller)
    {
        (this.world, this.row, home) = (world, row, traveller.Scene!);
        body = new Comrade(world, row, () => Captain);
        blade = new Blade(body, [world.Rules.Get<SkillRules>().Of($"{row.Job}1101")], static one => one is Monster);
        Place place = traveller.Place;
        home.Remove(traveller);
        home.Add(body, place);
    }

    public Body Body => body;

    /// <summary>Whom he follows: the leader, or another player when he leads himself.</summary>
    private Player? Captain => team?.Leader.Player ?? team?.Players.FirstOrDefault(static player => player.Scene is not null);

    /// <summary>Takes a traveller off his way; null when there is none of that name.</summary>
    public static Companion? Call(GameWorld world, string name)
    {
        Traveller? row = world.Rules.Get<Travellers>().GetAll().FirstOrDefault(one => one.Name == name);
        return row is not null && People.Find(world, name) is { } traveller ? new(world, row, traveller) : null;
    }

    public void StayWith(Team joined)
    {
        team = joined;
        Member me = new(body);
        joined.Members.Add(me);
        Go();

        void Go()
        {
            if (!joined.Members.Contains(me))
            {
                team = null;
                body.Scene?.Remove(body);
                Walker.Settle(world, home, row);
                return;
            }

            if (Captain is { Scene: { } scene } captain)
                Accompany(captain, scene);
            joined.Show();
            world.After(Thought, Go);
        }
    }

    private void Accompany(Player captain, Scene scene)
    {
        if (body.Scene != scene)
        {
            // He is well again wherever he comes.
            body.Scene?.Remove(body);
            scene.Add(body, captain.Place);
            body.Rise(captain.Place);
        }
        else if (body.IsDead)
        {
            if (fell == default)
                fell = Net.ServerLoop.Now;
            if (Net.ServerLoop.Now - fell < Faint)
                return;
            fell = default;
            body.Rise(captain.Place);
        }
        else if (!blade.IsBusy)
        {
            Fighter? foe = FindFoe(captain);
            body.Set(ObjPropDefine.PropFightState, foe is null ? 0 : 1);
            if (foe is null)
                Follow(captain);
            else
                blade.Fight(foe);
        }
    }

    private Fighter? FindFoe(Player captain) => ((Fighter?[])[captain.Foe, body.Foe]).FirstOrDefault(one =>
        one is Monster { CanBeStruck: true } monster && monster.Scene == captain.Scene && monster.Place.DistanceTo(captain.Place) <= Leash
        && monster.Get(ObjPropDefine.PropFightState, 0) != 0);

    private void Follow(Body leader)
    {
        float way = body.Place.DistanceTo(leader.Place);
        if (way <= Far)
            return;
        body.ChangeSpeed(Math.Max(row.Speed, leader.Speed * 1.1f));
        body.Walk(body.Place.Between(leader.Destination, 1 - Near / way));
    }
}
