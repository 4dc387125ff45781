/*
 * Handles two client requests, a new name and a switch between nations 1 and 2, each paid with one
 * item named in the game's config table; the item is checked first but taken only after the change
 * succeeds, so a refused request costs nothing.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>Changes a role's name or nation, each for an item.</summary>
internal sealed class Renaming : IFeature
{
    /// <summary>
    /// Subtracting the current nation from this gives the other one: 3 - 1 = 2 and 3 - 2 = 1.
    /// </summary>
    private const int SumOfNationNumbers = 3;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, ChangeNameCustomMsg.CHANGE_NAME_CUSTOMMSG_BEGIN_CHANGE,
            (player, request) => Rename(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMSG_CHANGE_CAMP, ChangeCampCustomMsg.CHANGE_CAMP_CUSTOMMSG_BEGIN_CHANGE,
            (player, _) => ChangeNation(player));
    }

    private static void Rename(Player player, string name)
    {
        string price = ItemOf(player, "ChangeNameItemId");
        if (Bag.CountOf(player, price) == 0)
        {
            Refusals.NoteMissingItem(player, price);
            return;
        }
        // Must be read before the rename, as ReplaceName needs the old name afterwards.
        string formerName = player.Name;
        if (!player.World.Rename(player, name))
        {
            Notices.Show(player, "CreateRole_RoleNameError");
            return;
        }
        Duels.Challenges.ReplaceName(player, formerName);
        Bag.TakeItems(player, price, 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CHANGE_NAME, ChangeNameServerMsg.CHANGE_NAME_SERVERMSG_CHANGE);
    }

    /// <summary>
    /// The conditions run left to right, so Change is tried only from nation 1 or 2 with the item
    /// in the bag.
    /// </summary>
    private static void ChangeNation(Player player)
    {
        int nation = player.Get(ObjPropDefine.PropNation, 0);
        string price = ItemOf(player, "ChangeCampItemID");
        if (!Nations.Citizens.HasChosen(player))
            Notices.Show(player, "ItemTipPanel_NoCamp");
        else if (nation is 1 or 2 && Bag.CountOf(player, price) > 0 && Nations.Citizens.Change(player, SumOfNationNumbers - nation))
            Bag.TakeItems(player, price, 1);
    }

    private static string ItemOf(Player player, string constant) =>
        player.World.Tables.Get<GameConfigData>().GetTemplate(constant)?.Value ?? "";
}
