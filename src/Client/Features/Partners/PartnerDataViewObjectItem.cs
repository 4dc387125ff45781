namespace Orrin.Client.Features.Partners;

/// <summary>A partner of the player.</summary>
public sealed partial class PartnerDataViewObjectItem
{
    public string partnerID = "";

    /// <summary>Its place in the container.</summary>
    public int objIndex;

    public PartnerWorkState fightState;
}

public enum PartnerWorkState
{
    NotInFight = 0,
    InFight = 1,
    Helping = 2,
}
