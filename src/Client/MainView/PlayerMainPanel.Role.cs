using Orrin.Client.Features.Partners;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Objects;
using Orrin.Engine;

namespace Orrin.Client.MainView;

// What the role tells the main window of itself.
public partial class PlayerMainPanel
{
    public enum QinggongBtnState
    {
        CanUse = 0,
        NoCanUse = 1,
        Lock = 2,
        Unlock = 3,
    }

    /// <summary>The buttons that come and go, such as those of NPCs, by their keys.</summary>
    public Dictionary<string, Node> npcBtns { get; } = [];

    /// <summary>Says that the bag is nearly full.</summary>
    public Node? bagTip { get; private set; }

    /// <summary>Gets on the escorted van.</summary>
    public Node? climbEscortBtn { get; private set; }

    public void InitFollowRole(PartnerDataViewObjectItem? partner) => Unbuilt.Here();

    public void RegistBorderTaskInfo() => Unbuilt.Here();

    public void RegistDailyTaskInfo() => Unbuilt.Here();

    public void RefreshAllChatItems() => Unbuilt.Here();

    public void OpenPowerTip() => Unbuilt.Here();

    public void ShowMainTaskTip() => Unbuilt.Here();

    /// <summary>Shows the buttons of an escort cart in place of the skills.</summary>
    public void SetBtnStateForEscort(bool real) => Unbuilt.Here();

    /// <summary>Offers those whom the player may have clicked; places may be empty.</summary>
    public void ShowSelectUI(CGameObject?[] objs) => Unbuilt.Here();

    public void HideSelectUI() => Unbuilt.Here();

    public void SetQinggongBtnState(QinggongBtnState state) => Unbuilt.Here();

    /// <summary>Guides the player through a stage of a leap.</summary>
    public void ShowQGGuide(QinggongStage stage) => Unbuilt.Here();

    /// <summary>Ends the progress of gathering.</summary>
    public void BreakCaiTime(int value) => Unbuilt.Here();

    public void CancleTransferSlider(bool tip) => Unbuilt.Here();

    /// <summary>The screen reddens while the role has little health left.</summary>
    public void ShowHpWarningEffect() => Unbuilt.Here();

    public void ShowWorldLevelBuff() => Unbuilt.Here();

    public void SetFirstPayBtn(bool show) => Unbuilt.Here();

    /// <summary>Shows for how many seconds the gift after a defeat is on sale; hides it at 0.</summary>
    public void SetDeathGiftBtnState(int time) => Unbuilt.Here();

    public void SetRedPacketTip(bool show) => Unbuilt.Here();

    public void ShowAuctionTip(bool show) => Unbuilt.Here();

    public void ShowGuildWarTip(bool show) => Unbuilt.Here();
}
