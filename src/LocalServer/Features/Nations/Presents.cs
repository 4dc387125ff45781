using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CampGiftCategory;
using static Orrin.Data.Protocol.MessageDefine.S2C_Nation_SubMsg;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>Once a day an official can give something to all others of his nation. Travellers in office do so too.</summary>
public sealed class Presents : IFeature
{
    private static readonly TimeSpan s_moment = TimeSpan.FromSeconds(4);

    public void Register(FeatureTable features)
    {
        features.OnReady(Tell);
        features.OnNewDay(static player => player.World.After(TimeSpan.Zero, () => Tell(player)));
        features.OnChange(ObjPropDefine.PropNationPost, Tell);
        features.OnChange(ObjPropDefine.PropNation, Tell);
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN,
            static (player, request) => Give(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT,
            static (player, _) => Accept(player));
    }

    /// <summary>Tells whether something waits for the player, or for the others from him.</summary>
    public static void Tell(Player player)
    {
        if (!player.SeesOthers || !Citizens.HasChosen(player))
            return;
        if (Waiting(player) is { } gift)
            Citizens.Tell(player, S2C_NATION_SUBMSG_CAMP_GIFT_DATA, CAMP_GIFT_CATEGORY_ACCEPT,
                CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT, new WideStr(NameOf(player.World, gift)), gift.Row);
        else
            Citizens.Tell(player, S2C_NATION_SUBMSG_CAMP_GIFT_DATA, CAMP_GIFT_CATEGORY_GIVE,
                MayGive(player) ? CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT : CampGiftAcceptStates.CAMP_GIFT_STATE_ACCEPTED);
    }

    private static string NameOf(GameWorld world, NationGift gift) => world.Role(gift.Giver)?.Name ?? "";

    private static List<NationGift> Today(Nation nation, GameWorld world)
    {
        nation.Gifts.RemoveAll(gift => gift.Day != world.Today);
        return nation.Gifts;
    }

    private static NationGift? Waiting(Player player)
    {
        Nation nation = Nation.Of(player);
        List<NationGift> gifts = Today(nation, player.World);
        if (!gifts.Exists(gift => player.World.Role(gift.Giver)?.Traveller is not null)
            && Enumerable.Range(1, Nation.King)
                .Select(post => nation.Holder(player.World, post))
                .LastOrDefault(role => role is { Traveller: not null } && nation.HasRight(role, Right.GiveGifts)) is { } generous)
            Add(generous, Random.Shared.GetItems([.. player.World.Tables.Get<CampGiftData>().GetAll()], 1)[0].ID);
        return gifts.Find(gift => gift.Giver != player.Uid && !gift.Takers.Contains(player.Uid));
    }

    private static bool MayGive(Player player) => Nation.Of(player).HasRight(player, Right.GiveGifts)
        && !Today(Nation.Of(player), player.World).Exists(gift => gift.Giver == player.Uid);

    private static void Add(Player giver, int row) =>
        Nation.Of(giver).Gifts.Add(new NationGift { Day = giver.World.Today, Giver = giver.Uid, Row = row });

    private static void Give(Player player, int row)
    {
        if (!MayGive(player) || player.World.Tables.Get<CampGiftData>().Find(row) is null)
            return;
        Add(player, row);
        Tell(player);
        Player[] others = [.. Nation.Of(player).Players(player.World).Where(one => one != player)];
        foreach (Player other in others)
            Tell(other);

        // Somebody is always there to say it.
        if (Nation.Of(player).People(player.World)
            .FirstOrDefault(role => role.Traveller is not null && Nation.PostOf(role) == 0) is { } grateful)
            player.World.After(s_moment, () => Thank(grateful, player.Name));
    }

    private static void Accept(Player player)
    {
        if (!Citizens.HasChosen(player) || Waiting(player) is not { } gift
            || player.World.Tables.Get<CampGiftData>().Find(gift.Row) is not { } row)
            return;
        gift.Takers.Add(player.Uid);
        Awards.Give(player, row.Items, "letter_nation_gift");
        string giver = NameOf(player.World, gift);
        Citizens.Tell(player, S2C_NATION_SUBMSG_CAMP_GIFT_GAVE, new WideStr(giver));
        Thank(player, giver);
        Tell(player);
    }

    private static void Thank(Player grateful, string giver)
    {
        foreach (Player one in Nation.Of(grateful).Players(grateful.World))
        {
            Citizens.Tell(one, S2C_NATION_SUBMSG_CAMP_GIFT_THANKS,
                new WideStr(giver), new WideStr(grateful.Guild), new WideStr(grateful.Name),
                grateful.Nation, grateful.Job, grateful.Sex, grateful.Level, grateful.Get(ObjPropDefine.PropVipLevel, 0));
        }
    }
}
