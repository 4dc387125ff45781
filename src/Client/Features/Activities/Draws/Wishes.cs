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

    /// <summary>Raised when the server has sent whether the wheel is open.</summary>
    public Listeners<Wishes> wishStateChangeCallback { get; } = new();

    public bool isOpen { get; private set; } = true;

    public int wishLastNum { get; private set; }

    public int wishTotalScore { get; private set; }

    /// <summary>The price of one wish in gold.</summary>
    public int wishPrize { get; private set; }

    /// <summary>The prizes; null while they are unknown, and while the wheel is closed.</summary>
    public List<WishAwardItemInfo>? wishAwardItemPool { get; private set; }

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH;
        Handle(Message, WishS2CMsg.WP_S2C_WISH_INFO, OnGetWishInfo);
        Handle(Message, WishS2CMsg.WP_S2C_REWARD_ITEM_LIST, OnGetWishAwardItemPool);
        Handle(Message, WishS2CMsg.WP_S2C_WISH_RESULT, OnWish);
        Handle(Message, WishS2CMsg.WP_S2C_WISH_STATE, OnWishStateChange);
        Role.Get<Welfare>().GetActivityListCallBack.Add(this, _ => GetWishInfo());
    }

    public static void GetWishInfo() => Send(WishC2SMsg.WP_C2S_QUERY_INFO);

    public static void GetWishAwardItemPool() => Send(WishC2SMsg.WP_C2S_QUERY_REWARD_ITEM_LIST);

    /// <param name="type">0 for one wish, 1 for ten.</param>
    public static void Wish(int type) => Send(WishC2SMsg.WP_C2S_BUY_WISH, type);

    private static void Send(WishC2SMsg subMessage, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, [subMessage, .. values]);

    private static WishAwardItemInfo ReadPrize(MessageValues message)
    {
        string[] prize = message.Text().Split(':');
        bool isWhole = prize.Length == 2;
        return new(isWhole ? prize[0] : "", isWhole ? UtilTools.IntParse(prize[1]) : 0, (WishAwardLv)message.Int(), message.Int());
    }

    private void OnGetWishInfo(MessageValues message)
    {
        (isOpen, wishLastNum, wishTotalScore) = (true, message.Int(), message.Int());
        getWishInfoCallback.Raise(this);
    }

    private void OnGetWishAwardItemPool(MessageValues message)
    {
        wishPrize = message.Int();
        wishAwardItemPool = [.. message.List(() => ReadPrize(message)).OrderBy(static prize => prize.index)];
        getWishAwardItemCallback.Raise(this);
    }

    private void OnWish(MessageValues message)
    {
        wishLastNum = message.Int();
        wishCallback.Raise((message.Text(), message.Int()));
    }

    private void OnWishStateChange(MessageValues message)
    {
        isOpen = message.Int() == 1;
        if (!isOpen)
            (wishAwardItemPool, wishPrize, wishLastNum) = (null, 0, 0);
        wishStateChangeCallback.Raise(this);
    }
}
