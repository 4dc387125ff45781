using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The wishing wheel: its prizes, and the number of free wishes.</summary>
public sealed class Wishes : RoleFeature
{
    public enum WishAwardLv
    {
        WAL_NORMAL = 0,
        WAL_GOOD = 1,
        WAL_BEST = 2,
    }

    /// <param name="index">The position on the wheel, from 1.</param>
    public sealed record WishAwardItemInfo(string itemId, int num, WishAwardLv lv, int index);

    /// <summary>Raised when the free wishes and the points are known.</summary>
    public Listeners<Wishes> getWishInfoCallback { get; } = new();

    public Listeners<Wishes> getWishAwardItemCallback { get; } = new();

    /// <summary>Raised with the result of a wish.</summary>
    public Listeners<(string Award, int Points)> wishCallback { get; } = new();

    /// <summary>Raised when the wheel has opened or closed.</summary>
    public Listeners<Wishes> wishStateChangeCallback { get; } = new();

    public bool isOpen { get; private set; } = true;

    public int wishLastNum { get; private set; }

    public int wishTotalScore { get; private set; }

    /// <summary>The price of one wish in gold.</summary>
    public int wishPrize { get; private set; }

    /// <summary>The prizes; null until they are known.</summary>
    public List<WishAwardItemInfo>? wishAwardItemPool { get; private set; }

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH;
        Hear(Message, WishS2CMsg.WP_S2C_WISH_INFO, OnGetWishInfo);
        Hear(Message, WishS2CMsg.WP_S2C_REWARD_ITEM_LIST, OnGetWishAwardItemPool);
        Hear(Message, WishS2CMsg.WP_S2C_WISH_RESULT, OnWish);
        Hear(Message, WishS2CMsg.WP_S2C_WISH_STATE, OnWishStateChange);
        Role.Get<Welfare>().GetActivityListCallBack.Add(this, _ => GetWishInfo());
    }

    public static void GetWishInfo() => Send(WishC2SMsg.WP_C2S_QUERY_INFO);

    public static void GetWishAwardItemPool() => Send(WishC2SMsg.WP_C2S_QUERY_REWARD_ITEM_LIST);

    /// <param name="type">0 for one wish, 1 for ten.</param>
    public static void Wish(int type) => Send(WishC2SMsg.WP_C2S_BUY_WISH, type);

    private static void Send(WishC2SMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, [about, .. values]);

    private static WishAwardItemInfo ReadPrize(MessageValues read)
    {
        string[] prize = read.Text().Split(':');
        bool isWhole = prize.Length == 2;
        return new(isWhole ? prize[0] : "", isWhole ? UtilTools.IntParse(prize[1]) : 0, (WishAwardLv)read.Int(), read.Int());
    }

    private void OnGetWishInfo(MessageValues read)
    {
        (isOpen, wishLastNum, wishTotalScore) = (true, read.Int(), read.Int());
        getWishInfoCallback.Raise(this);
    }

    private void OnGetWishAwardItemPool(MessageValues read)
    {
        wishPrize = read.Int();
        wishAwardItemPool = [.. read.List(() => ReadPrize(read)).OrderBy(static prize => prize.index)];
        getWishAwardItemCallback.Raise(this);
    }

    private void OnWish(MessageValues read)
    {
        wishLastNum = read.Int();
        wishCallback.Raise((read.Text(), read.Int()));
    }

    private void OnWishStateChange(MessageValues read)
    {
        isOpen = read.Int() == 1;
        if (!isOpen)
            (wishAwardItemPool, wishPrize, wishLastNum) = (null, 0, 0);
        wishStateChangeCallback.Raise(this);
    }
}
