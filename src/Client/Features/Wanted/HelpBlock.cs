using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Wanted;

/// <summary>Calls for help, and the wanted ones that the player hunts.</summary>
public sealed class HelpBlock : MainBlock
{
    protected internal override void OnInit()
    {
        InitCallHelp();
        InitWantedUI();
    }

    protected internal override void OnReady(CRoleObject role)
    {
        InitWantedRecord();
        InitCallHelpPart();
        Follow(role, ObjPropDefine.PropNationPost, CheckCallHelpState);
        role.Get<Friendships>().friendRecord.Changed.Add(this, UpdateFriendCount);
        role.Get<Skills>().skillCDData.Changed.Add(this, UpdateSkillCD);
    }

    /// <summary>Their kinds of cool-down. Servers use 210 or 220 for the call to the guild.</summary>
    private static readonly int[] s_callsForHelp = [210, 219, 220, 223];

    private void InitCallHelp() => Unbuilt.Here();

    private void InitCallHelpPart() => Unbuilt.Here();

    private void CheckCallHelpState() => Unbuilt.Here();

    private void UpdateFriendCount(RecordNews<string, FriendRecordItem> news) => Unbuilt.Here();

    private void UpdateSkillCD(RecordNews<int, SkillCDRecordItem> news)
    {
        if (Array.IndexOf(s_callsForHelp, news.Key) >= 0)
            RefreshCallHelpPart(news.Key);
    }

    private void RefreshCallHelpPart(int key) => Unbuilt.Here();

    private void InitWantedUI() => Unbuilt.Here();

    private void InitWantedRecord() => Unbuilt.Here();
}
