using System.Linq;

namespace Orrin.Data.Tables;

public enum PartnerType
{
    Attack = 1,
    Defense = 2,
    Assist = 3,
}

/// <summary>A partner, who fights beside a role or helps it.</summary>
public class PartnerMainTpl : ITemplate<string>
{
    [Derived] public string[] skillArray { get; set; } = [];

    /// <summary>Null if the partner has no bonds.</summary>
    [Derived] public string[]? bondArray { get; set; }

    /// <summary>The cooldown after the partner has fought, in seconds.</summary>
    [Derived] public int DeadCD { get; set; }

    /// <summary>The items that awaken the partner, and their counts; null if it can't be awakened.</summary>
    [Derived] public string[]? awakeItemIDs { get; set; }
    [Derived] public int[]? awakeItemCounts { get; set; }
    public string partnerID { get; set; } = "";
    [KeyOf(typeof(NameStringData))] public string partnerName { get; set; } = "";
    public PartnerType partnerType { get; set; }
    public int uiMusic { get; set; }

    /// <summary>The partner's token. A normal visit to the partner costs one.</summary>
    [ItemKey] public string activeItemID { get; set; } = "";
    public int activeVipLevel { get; set; }
    public int maxLevel { get; set; }
    public int maxStarLevel { get; set; }
    public int maxStepLevel { get; set; }

    /// <summary>A partner who joins a player knows the first of them.</summary>
    [Source] public string Skills { get; set; } = "";

    /// <summary>The cooldown after the partner has fought, in milliseconds. <see cref="DeadCD"/> has it in seconds.</summary>
    [Source] public int deadCD { get; set; }

    /// <summary>The maximum price in gold for ending the cooldown, see <see cref="CooldownPrice"/>.</summary>
    public int clearDCD { get; set; }
    public string npcID { get; set; } = "";
    [KeyOf(typeof(PartnerBondData))][Source] public string Bonds { get; set; } = "";

    /// <summary>The role level that recruiting the partner takes.</summary>
    public int ActLevel { get; set; }
    [ItemKey] public string AwakenItems { get; set; } = "";
    public int ActFriendShip { get; set; }
    public string AwakenSkill { get; set; } = "";

    /// <summary>The passive skill of the weapon that the partner gets by awakening.</summary>
    public string AwakenWeapon { get; set; } = "";
    public int PartnerScore { get; set; }

    /// <summary>The price for recruiting the partner, in copper.</summary>
    public int ActCopper { get; set; }

    public string GetKey() => partnerID;

    /// <summary>The price in gold for ending a cooldown. Only the seconds that exceed a multiple of five minutes count.</summary>
    public int CooldownPrice(long seconds)
    {
        const int PricePeriodSeconds = 300, SecondsPerGold = 5;
        return (int)Math.Max(1, Math.Min((seconds % PricePeriodSeconds / SecondsPerGold) + 1, clearDCD));
    }

    public void Init()
    {
        DeadCD = deadCD / 1000;
        skillArray = Skills.Split(',');
        if (Bonds != "")
            bondArray = Bonds.Split(',');
        if (AwakenItems == "")
            return;

        var items = AwakenItems.Split(',').Select(item => TemplateUtilTools.ParseKeyNumber(item)).ToArray();
        awakeItemIDs = [.. items.Select(item => item.Key)];
        awakeItemCounts = [.. items.Select(item => item.Number)];
    }
}

[Asset("PartnerMain")]
public class PartnerMainData : TemplateDict<string, PartnerMainTpl>
{
    public PartnerMainTpl[] GetPartnerMainTpls() => data;

    public PartnerMainTpl? GetTpl(string partnerId) => Find(partnerId);

    public PartnerMainTpl? GetPartnerDataByID(string partnerId) => Find(partnerId);

    /// <summary>The partner's index in the table, or -1.</summary>
    public int GetPartnerIndexInLocal(string partnerId) => Array.FindIndex(data, partner => partner.partnerID == partnerId);

    /// <summary>The partner whose token the item is, or an empty text.</summary>
    public string GetPartnerIDByItemID(string itemId) => GetItemBelongPartner(itemId)?.partnerID ?? "";

    /// <summary>The partner whose token the item is, or null.</summary>
    public PartnerMainTpl? GetItemBelongPartner(string itemId) => data.FirstOrDefault(partner => partner.activeItemID == itemId);

    /// <summary>
    /// The first partner for which an item can be used, or an empty text. The kind is 0 for the partner's token, 1 or 2 if the item awakens
    /// the partner.
    /// </summary>
    public string FilterData(string itemId, ref int kind)
    {
        foreach (var partner in data)
        {
            string[] items = [partner.activeItemID, .. partner.awakeItemIDs?.Take(2) ?? []];
            int index = Array.IndexOf(items, itemId);
            if (index < 0)
                continue;

            kind = index;
            return partner.partnerID;
        }

        return "";
    }
}
