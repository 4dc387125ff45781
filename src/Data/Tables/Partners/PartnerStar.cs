using System.Linq;

namespace Orrin.Data.Tables;

public class PartnerStarTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string partnerID { get; set; } = "";
    public int starLevel { get; set; }
    public int Format { get; set; }
    [ItemKey] public string consumeItem { get; set; } = "";
    public int consumeItemN { get; set; }
    public int consumeItemN2 { get; set; }
    public string Model { get; set; } = "";
    public string picModel { get; set; } = "";

    /// <summary>
    /// The factors for what the partner's level adds: to the partner's own attack and critical hits, and to the role while the partner
    /// fights.
    /// </summary>
    public float ThisAPRadio { get; set; }
    public float FightAPRadio { get; set; }

    /// <summary>What the role gains while the partner helps.</summary>
    [KeyOf(typeof(PartnerAddPackageData))] public int HelpAP { get; set; }

    /// <summary>The friendship that the next star takes.</summary>
    public int UpgFriendShip { get; set; }

    public string GetKey() => $"{partnerID}_{starLevel}";
}

[Asset("PartnerStar")]
public class PartnerStarData : TemplateDict<string, PartnerStarTpl>
{
    public PartnerStarTpl? GetStarInfoByIDAndStarLevel(string partnerId, int star) => Find($"{partnerId}_{star}");

    /// <summary>The friendship that a partner has spent on reaching a star.</summary>
    public int GetCurFriendShipByStar(string partnerId, int star)
    {
        int spent = 0;
        foreach (var row in data.Where(row => row.partnerID == partnerId && row.starLevel < star))
        {
            spent += row.UpgFriendShip;
            if (row.starLevel == star - 1)
                break;
        }

        return spent;
    }
}
