using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Records;

namespace Orrin.Client.MainView;

// Calls for help, and the wanted ones that the player hunts.
public partial class PlayerMainPanel
{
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
