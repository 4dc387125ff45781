using Orrin.Data.Protocol;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>What clients make of a body. They call it CGameObject.OBJECT_TYPES_ENUM.</summary>
public enum BodyKind
{
    Player = 2,
    Npc = 4,
    Item = 8,
}

/// <summary>Whoever stands or walks in a scene: a player, one of the townsfolk, a monster.</summary>
public class Body : Replica
{
    private const float UsualSpeed = 4;
    private const float LeastSpeed = 0.1f;

    private readonly ObjectID _id;
    private Place _start;
    private Place _destination;
    private TimeSpan _departure;

    internal Body(Descriptions descriptions, ObjectID id) : base(descriptions, EmObjectFlag.EM_FLAG_OBJECT) => _id = id;

    public override ObjectID Id => _id;

    /// <summary>The scene in which clients see it, or null.</summary>
    public Scene? Scene { get; internal set; }

    internal override bool IsShown => Scene is not null;

    /// <summary>Metres a second.</summary>
    public float Speed => Math.Max(Get(ObjPropDefine.PropMoveSpeed, UsualSpeed), LeastSpeed);

    /// <summary>Who steers it. Whoever finds another there stops.</summary>
    internal object? Mind { get; set; }

    /// <summary>Within so many metres of it, monsters leave players alone.</summary>
    internal float SafeRadius { get; init; }

    /// <summary>Where it is at this moment, also on its way.</summary>
    public Place Place
    {
        get
        {
            float way = _start.DistanceTo(_destination);
            float gone = (float)(ServerLoop.Now - _departure).TotalSeconds * Speed;
            return gone >= way ? _destination : _start.Between(_destination, gone / way);
        }
    }

    /// <summary>Where it is going, or where it stands.</summary>
    public Place Destination => _destination;

    /// <summary>Puts it somewhere at once.</summary>
    public void Stand(Place place)
    {
        Head(place, place);
        Tell(ServerMessages.Location(this));
    }

    /// <summary>Sends it walking in a straight line, and tells how long that takes.</summary>
    public TimeSpan Walk(Place target)
    {
        Head(Place, target);
        Tell(ServerMessages.Moving(this));
        return TimeSpan.FromSeconds(_start.DistanceTo(target) / Speed);
    }

    /// <summary>Goes on faster or slower.</summary>
    public void ChangeSpeed(float speed)
    {
        if (speed == Speed)
            return;
        Head(Place, _destination);
        Set(ObjPropDefine.PropMoveSpeed, speed);
        if (_start.DistanceTo(_destination) > 0)
            Tell(ServerMessages.Moving(this));
    }

    internal override void Tell(byte[] message) => Scene?.Tell(message);

    /// <summary>Notes a way that begins now, and tells nobody.</summary>
    private protected void Head(Place from, Place to)
    {
        _start = from;
        _destination = from.DistanceTo(to) > 0 ? to with { Facing = from.Towards(to).Facing } : to;
        _departure = ServerLoop.Now;
    }
}
