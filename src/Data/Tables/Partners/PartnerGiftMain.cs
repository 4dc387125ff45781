using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The talents of a partner and what changing them takes.</summary>
public class PartnerGiftMainTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string partnerID { get; set; } = "";

    /// <summary>The talents that the partner has from the start.</summary>
    [Derived] public string[]? giftArray { get; set; }

    /// <summary>The prices in gold for locking a first talent, a second one and so on.</summary>
    [Derived] public string[]? lockCapitalsArr { get; set; }

    /// <summary>The talents that can be drawn for the partner.</summary>
    [Derived] public string[]? preGiftArray { get; set; }
    [KeyOf(typeof(PartnerGiftData))][Source] public string Gifts { get; set; } = "";
    public short RandomNum { get; set; }
    [ItemKey] public string CostItem { get; set; } = "";
    [Source] public string LockCapitals { get; set; } = "";
    [KeyOf(typeof(PartnerGiftData))][Source] public string PreTalentList { get; set; } = "";
    public short TalentLimit { get; set; }

    public string GetKey() => partnerID;

    public void Init()
    {
        giftArray = Split(Gifts)?.Select(gift => gift.Split(':')[0]).ToArray();
        lockCapitalsArr = Split(LockCapitals);
        preGiftArray = Split(PreTalentList);
    }

    private static string[]? Split(string text) => text == "" ? null : text.Split(',');
}

[Asset("PartnerGiftMain")]
public class PartnerGiftMainData : TemplateDict<string, PartnerGiftMainTpl>
{
    public PartnerGiftMainTpl? GetTpl(string partnerId) => Find(partnerId);

    public string[]? GetPartnerGifts(string partnerId) => Find(partnerId)?.giftArray;
}
