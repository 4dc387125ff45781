using Orrin.Client.Messages;

namespace Orrin.Client.Features.Activities;

/// <summary>A server event with awards or goods.</summary>
public sealed class WelfareInfo
{
    /// <summary>Its kind, a <see cref="Data.Protocol.MessageDefine.DynamicActType"/>.</summary>
    public int ID;

    /// <summary>A text or its key. The part after a comma isn't shown in the tab.</summary>
    public string name = "";
    public int baseType;

    /// <summary>Where it is shown, a <see cref="BelongType"/>.</summary>
    public int type;

    /// <summary>If not 0, the rows of the awards show neither a state nor a button.</summary>
    public int awardGrant;
    public int isOpen;
    public string activityDesc = "";
    public int openYear, openMonth, openDay, openHour, openMinute;
    public int closeYear, closeMonth, closeDay, closeHour, closeMinute;

    /// <summary>The player's progress: a text or its key, and after a comma its argument.</summary>
    public string progress = "";
    public int important;
    public List<WelfareAward> awardList = [];

    public string Title => TextManager.GetUIString(name.Split(',')[0]) ?? "";

    public string Progress => progress.Split(',') is [var key, var done, ..]
        ? UtilTools.FormatWith(TextManager.GetUIString(key), done)
        : TextManager.GetUIString(progress) ?? "";

    /// <summary>Seconds until it ends; below 0 after that.</summary>
    public int surplusTime => UtilTools.GetTotalSecond(closeYear, closeMonth, closeDay, closeHour, closeMinute);

    internal static WelfareInfo ReadShort(MessageValues message) =>
        new() { ID = message.Int(), name = message.WideText(), baseType = message.Int(), important = message.Int(), type = message.Int() };

    /// <summary>Reads the details that follow the id.</summary>
    internal void Read(MessageValues message)
    {
        (baseType, type, awardGrant, isOpen) = (message.Int(), message.Int(), message.Int(), message.Int());
        (name, activityDesc) = (message.WideText(), message.WideText());
        (openYear, openMonth, openDay, openHour, openMinute) = (message.Int(), message.Int(), message.Int(), message.Int(), message.Int());
        (closeYear, closeMonth, closeDay, closeHour, closeMinute) = (message.Int(), message.Int(), message.Int(), message.Int(),
            message.Int());
        progress = message.WideText();
    }
}

/// <summary>An award of an event, or something that it sells.</summary>
public sealed class WelfareAward
{
    public int ID;
    public string name = "";

    /// <summary>The progress that earns the award. In an event with a ranking, the last rank that gets it.</summary>
    public int unLockNum;
    public string awardItems = "";

    /// <summary>The number for all players; 0 is unlimited.</summary>
    public int totalNum;

    /// <summary>The remaining number. For goods, the number that the player has bought.</summary>
    public int surplusNum;

    // Goods only.
    public int price;
    public int coinType;
    public int limitNum;

    /// <summary>A factor for the price: 0.8 is 20% off.</summary>
    public float discount;

    public int Cost => (int)(price * discount);

    internal static WelfareAward Read(MessageValues message, bool isShop) => isShop
        ? new()
        {
            ID = message.Int(), awardItems = message.Text(), price = message.Int(), coinType = message.Int(), limitNum = message.Int(),
            discount = message.Float(),
            name = message.WideText(), surplusNum = message.Int(),
        }
        : new()
        {
            ID = message.Int(), name = message.WideText(), unLockNum = message.Int(), awardItems = message.Skip().Text(),
            totalNum = message.Int(),
            surplusNum = message.Int(),
        };
}
