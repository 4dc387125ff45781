using Orrin.Framework.Objects;

namespace Orrin.Client.MainView;

// Head, health and buffs of the role.
public partial class PlayerMainPanel
{
    public void CloseBuffList() => Unbuilt.Here();

    private void InitCharacter() => Unbuilt.Here();

    private void CloseCharacterPanel() => Unbuilt.Here();

    private void InitRoleInfo() => Unbuilt.Here();

    private void UnInitRoleInfo() => Unbuilt.Here();

    private void InitRoleRedPoint() => Unbuilt.Here();

    private void RefreshRoleRedPoint() => Unbuilt.Here();

    private void ForgetRoleRedPoint() => Unbuilt.Here();

    private void ShowVipLevel(IGameSceneObject? obj) => Unbuilt.Here();

    private void OnGuildPositionChange(IGameSceneObject? obj) => Unbuilt.Here();

    private void SetFriendRequestBtnState(params object?[] args) => Unbuilt.Here();
}
