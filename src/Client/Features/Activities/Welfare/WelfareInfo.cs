using Orrin.Client.Messages;

namespace Orrin.Client.Features.Activities;

/// <summary>An event with awards that the server runs for a while.</summary>
public sealed class WelfareInfo
{
    /// <summary>Its kind, a <see cref="Data.Protocol.MessageDefine.DynamicActType"/>.</summary>
    public int ID;

    /// <summary>A text or the key of one; what follows a comma isn't for its tab.</summary>
    public string name = "";
    public int baseType;

    /// <summary>The window that shows it, a <see cref="BelongType"/>.</summary>
    public int type;

    /// <summary>Not 0: the server gives the awards by itself.</summary>
    public int awardGrant;
    public int isOpen;
    public string activityDesc = "";
    public int openYear, openMonth, openDay, openHour, openMinute;
    public int closeYear, closeMonth, closeDay, closeHour, closeMinute;

    /// <summary>How far the player is: a text or key, and behind a comma what fills it.</summary>
    public string progress = "";
    public int important;
    public List<WelfareAward> awardList = [];

    public string Title => TextManager.GetUIString(name.Split(',')[0]) ?? "";

    public string Progress => progress.Split(',') is [var key, var done, ..]
        ? UtilTools.FormatWith(TextManager.GetUIString(key), done)
        : TextManager.GetUIString(progress) ?? "";

    /// <summary>Seconds until it ends; below 0 after that.</summary>
    public int surplusTime => UtilTools.GetTotalSecond(closeYear, closeMonth, closeDay, closeHour, closeMinute);

    internal static WelfareInfo ReadShort(MessageValues read) =>
        new() { ID = read.Int(), name = read.WideText(), baseType = read.Int(), important = read.Int(), type = read.Int() };

    /// <summary>The rest, behind the id.</summary>
    internal void Read(MessageValues read)
    {
        (baseType, type, awardGrant, isOpen) = (read.Int(), read.Int(), read.Int(), read.Int());
        (name, activityDesc) = (read.WideText(), read.WideText());
        (openYear, openMonth, openDay, openHour, openMinute) = (read.Int(), read.Int(), read.Int(), read.Int(), read.Int());
        (closeYear, closeMonth, closeDay, closeHour, closeMinute) = (read.Int(), read.Int(), read.Int(), read.Int(), read.Int());
        progress = read.WideText();
    }
}

/// <summary>An award of an event, or something that it sells.</summary>
public sealed class WelfareAward
{
    public int ID;
    public string name = "";

    /// <summary>How much of what the event counts earns it.</summary>
    public int unLockNum;
    public string awardItems = "";

    /// <summary>How many there are for all players; 0 for any number.</summary>
    public int totalNum;

    /// <summary>How many are left; of goods, how many the player has bought.</summary>
    public int surplusNum;

    // Goods only.
    public int price;
    public int coinType;
    public int limitNum;

    /// <summary>0.8 takes a fifth off the price.</summary>
    public float discount;

    public int Cost => (int)(price * discount);

    internal static WelfareAward Read(MessageValues read, bool isShop) => isShop
        ? new()
        {
            ID = read.Int(), awardItems = read.Text(), price = read.Int(), coinType = read.Int(), limitNum = read.Int(),
            discount = read.Float(),
            name = read.WideText(), surplusNum = read.Int(),
        }
        : new()
        {
            ID = read.Int(), name = read.WideText(), unLockNum = read.Int(), awardItems = read.Skip().Text(), totalNum = read.Int(),
            surplusNum = read.Int(),
        };
}
