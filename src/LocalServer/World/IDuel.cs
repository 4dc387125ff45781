namespace Orrin.LocalServer.World;

/// <summary>A duel. It ends before a fighter dies: see <see cref="Fighter.Duel"/>.</summary>
internal interface IDuel
{
    /// <summary>Whether the fight has started.</summary>
    bool HasBegun { get; }

    /// <summary>Whether the duel is part of a story, so that what happens in it isn't counted anywhere.</summary>
    bool IsStory => false;

    /// <summary>Ends the duel, which this fighter has lost. It keeps one point of health.</summary>
    void Lose(Fighter loser);
}
