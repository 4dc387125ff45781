using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;

namespace Orrin.Client.Messages;

// Data of goods and gems.
public abstract partial class MessageDefine
{
    /// <summary>A gift that is offered to a player whose role has died.</summary>
    public class DeathGift
    {
        public string giftId = "";
        public List<PackDataViewBaseItem> itemsList = [];
        public int curPrice;
        public int prevPrice;
        public long endTime;
        public int lastTime;
    }

    /// <summary>An item of a shop where players pay with currencies that they earn in the game.</summary>
    public class GoodInfo
    {
        public string strID = "";
        public int index;
        public int count;
        public int costNomal;
        public int costDiamond;
        public int buyFlag;
        public int showState;
        public float discount;
        public ItemInfo? ItemInfo;
    }

    /// <summary>An item of the shop where players pay with gold.</summary>
    public class PayGoodInfo
    {
        public string strId = "";
        public string name = "";
        public string introduce = "";
        public string goods = "";
        public int color;
        public int price;
        public int count;
        public int sold;
        public int dailyBuy;
        public int level;
        public int vip;
        public int discount;
        public int type;
        public long onTime;
        public long offTime;
        public int newGoods;
        public int myNum;
    }

    /// <summary>A product that costs real money.</summary>
    public class PayShopItem
    {
        public string productId = "";
        public float itemPrice;
        public int curBuyNum;
        public int totalBuyNum;
        public int allNum;
        public List<PackDataViewBaseItem> subItems = [];
        public List<PackDataViewBaseItem> giveItems = [];
        public List<PackDataViewBaseItem> firstItems = [];
    }

    public class ShopInfo
    {
        public ShopType shopType;
        public ShopTab shopTab;
        public MoneyRecordData.CapitalType capitalType;
    }

    public class JewelComposeInfo
    {
        public int jewelIndex;
        public int jewelNum;
    }
}
