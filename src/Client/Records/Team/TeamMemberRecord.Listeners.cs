namespace Orrin.Client.Records;

// Who wants to hear of the team.
public sealed partial class TeamMemberRecord
{
    private readonly UserDelegate MemberAddCallBack = new();
    private readonly UserDelegate MemberRemoveCallBack = new();
    private readonly UserDelegate MemberAdd_RemoveCallBack = new();
    private readonly UserDelegate MemberHpChangeCallBack = new();
    private readonly UserDelegate MemberChangeDelegate = new();
    private readonly UserDelegate MemberPosChanged = new();
    private readonly UserDelegate MemberHeadNameChange = new();
    private readonly UserDelegate GroupEscortMemberChangeCallBack = new();
    private readonly UserDelegate teamLeaderFightState = new();
    private readonly UserDelegate teamRecordClear = new();

    /// <summary>Called with the new member.</summary>
    public void RegistAddMemberCallBack(UserDelegate.OnCallBack callBack) => MemberAddCallBack.AppendCalls(callBack);

    public void UnRegistAddMemberCallBack(UserDelegate.OnCallBack callBack) => MemberAddCallBack.RemoveCalls(callBack);

    /// <summary>Called with the member who leaves, and who can still be looked up.</summary>
    public void RegistRemoveMemberCallBack(UserDelegate.OnCallBack callBack) => MemberRemoveCallBack.AppendCalls(callBack);

    public void UnRegistRemoveMemberCallBack(UserDelegate.OnCallBack callBack) => MemberRemoveCallBack.RemoveCalls(callBack);

    /// <summary>Called after members came or went.</summary>
    public void RegistMemberAdd_RemoveCallBack(UserDelegate.OnCallBack callBack) => MemberAdd_RemoveCallBack.AppendCalls(callBack);

    public void UnMemberAdd_RemoveCallBack(UserDelegate.OnCallBack callBack) => MemberAdd_RemoveCallBack.RemoveCalls(callBack);

    /// <summary>Called with the member after any change.</summary>
    public void RegistMemberChangeDelegateCallBack(UserDelegate.OnCallBack callBack) => MemberChangeDelegate.AppendCalls(callBack);

    public void UnRegistMemberChangeDelegateCallBack(UserDelegate.OnCallBack callBack) => MemberChangeDelegate.RemoveCalls(callBack);

    /// <summary>Called with the member after any change.</summary>
    public void RegistMemberHPChangedCallBack(UserDelegate.OnCallBack callBack) => MemberHpChangeCallBack.AppendCalls(callBack);

    public void UnRegistMemberHPChangedCallBack(UserDelegate.OnCallBack callBack) => MemberHpChangeCallBack.RemoveCalls(callBack);

    /// <summary>Called with the leader, who has moved.</summary>
    public void RegistMemberPosChangedCallBack(UserDelegate.OnCallBack callBack) => MemberPosChanged.AppendCalls(callBack);

    public void UnRegistMemberPosChangedCallBack(UserDelegate.OnCallBack callBack) => MemberPosChanged.RemoveCalls(callBack);

    /// <summary>Called with the name of who came, or is about to go.</summary>
    public void RegistMemberHeadNameChangeCallBack(UserDelegate.OnCallBack callBack) => MemberHeadNameChange.AppendCalls(callBack);

    public void UnMemberHeadNameChangeCallBack(UserDelegate.OnCallBack callBack) => MemberHeadNameChange.RemoveCalls(callBack);

    /// <summary>Called after every change.</summary>
    public void RegistGroupEscortMemberChangeCallBack(UserDelegate.OnCallBack callBack) => GroupEscortMemberChangeCallBack.AppendCalls(callBack);

    public void UnRegistGroupEscortMemberChangeCallBack(UserDelegate.OnCallBack callBack) => GroupEscortMemberChangeCallBack.RemoveCalls(callBack);

    /// <summary>Called with the leader, whose fight began or ended.</summary>
    public void RegistTeamLeaderFightStateCallBack(UserDelegate.OnCallBack callBack) => teamLeaderFightState.AppendCalls(callBack);

    public void UnRegistTeamLeaderFightStateCallBack(UserDelegate.OnCallBack callBack) => teamLeaderFightState.RemoveCalls(callBack);

    /// <summary>Called when the team is over.</summary>
    public void RegistTeamRecordClearCallBack(UserDelegate.OnCallBack callBack) => teamRecordClear.AppendCalls(callBack);

    public void UnRegistTeamRecordClearCallBack(UserDelegate.OnCallBack callBack) => teamRecordClear.RemoveCalls(callBack);
}
