/*
 * Passes presents from officials to the rest of their nation and tells each client whether to show
 * one to take or the chance to give. The presents are in the nation's shared Gifts list: GiveGift
 * adds one, AcceptGift enters the player among its Takers, and those of other days are dropped
 * when the list is next read. SendState runs on scene loads, new days, changes of post or nation,
 * and after giving or taking. Its search for a waiting present may itself add that of a traveller
 * in office, so no timer is needed for this.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CampGiftCategory;
using static Orrin.Data.Protocol.MessageDefine.S2C_Nation_SubMsg;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>
/// Officials who have the right for it can give a present to all others of the nation, once a day. One of the travellers in office does so,
/// too.
/// </summary>
public sealed class Presents : IFeature
{
    private static readonly TimeSpan s_thanksDelay = TimeSpan.FromSeconds(4);

    public void Register(FeatureTable features)
    {
        features.OnSceneLoaded(SendState);
        features.OnNewDay(static player => player.World.After(TimeSpan.Zero, () => SendState(player)));
        // The right to give hangs on the post, and the list of presents on the nation, so a change
        // of either can make the last state sent wrong.
        features.OnChanged(ObjPropDefine.PropNationPost, SendState);
        features.OnChanged(ObjPropDefine.PropNation, SendState);
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN,
            static (player, request) => GiveGift(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT,
            static (player, _) => AcceptGift(player));
    }

    /// <summary>Sends whether a present waits for the player, or else whether the player can give one.</summary>
    public static void SendState(Player player)
    {
        // Nothing is lost by returning here before the scene is there, as the loaded scene calls
        // this method again.
        if (!player.HasLoadedScene || !Citizens.HasChosen(player))
            return;
        // Taking goes before giving: an official with the right sees the chance to give once no
        // present of others is waiting.
        if (PendingGift(player) is { } gift)
            Citizens.Send(player, S2C_NATION_SUBMSG_CAMP_GIFT_DATA, CAMP_GIFT_CATEGORY_ACCEPT,
                CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT, new WideStr(NameOf(player.World, gift)), gift.Row);
        else
            Citizens.Send(player, S2C_NATION_SUBMSG_CAMP_GIFT_DATA, CAMP_GIFT_CATEGORY_GIVE,
                CanGive(player) ? CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT : CampGiftAcceptStates.CAMP_GIFT_STATE_ACCEPTED);
    }

    private static string NameOf(GameWorld world, NationGift gift) => world.Role(gift.Giver)?.Name ?? "";

    /// <summary>
    /// Removes old presents from the nation's own list and returns that same list, so what is added
    /// to the nation later shows up in it, too.
    /// </summary>
    private static List<NationGift> TodaysGifts(Nation nation, GameWorld world)
    {
        nation.Gifts.RemoveAll(gift => gift.Day != world.Today);
        return nation.Gifts;
    }

    private static NationGift? PendingGift(Player player)
    {
        Nation nation = Nation.Of(player);
        List<NationGift> gifts = TodaysGifts(nation, player.World);
        // Adds a random present if none of today's comes from a traveller. Posts are tried from 1
        // up to the king's and the last match wins, so the highest suitable office gives it.
        if (!gifts.Exists(gift => player.World.Role(gift.Giver)?.Traveller is not null)
            && Enumerable.Range(1, Nation.King)
                .Select(post => nation.Holder(player.World, post))
                .LastOrDefault(role => role is { Traveller: not null } && nation.HasRight(role, Right.GiveGifts)) is { } official)
            AddGift(official, Random.Shared.GetItems([.. player.World.Tables.Get<CampGiftData>().GetAll()], 1)[0].ID);
        // Finds a present added just above as well. With two presents, a player who has taken the
        // first gets the second here.
        return gifts.Find(gift => gift.Giver != player.Uid && !gift.Takers.Contains(player.Uid));
    }

    private static bool CanGive(Player player) => Nation.Of(player).HasRight(player, Right.GiveGifts)
        && !TodaysGifts(Nation.Of(player), player.World).Exists(gift => gift.Giver == player.Uid);

    private static void AddGift(Player giver, int row) =>
        Nation.Of(giver).Gifts.Add(new NationGift { Day = giver.World.Today, Giver = giver.Uid, Row = row });

    private static void GiveGift(Player player, int row)
    {
        // The row number comes from the client, so it has to exist in the table before it is
        // stored.
        if (!CanGive(player) || player.World.Tables.Get<CampGiftData>().Find(row) is null)
            return;
        // Has to come before the states are sent, as these are worked out from the list.
        AddGift(player, row);
        SendState(player);
        Player[] others = [.. Nation.Of(player).Players(player.World).Where(citizen => citizen != player)];
        foreach (Player other in others)
            SendState(other);

        // A traveller always says thanks, even if no other player is online.
        if (Nation.Of(player).People(player.World)
            .FirstOrDefault(role => role.Traveller is not null && Nation.PostOf(role) == 0) is { } receiver)
            player.World.After(s_thanksDelay, () => SendThanks(receiver, player.Name));
    }

    private static void AcceptGift(Player player)
    {
        if (!Citizens.HasChosen(player) || PendingGift(player) is not { } gift
            || player.World.Tables.Get<CampGiftData>().Find(gift.Row) is not { } row)
            return;
        // Marks the present as taken, so that PendingGift skips it from now on. The SendState at
        // the end then offers the next one, or the view for giving.
        gift.Takers.Add(player.Uid);
        Awards.Give(player, row.Items, "letter_nation_gift");
        string giver = NameOf(player.World, gift);
        Citizens.Send(player, S2C_NATION_SUBMSG_CAMP_GIFT_GAVE, new WideStr(giver));
        SendThanks(player, giver);
        SendState(player);
    }

    private static void SendThanks(Player receiver, string giver)
    {
        // The whole nation sees the thanks, the receiver included.
        foreach (Player citizen in Nation.Of(receiver).Players(receiver.World))
        {
            Citizens.Send(citizen, S2C_NATION_SUBMSG_CAMP_GIFT_THANKS,
                new WideStr(giver), new WideStr(receiver.Guild), new WideStr(receiver.Name),
                receiver.Nation, receiver.Career, receiver.Sex, receiver.Level, receiver.Get(ObjPropDefine.PropVipLevel, 0));
        }
    }
}
