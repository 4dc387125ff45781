/*
 * Puts the first stone of the stone table into position 1 of a new role's box, with one entry in
 * its record of random packs.
 */
using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>New roles have a stone in their first acupoint.</summary>
internal sealed class Growth : IFeature
{
    private const int Capacity = 50;

    public void Register(FeatureTable features) => features.OnNewRole(Begin);

    private static void Begin(Player player)
    {
        Container acupoints = player.Container(VIEWPORT_MERIDIAN_BOX, Capacity);
        if (player.World.Tables.Get<BianstoneData>().GetAll().FirstOrDefault() is { } stone)
        {
            Item set = acupoints.Put(1, [.. Bag.Describe(stone.strID, 1, quality: 1), ("Level", 1), ("SaveExp", 0)]);
            // An empty stone table just leaves the box empty, but this table must have a row.
            set.Record("random_pak_rec").Add(player.World.Tables.Get<BianstoneRandomPakLibData>().GetAll()[0].MinPakId, 1);
        }
    }
}
