namespace Orrin.LocalServer.World;

/// <summary>A fight on which both agreed. It is over before anybody dies of it: see <see cref="Fighter.Bout"/>.</summary>
internal interface IBout
{
    /// <summary>Every blow counts by now.</summary>
    bool HasBegun { get; }

    /// <summary>A story is told there: what somebody does in it counts nowhere else.</summary>
    bool IsTale => false;

    /// <summary>Somebody has no strength left, but for a spark of life.</summary>
    void Lose(Fighter loser);
}
