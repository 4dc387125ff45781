/*
 * Checks rewards that can be taken once or once a day. Take empties the purse, sends each request
 * of the table and notes which ones changed the player's belongings. The test calls it with a full
 * bag, with an empty one and again on the next day, and compares the names with the table. Prepare
 * has to run before each day's requests, because it earns what the rewards of that day depend on.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.CustomHeader;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>What somebody may take or buy only so often: never more, again when it is due, and a full bag costs no right.</summary>
public sealed class RightTests : PlayedRole
{
    /// <summary>What comes again each day, and what comes once.</summary>
    private static readonly (string Name, bool IsDaily, CustomHeader Message, object[] Values)[] s_rights =
    [
        ("free draw", true, CLIENT_CUSTOMMSG_SNATCH_TREASURE, [(int)SnatchTreasureC2SMsg.SNATCH_TREASURE_ONE, 1]),
        ("free wish", true, CLIENT_CUSTOMMSG_ACT_WISH, [(int)WishC2SMsg.WP_C2S_BUY_WISH, 0]),
        ("chest of the day", true, CLIENT_CUSTOMMSG_DAILY_ACTIVITY, [1, 20]),
        ("event of the day", true, CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [3, (int)DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 2]),
        ("signature", true, CLIENT_CUSTOMMSG_SIGN_IN, [1, 0]),
        ("friends", true, CLIENT_CUSTOMMSG_FRIEND, [(int)CSSwornMsg.CS_FRIEND_INTIMACY_AWARD]),
        ("VIP's day", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_VIP_DAY_AWARD]),
        ("month card", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_WELFARE_CARD, (int)EmCardType.EM_CARD_MONTH]),
        ("lasting card", true, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_WELFARE_CARD, (int)EmCardType.EM_CARD_FORERVER]),
        ("VIP level", false, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PICK_VIP_GIFT, 1]),
        ("first payment", false, CLIENT_CUSTOMMSG_SHOP, [(int)ActivitType.CS_SHOP_PEEK_PAYED_REWARD]),
        ("event", false, CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [3, (int)DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL, 2]),
        ("aim of the week", false, CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, [0, 1, 1]),
    ];

    [Fact]
    public void AFullBagCostsNoRightAndTomorrowBringsTheDailyOnesAgain()
    {
        // These commands fulfil the conditions of the rights: an event, a level, a friend's
        // affection and three purchases.
        Execute("event 16 on");
        Execute("level 20");
        Execute("like \"Quill\" 5");
        foreach (string product in (string[])["orrin.gold.60", "orrin.card.month", "orrin.card.forever"])
            Execute($"buy {product}");
        Prepare();
        Change(static player => SevenDays.Look(player));
        // Fills the bag after everything is earned, so that only the lack of room can stop a
        // reward.
        Execute("fill Equip1120001");
        string[] withoutRoom = [.. Take()];
        Empty();
        string[] withRoom = [.. Take()];
        // Each name must appear exactly once in both lists together. A right that was lost for
        // lack of room would be missing, and one granted twice would be there twice.
        Assert.Equal(s_rights.Select(static right => right.Name).Order(), withoutRoom.Concat(withRoom).Order());
        Assert.Empty(Take());

        Execute("days 1");
        Prepare();
        // Nine of the thirteen rights are daily. Take goes through the table from top to bottom,
        // so the names are compared without sorting.
        Assert.Equal(s_rights.Where(static right => right.IsDaily).Select(static right => right.Name), Take());
        Assert.Empty(Take());
    }

    /// <summary>Lets him earn what a day asks for, and leaves him nothing with which he could pay.</summary>
    private void Prepare()
    {
        Empty();
        Change(static player =>
        {
            Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET, 2);
            Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 45);
        });
    }

    /// <summary>
    /// Works on a copy of each item list, because taking the whole amount of an item changes the
    /// container that is being read.
    /// </summary>
    private void Empty() => Change(static player =>
    {
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
            foreach (Item item in player.Container(view).Items.ToArray())
                Bag.TakeFrom(item, Bag.AmountOf(item));
    });

    /// <summary>Asks for everything, and tells what has brought something.</summary>
    private List<string> Take()
    {
        var brought = new List<string>();
        foreach (var (name, _, message, values) in s_rights)
        {
            // Empties the purse before each request, as an earlier reward may have brought money.
            // Otherwise a purchase could pass for a free reward.
            Change(static player =>
            {
                foreach (Currency currency in (Currency[])[Currency.Copper, Currency.Gold, Currency.BindGold])
                    Purse.Change(player, currency, -Purse.Of(player, currency));
            });
            // Taken after the purse is emptied, so that only the request itself can make a
            // difference.
            string before = Belongings();
            Send(message, values);
            if (Belongings() != before)
                brought.Add(name);
        }
        return brought;
    }

    /// <summary>
    /// Writes down item ids, amounts and the balance of each currency as one text. Money counts
    /// too, so a reward that needs no room is noticed even when the bag is full.
    /// </summary>
    private string Belongings() => Ask(static player => string.Join(' ', player.Containers.SelectMany(static bag => bag.Items)
        .Select(static item => $"{Bag.IdOf(item)}:{Bag.AmountOf(item)}")
        .Concat(Enum.GetValues<Currency>().Select(currency => $"{currency}:{Purse.Of(player, currency)}"))));
}
