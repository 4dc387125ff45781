using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.MainView;

// Calls for help, and the wanted ones that the player hunts.
public partial class PlayerMainPanel
{
    private void InitCallHelp() => Unbuilt.Here();

    private void InitCallHelpPart() => Unbuilt.Here();

    private void CheckCallHelpState(IGameSceneObject? obj) => Unbuilt.Here();

    private void UpdateFriendCount(RecordMode mode, string key, FriendRecordItem item) => Unbuilt.Here();

    private void RefreshCallHelpPart(int key) => Unbuilt.Here();

    private void InitWantedUI() => Unbuilt.Here();

    private void InitWantedRecord() => Unbuilt.Here();
}
