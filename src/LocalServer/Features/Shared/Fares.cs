using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// What somebody has given to take part in a <see cref="Run"/>, until he has had it. The server may have forgotten that run by then, as
/// one's own does with each end of the game: he gets it back.
/// </summary>
internal sealed class Fares : IFeature
{
    private sealed class Fare
    {
        /// <summary>Such as "Item8020001:1"; empty for nothing.</summary>
        public string Things { get; set; } = "";
    }

    public void Register(FeatureTable features) => features.OnArriving(static player =>
    {
        if (player.Home?.Run is not null || player.Notes<Fare>().Things is not { Length: > 0 } things)
            return;
        Count(player);
        if (!Awards.TryGive(player, things, notice: null))
            Letters.Send(player, "letter_award", awards: things);
    });

    /// <summary>He has given these.</summary>
    public static void Note(Player player, string things) => player.Notes<Fare>().Things = things;

    /// <summary>He has had what he gave them for.</summary>
    public static void Count(Player player) => Note(player, "");
}
