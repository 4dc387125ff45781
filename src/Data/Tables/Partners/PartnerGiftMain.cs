using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The talents of a partner and what changing them takes.</summary>
public class PartnerGiftMainTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string partnerID { get; set; } = "";

    /// <summary>Not used.</summary>
    [Derived] public string[]? giftArray { get; set; }

    /// <summary>The prices by how many talents are to stay.</summary>
    [Derived] public string[]? lockCapitalsArr { get; set; }

    /// <summary>The talents that a search can find. Windows show them, too.</summary>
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
