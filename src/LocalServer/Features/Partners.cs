/*
 * Fills the partner containers and records of a new role, in one pass through Begin. The list of
 * partners won at the role's level is made first, and the items, states, battle array and bonds
 * all follow from it.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>A new role has the partners that ask for no level. The first stands in its battle array, and a place is open for one who helps.</summary>
internal sealed class Partners : IFeature
{
    private const int Capacity = 50;
    private const int Locked = 0;
    private const int Won = 2;
    private const long FirstFriendship = 100;

    /// <summary>The levels at which the places for helpers open.</summary>
    private static readonly int[] HelpLevels = [1, 20, 40];

    public void Register(FeatureTable features) => features.OnNewRole(Begin);

    private static void Begin(Player player)
    {
        int level = player.Get(ObjPropDefine.PropLevel, 1);
        PartnerMainTpl[] all = player.World.Tables.Get<PartnerMainData>().GetPartnerMainTpls();
        // Keeps the order of the table, which decides who stands in the battle array below.
        string[] won = [.. all.Where(partner => partner.ActLevel <= level).Select(partner => partner.partnerID)];

        player.Container(VIEWPORT_PARTNER_SKILL, Capacity);
        Container partners = player.Container(VIEWPORT_PARTNER, Capacity);
        foreach (string id in won)
            partners.Put(partners.FreeSlot(), (ObjPropDefine.PropConfig, id), ("Level", 1), ("Work", 0));

        // Each partner gets a row, won or not.
        foreach (PartnerMainTpl partner in all)
            player.Record(PartnerRecord).Add(partner.partnerID, won.Contains(partner.partnerID) ? Won : Locked, 0L, FirstFriendship, 0, 0);
        // Take copes with an empty list: the array then stays empty.
        foreach (string id in won.Take(1))
            player.Record(PartnerArrayRecord).Add(id);
        // Places count from 1. At level 1 the first is open, and those for 20 and 40 are closed.
        foreach ((int index, int opensAt) in HelpLevels.Index())
            player.Record(PartnerHelpRecord).Add(index + 1, "", level >= opensAt, opensAt);
        foreach (PartnerBondTpl bond in player.World.Tables.Get<PartnerBondData>().GetAll())
        {
            // With two of a bond's three partners won, the row gets false, 2 and the text 3.
            int together = bond.bondPetArray.Count(won.Contains);
            player.Record(PartnerBondRecordID).Add(bond.bondID, 0, together == bond.bondPetArray.Length, together, $"{bond.bondPetArray.Length}");
        }
    }
}
