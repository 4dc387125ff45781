using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>An ox cart, and who sits on it. It goes where its driver goes, and stands when nobody drives.</summary>
public sealed class Cart
{
    /// <summary>What a player does there, as clients know it.</summary>
    public const int Drives = 1, Guards = 2;

    private const float Pace = 2.4f;
    private const float Haste = 1.7f;
    private const float Step = 0.3f;

    /// <summary>Roads lead through doors that are so near.</summary>
    private const float ByTheDoor = 25;

    private static readonly string[] s_prisoners = ["Ned Pippin", "Old Fenn", "Marta Crow", "Silent Jory"];

    private readonly GameWorld _world;
    private readonly SortedDictionary<int, Player> _seats = [];

    public Cart(GameWorld world, string config, Scene scene, Place place)
    {
        _world = world;
        Body = world.CreateBody(BodyKind.Npc);
        Body.Set(ObjPropDefine.PropName, "");
        Body.Set(ObjPropDefine.PropPrisName, s_prisoners[Random.Shared.Next(s_prisoners.Length)]);
        Body.Set(ObjPropDefine.PropConfig, config);
        Body.Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptEscortNpc);
        Body.Set(ObjPropDefine.PropMoveSpeed, Pace);
        Body.Set(ObjPropDefine.PropTruePrisoner, 1);
        Body.Set(ObjPropDefine.PropInccReward, 0f);
        Body.Set(ObjPropDefine.PropPrisJob, Random.Shared.Next(1, 4));
        Body.Set(ObjPropDefine.PropPrisSex, Random.Shared.Next(1, 3));
        scene.Add(Body, place);
    }

    public Body Body { get; }

    public Player? Driver => _seats.Values.FirstOrDefault(static one => one.Get(ObjPropDefine.EscortWork, 0) == Drives);

    /// <summary>Behind the driver of a large cart.</summary>
    public int FreeSeat => Enumerable.Range(2, _seats.Count + 1).First(seat => !_seats.ContainsKey(seat));

    public bool Carries(Player rider) => _seats.ContainsValue(rider);

    /// <summary>Lets somebody get on, who drives or rides along.</summary>
    /// <param name="seat">0 is the only one of a small cart.</param>
    public void Seat(Player rider, int seat, int work)
    {
        _seats[seat] = rider;
        Mounts.GetOff(rider);
        rider.Set(ObjPropDefine.SeatOrder, seat);
        rider.Set(ObjPropDefine.EscortWork, work);
        rider.Set(ObjPropDefine.CurAction, 1);
        rider.ChangeSpeed(Body.Speed);

        // One who only rides along has nothing else in mind.
        if (rider.Traveller is not null && work == Guards)
            rider.Mind = this;
        rider.Set(ObjPropDefine.PropLinkNpc, Body.Id);
    }

    public void Unseat(Player rider)
    {
        if (_seats.FirstOrDefault(seat => seat.Value == rider) is not { Value: not null } taken)
            return;
        _seats.Remove(taken.Key);
        rider.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero);
        rider.Set(ObjPropDefine.CurAction, 0);
        rider.ChangeSpeed(rider.Traveller?.Speed ?? Player.SpeedOnFoot);
        if (rider.Mind == this)
            Comrade.Begin(rider, () => Teams.Teams.Of(rider)?.Captain);
        if (Driver is not null)
            return;
        foreach (Body one in _seats.Values.Where(one => !one.IsDead && one.Scene == Body.Scene).Append(Body))
            one.Stand(Body.Place);
    }

    public void Empty()
    {
        foreach (Player rider in _seats.Values.ToArray())
            Unseat(rider);
    }

    /// <summary>Rolls after its driver, also into the next scene. Whoever has gone elsewhere by himself is no longer on it.</summary>
    public void Follow()
    {
        if (Driver is { Scene: { } scene } gone && scene != Body.Scene && !Cross(scene, gone.Place))
            Empty();
        foreach (Player rider in _seats.Values.Where(rider => rider.Scene is { } there && there != Body.Scene).ToArray())
            Unseat(rider);
        if (Driver is not { Scene: not null } driver)
            return;

        // Whoever has just been struck down on it stays where he fell.
        foreach (Body one in _seats.Values.Where(one => one != driver && !one.IsDead).Append(Body))
        {
            if (one.Destination.DistanceTo(driver.Destination) > Step)
                one.Walk(driver.Destination);
        }
    }

    public void Hasten(TimeSpan time)
    {
        SetPace(Pace * Haste);
        _world.After(time, () => SetPace(Pace));
    }

    private void SetPace(float pace)
    {
        foreach (Body one in _seats.Values.Append(Body))
            one.ChangeSpeed(pace);
    }

    /// <summary>The driver has gone through a door. By any other way he has left the cart behind.</summary>
    private bool Cross(Scene next, Place place)
    {
        if (next.Run is not null || Body.Scene is not { } here
            || _world.Tables.Get<Data.Tables.CrossSceneInfoData>().Find($"{here.Number}")?.Doors
                    .Exists(door => door.ToSceneID == $"{next.Number}"
                        && Body.Place.DistanceTo(new(door.PosX, 0, door.PosZ, 0)) < ByTheDoor) != true)
            return false;
        next.Add(Body, place);
        foreach (Player rider in _seats.Values.Where(rider => rider.Scene != next).ToArray())
            rider.GoTo(next, place);
        return true;
    }
}
