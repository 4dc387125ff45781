namespace Orrin.Client.Units;

/// <summary>What floats over players and over most people of the world: name, title, guild, marks and badges.</summary>
public sealed class PlayerHeadInfoItem : HeadInfoItem
{
    public void SetHPActive(bool active) => Unbuilt.Here();

    /// <summary>Shows what the object does with somebody.</summary>
    public void InteractiveActionShow(string actionName, bool show) => Unbuilt.Here();
}
