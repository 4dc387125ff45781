namespace Orrin.Client.Features.Partners;

/// <summary>A partner as the server describes it: the player's own, or another player's.</summary>
public class PartnerDataViewObjectServerItem
{
    /// <summary>The id in the table of partners.</summary>
    public string partnerID = "";

    /// <summary>The index in the container.</summary>
    public int objIndex;
    public string uniqueID = "";
    public int level;
    public int starLevel;
    public int stepLevel;
    public PartnerWorkState fightState;

    /// <summary>The server time, in seconds, from which the partner's rest is counted.</summary>
    public long lastRestTime;

    /// <summary>The power now, and before its last change.</summary>
    public int score;
    public int lastScore;

    /// <summary>The talent slots by their rows.</summary>
    public readonly OrderedDictionary<int, PartnerGiftRecordItem> dicGiftRecord = [];

    public PartnerGrowth Growth => new(partnerID, level, stepLevel, starLevel);

    public PartnerMainTpl? GetPetMainTpl() => TemplateManager.GetTemplateData<PartnerMainData>()?.Find(partnerID);
}

/// <summary>A partner of the player.</summary>
public sealed class PartnerDataViewObjectItem : PartnerDataViewObjectServerItem
{
    /// <summary>The remaining seconds of the partner's rest; 0 while fighting or rested.</summary>
    public long cdRemainSeconds
    {
        get
        {
            long pause = GetPetMainTpl()?.DeadCD ?? 0;
            return fightState == PartnerWorkState.InFight ? 0 : Math.Clamp(lastRestTime + pause - UtilTools.GetTotleSeconds(), 0, pause);
        }
    }

    /// <summary>The level allows the next step.</summary>
    public bool CanStepLevelUp => Companions.CheckLevelStepCondition(this);

    public PartnerRecordItem? GetRecordItem() =>
        ObjectManager.mRole?.Get<Companions>().partnerRecordDate.GetPartnerDataRecordItem(partnerID);
}
