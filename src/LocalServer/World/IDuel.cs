namespace Orrin.LocalServer.World;

/// <summary>A duel. Nobody dies in it: see <see cref="Fighter.Duel"/>.</summary>
internal interface IDuel
{
    /// <summary>Whether the fight has started.</summary>
    bool HasBegun { get; }

    /// <summary>Whether the duel is part of a story. Monsters that are killed in it don't count.</summary>
    bool IsStory => false;

    /// <summary>Called instead of the fighter's death.</summary>
    void Lose(Fighter loser);
}
