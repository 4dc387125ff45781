namespace Orrin.Client.Features.Partners;

/// <summary>A partner as the server describes it, the player's own or another's.</summary>
public class PartnerDataViewObjectServerItem
{
    public string partnerID = "";
    public int level;
    public int starLevel;
    public int stepLevel;
    public int fightState;

    /// <summary>Its fighting power.</summary>
    public int score;
}

/// <summary>How a partner's awakening counts among its attributes.</summary>
public enum PartnerAwakePropAdd
{
    Add = 0,
    DecLevel = 1,
    NoAdd = 2,
}
