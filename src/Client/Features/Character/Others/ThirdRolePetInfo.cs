/*
 * Searches the joined pages for one partner by id and keeps it in PetVo, with its skills and
 * talents parsed from text.
 */
namespace Orrin.Client.Features.Character;

/// <summary>Finds a partner of another player.</summary>
/// <param name="curLookPartnerID">The id of the partner.</param>
public sealed class ThirdRolePetInfo(string curLookPartnerID) : ThirdRoleData
{
    private const int Columns = 8;

    /// <summary>Null until it is found.</summary>
    public ThirdPartnerInfo? PetVo { get; private set; }

    /// <summary>Reads skill levels from "id:level,id:level".</summary>
    public static void ParsePetSkill(ThirdPartnerInfo partner, string skills)
    {
        // A part that isn't exactly one id and one level is dropped: "a:3,b" stores only a with 3.
        // An id given twice keeps the later level.
        foreach (string part in skills.Split(','))
        {
            if (part.Split(':') is [var id, var level])
                partner.skilllDic[id] = TemplateUtilTools.IntParse(level);
        }
    }

    public static void ParsePetGift(ThirdPartnerInfo partner, string gifts)
    {
        // Empty text keeps the eight empty entries. Otherwise the array is as long as the list, so
        // readers must not count on eight.
        if (gifts.Length > 0)
            partner.gifts = gifts.Split(',');
    }

    protected override void ToView()
    {
        // Only complete rows are read: with 24 values, those at 8 and 16. The counts in the header
        // aren't used.
        for (int at = Counts + 2; at + Columns <= fullData.GetCount(); at += Columns)
        {
            if (fullData.GetString(at) != curLookPartnerID)
                continue;
            // The search goes on after a match, so a later row with the same id overwrites the
            // same object.
            PetVo ??= new ThirdPartnerInfo { partnerID = curLookPartnerID };
            (PetVo.level, PetVo.starLevel, PetVo.stepLevel) =
                (fullData.GetInt32(at + 1), fullData.GetInt32(at + 2), fullData.GetInt32(at + 3));
            (PetVo.fightState, PetVo.score) = ((PartnerWorkState)fullData.GetInt32(at + 4), fullData.GetInt32(at + 5));
            ParsePetSkill(PetVo, fullData.GetString(at + 6));
            ParsePetGift(PetVo, fullData.GetString(at + 7));
        }
    }
}
