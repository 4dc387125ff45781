using Orrin.Data.Protocol;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>Some types of objects, numbered as in the clients' CGameObject.OBJECT_TYPES_ENUM.</summary>
public enum EntityKind
{
    Player = 2,
    Npc = 4,
    Item = 8,
}

/// <summary>Anything that stands or walks in a scene: a player, a townsman, a monster, a building.</summary>
public class Entity : Replica
{
    private const float DefaultSpeed = 4;
    private const float MinSpeed = 0.1f;

    private readonly ObjectID _id;
    private Position _start;
    private Position _destination;
    private TimeSpan _moveStart;

    internal Entity(Descriptions descriptions, ObjectID id) : base(descriptions, EmObjectFlag.EM_FLAG_OBJECT) => _id = id;

    public override ObjectID Id => _id;

    /// <summary>The scene in which clients see it; null while it is in none.</summary>
    public Scene? Scene { get; internal set; }

    internal override bool IsShown => Scene is not null;

    /// <summary>In metres per second.</summary>
    public float Speed => Math.Max(Get(ObjPropDefine.PropMoveSpeed, DefaultSpeed), MinSpeed);

    /// <summary>What steers this role or townsman. A controller that finds another one here must stop.</summary>
    internal object? Controller { get; set; }

    /// <summary>Monsters attack nobody within this many metres of the entity.</summary>
    internal float SafeRadius { get; init; }

    /// <summary>The current position. It is interpolated while the entity walks.</summary>
    public Position Position
    {
        get
        {
            float distance = _start.DistanceTo(_destination);
            float walked = (float)(ServerLoop.Now - _moveStart).TotalSeconds * Speed;
            return walked >= distance ? _destination : _start.Lerp(_destination, walked / distance);
        }
    }

    /// <summary>Where it is walking to, or where it stands.</summary>
    public Position Destination => _destination;

    /// <summary>Moves it to a position at once.</summary>
    public void SetPosition(Position position)
    {
        SetMovement(position, position);
        Broadcast(ServerMessages.Location(this));
    }

    /// <summary>Lets it walk to a position in a straight line. Returns how long that takes.</summary>
    public TimeSpan WalkTo(Position target)
    {
        SetMovement(Position, target);
        Broadcast(ServerMessages.Moving(this));
        return TimeSpan.FromSeconds(_start.DistanceTo(target) / Speed);
    }

    /// <summary>Changes the speed, also in the middle of a walk.</summary>
    public void ChangeSpeed(float speed)
    {
        if (speed == Speed)
            return;
        SetMovement(Position, _destination);
        Set(ObjPropDefine.PropMoveSpeed, speed);
        if (_start.DistanceTo(_destination) > 0)
            Broadcast(ServerMessages.Moving(this));
    }

    internal override void Broadcast(byte[] message) => Scene?.Broadcast(message);

    /// <summary>Stores a walk that begins now, without telling clients.</summary>
    private protected void SetMovement(Position from, Position to)
    {
        _start = from;
        _destination = from.DistanceTo(to) > 0 ? to with { Facing = from.Towards(to).Facing } : to;
        _moveStart = ServerLoop.Now;
    }
}
