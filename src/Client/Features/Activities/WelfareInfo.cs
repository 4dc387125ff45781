namespace Orrin.Client.Features.Activities;

/// <summary>An activity with awards that the server runs for a while.</summary>
public sealed partial class WelfareInfo
{
    public int ID;
    public List<WelfareAward> awardList = [];
}

public sealed partial class WelfareAward
{
    public int ID;

    /// <summary>How many there are for all players; 0 for any number.</summary>
    public int totalNum;

    /// <summary>How many are left.</summary>
    public int surplusNum;
}
