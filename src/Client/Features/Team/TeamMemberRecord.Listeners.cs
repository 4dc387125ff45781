namespace Orrin.Client.Features.Team;

// Who wants to hear of the team.
public sealed partial class TeamMemberRecord
{
    /// <summary>Tells the new member.</summary>
    public Listeners<TeamMemeberRecordItem> MemberAddCallBack { get; } = new();

    /// <summary>Tells the member who leaves, and who can still be looked up.</summary>
    public Listeners<TeamMemeberRecordItem> MemberRemoveCallBack { get; } = new();

    /// <summary>Tells of members came or went.</summary>
    public Listeners<TeamMemberRecord> MemberAdd_RemoveCallBack { get; } = new();

    /// <summary>Tells the member after any change.</summary>
    public Listeners<TeamMemeberRecordItem> MemberHpChangeCallBack { get; } = new();

    /// <summary>Tells the member after any change.</summary>
    public Listeners<TeamMemeberRecordItem> MemberChangeDelegate { get; } = new();

    /// <summary>Tells the leader, who has moved.</summary>
    public Listeners<TeamMemeberRecordItem> MemberPosChanged { get; } = new();

    /// <summary>Tells the name of who came, or is about to go.</summary>
    public Listeners<string> MemberHeadNameChange { get; } = new();

    /// <summary>Tells of every change.</summary>
    public Listeners<TeamMemberRecord> GroupEscortMemberChangeCallBack { get; } = new();

    /// <summary>Tells the leader, whose fight began or ended.</summary>
    public Listeners<TeamMemeberRecordItem> teamLeaderFightState { get; } = new();

    /// <summary>Tells when the team is over.</summary>
    public Listeners<TeamMemberRecord> teamRecordClear { get; } = new();
}
