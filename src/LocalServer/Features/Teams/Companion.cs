using System.Linq;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>A traveller who has joined a team: he stays with its leader, and goes his own ways again when the team is over.</summary>
internal sealed class Companion
{
    private const float Near = 3;
    private const float Far = 6;

    private static readonly TimeSpan Thought = TimeSpan.FromSeconds(0.5);

    private readonly GameWorld world;
    private readonly Traveller row;
    private readonly Scene home;

    private Companion(GameWorld world, Traveller row, Body traveller)
    {
        (this.world, this.row, home) = (world, row, traveller.Scene!);
        Body = row.Create(world);
        Place place = traveller.Place;
        home.Remove(traveller);
        home.Add(Body, place);
    }

    public Body Body { get; }

    /// <summary>Takes a traveller off his way; null when there is none of that name.</summary>
    public static Companion? Call(GameWorld world, string name)
    {
        Traveller? row = world.Rules.Get<Travellers>().GetAll().FirstOrDefault(one => one.Name == name);
        return row is not null && People.Find(world, name) is { } traveller ? new(world, row, traveller) : null;
    }

    public void StayWith(Team team)
    {
        Member me = new(Body);
        team.Members.Add(me);
        Go();

        void Go()
        {
            if (!team.Members.Contains(me))
            {
                Body.Scene?.Remove(Body);
                Walker.Settle(world, home, row);
                return;
            }

            if ((team.Leader == me ? team.Players.FirstOrDefault() : team.Leader.Body) is { Scene: { } scene } leader)
                Follow(leader, scene);
            team.Show();
            world.After(Thought, Go);
        }
    }

    private void Follow(Body leader, Scene scene)
    {
        if (Body.Scene != scene)
        {
            scene.Add(Body, leader.Place);
            return;
        }

        float way = Body.Place.DistanceTo(leader.Place);
        if (way <= Far)
            return;
        Body.ChangeSpeed(Math.Max(row.Speed, leader.Speed * 1.1f));
        Body.Walk(Body.Place.Between(leader.Destination, 1 - Near / way));
    }
}
