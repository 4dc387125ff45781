using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Remembers the items that a player paid to enter a <see cref="Run"/>. If the server stops before the run is over for the player, they
/// are given back.
/// </summary>
[SavedAs("Fares")]
internal sealed class EntryCosts : IFeature
{
    private sealed class Fare
    {
        /// <summary>The items as a list such as "Item8020001:1".</summary>
        public string Things { get; set; } = "";
    }

    public void Register(FeatureTable features) => features.OnEntering(static player =>
    {
        if (player.LastScene?.Run is not null || player.Notes<Fare>().Things is not { Length: > 0 } items)
            return;
        Clear(player);
        if (!Awards.TryGive(player, items, notice: null))
            Letters.Send(player, "letter_award", awards: items);
    });

    /// <summary>Saves which items the player has paid for a run.</summary>
    public static void Remember(Player player, string items) => player.Notes<Fare>().Things = items;

    /// <summary>Forgets the items, so that nothing is given back any more.</summary>
    public static void Clear(Player player) => Remember(player, "");
}
