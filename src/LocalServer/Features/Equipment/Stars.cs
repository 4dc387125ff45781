/*
 * Raises the star level that is stored on a piece itself, and turns it into extra attributes.
 * AddStar looks up the row for the next star, pays its price and recalculates the attributes, for
 * which PackOf reads the row of the present star.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>Pieces of the best quality can get stars, which add a share of the piece's base attributes.</summary>
internal sealed class Stars : IFeature
{
    private const string StarProperty = "EquipStarLevel";

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STARUPGRADE, AddStar);
        features.AddAttributes(player => EquipSlot.All(player).Select(PackOf).OfType<PropPackNew>());
    }

    private static void AddStar(Player player, Request request)
    {
        // Stars rise one at a time. If the table has no row for the next one, the request ends
        // without payment or answer.
        if (EquipSlot.Find(player, request.Int()) is not { Quality: (int)ItemQuality.Red } slot
            || player.World.Tables.Get<EquipStarUpgradeData>().GetStarUpgradeInfo(slot.Info.iLimitLevel, StarsOf(slot) + 1) is not { } star)
            return;
        Payment payment = Price.Pay(player, (Currency)star.CapitalType, star.CapitalNum, star.Items);
        if (payment == Payment.Done)
        {
            slot.Piece.Set(StarProperty, star.Star);
            // Must follow the change of the star level, since PackOf reads it from the piece.
            Attributes.Recalculate(player);
        }
        // Sent for failed payments too, so the client learns the reason.
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, payment);
    }

    private static int StarsOf(EquipSlot slot) => slot.Piece.Get(StarProperty, 0);

    /// <summary>
    /// Gives only the multiplied pack, as an addition to the piece's own. A star level without a
    /// row gives null, which Register filters out.
    /// </summary>
    private static PropPackNew? PackOf(EquipSlot slot)
        => slot.Player.World.Tables.Get<EquipStarUpgradeData>().GetStarUpgradeInfo(slot.Info.iLimitLevel, StarsOf(slot)) is { } star
            ? Attributes.PackOf(slot.Player, slot.Piece)?.Times(star.UpgradeRate)
            : null;
}
