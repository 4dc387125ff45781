namespace Orrin.Client.Features.Partners;

/// <summary>A partner as the server describes him: the player's own, or somebody else's.</summary>
public class PartnerDataViewObjectServerItem
{
    /// <summary>His row in the table of partners.</summary>
    public string partnerID = "";

    /// <summary>The index in the container.</summary>
    public int objIndex;
    public string uniqueID = "";
    public int level;
    public int starLevel;
    public int stepLevel;
    public PartnerWorkState fightState;

    /// <summary>When he last went to rest, in seconds of the server's clock.</summary>
    public long lastRestTime;

    /// <summary>His power, and what it was before its last change.</summary>
    public int score;
    public int lastScore;

    /// <summary>His talents by their rows, in the order in which they came.</summary>
    public readonly OrderedDictionary<int, PartnerGiftRecordItem> dicGiftRecord = [];

    public PartnerGrowth Growth => new(partnerID, level, stepLevel, starLevel);

    public PartnerMainTpl? GetPetMainTpl() => TemplateManager.GetTemplateData<PartnerMainData>()?.Find(partnerID);
}

/// <summary>A partner of the player.</summary>
public sealed class PartnerDataViewObjectItem : PartnerDataViewObjectServerItem
{
    /// <summary>Seconds until he can fight again; 0 for one who fights, helps or is rested.</summary>
    public long cdRemainSeconds
    {
        get
        {
            long pause = GetPetMainTpl()?.DeadCD ?? 0;
            return fightState == PartnerWorkState.InFight ? 0 : Math.Clamp(lastRestTime + pause - UtilTools.GetTotleSeconds(), 0, pause);
        }
    }

    /// <summary>His level allows the next step.</summary>
    public bool CanStepLevelUp => Companions.CheckLevelStepCondition(this);

    public PartnerRecordItem? GetRecordItem() =>
        ObjectManager.mRole?.Get<Companions>().partnerRecordDate.GetPartnerDataRecordItem(partnerID);
}
