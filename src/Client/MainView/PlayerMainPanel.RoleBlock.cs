using Orrin.Client.Features.Activities;

namespace Orrin.Client.MainView;

// Head, health and buffs of the role.
public partial class PlayerMainPanel
{
    /// <summary>The screen reddens while the role has little health left.</summary>
    public void ShowHpWarningEffect() => Unbuilt.Here();

    public void ShowWorldLevelBuff() => Unbuilt.Here();

    /// <summary>Shows the bonus of an event that has begun among the buffs.</summary>
    public void EventBuffAddCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffChangedCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void EventBuffRemoveCallBack(EventBuffRecordItem buff) => Unbuilt.Here();

    public void CloseBuffList() => Unbuilt.Here();

    private void InitCharacter()
    {
        InitDevice();
        Unbuilt.Here(hiding: [Need("Imagebg"), Need("HideLeftTop/Level"), Need("ExpSlider")]);
    }

    private void CloseCharacterPanel() => Unbuilt.Here();

    private void InitRoleInfo() => Unbuilt.Here();

    private void UnInitRoleInfo() => Unbuilt.Here();

    private void ShowVipLevel() => Unbuilt.Here();

    private void OnGuildPositionChange() => Unbuilt.Here();

    private void SetFriendRequestBtnState() => Unbuilt.Here();
}
