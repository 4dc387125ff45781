namespace Orrin.Client.Features.Team;

public sealed partial class TeamMemberRecord
{
    /// <summary>Raised with each member who is added to the table.</summary>
    public Listeners<TeamMemeberRecordItem> MemberAddCallBack { get; } = new();

    /// <summary>Raised with a member who leaves while the player stays. The member can still be looked up.</summary>
    public Listeners<TeamMemeberRecordItem> MemberRemoveCallBack { get; } = new();

    /// <summary>Raised after members have joined or left.</summary>
    public Listeners<TeamMemberRecord> MemberAdd_RemoveCallBack { get; } = new();

    /// <summary>Raised with a member after any of the member's values has changed.</summary>
    public Listeners<TeamMemeberRecordItem> MemberHpChangeCallBack { get; } = new();

    /// <inheritdoc cref="MemberHpChangeCallBack"/>
    public Listeners<TeamMemeberRecordItem> MemberChangeDelegate { get; } = new();

    /// <summary>Raised with the leader after a movement.</summary>
    public Listeners<TeamMemeberRecordItem> MemberPosChanged { get; } = new();

    /// <summary>Raised with the name of a member who has joined, or who leaves while the player stays.</summary>
    public Listeners<string> MemberHeadNameChange { get; } = new();

    /// <summary>Raised after every change of the table.</summary>
    public Listeners<TeamMemberRecord> GroupEscortMemberChangeCallBack { get; } = new();

    /// <summary>Raised with the leader when the leader's fight begins or ends.</summary>
    public Listeners<TeamMemeberRecordItem> teamLeaderFightState { get; } = new();

    /// <summary>Raised when the player has no team any more.</summary>
    public Listeners<TeamMemberRecord> teamRecordClear { get; } = new();
}
