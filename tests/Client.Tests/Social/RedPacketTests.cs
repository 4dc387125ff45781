/*
 * Sends a red packet with a phrase and takes it through the window that opens by itself. The
 * packet goes through the server and back, so the test waits for the window, then for the panel
 * with the share, and compares the dot before and after.
 */
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Social;

public sealed class RedPacketTests : RoleFixture
{
    /// <summary>
    /// Null until the window has opened, which is what the test waits for.
    /// </summary>
    private static RedPacketPanel? Window => UIManager.GetPanelScript<RedPacketPanel>();

    [Fact]
    public void TheWindowOpensWithAPacketThatCanBeTakenAndShowsTheShare()
    {
        ChangePlayer(static player => player.Set("Level", 20));
        MakeRoleReady();
        WaitForServer(); // the role has requested the list itself
        RedPackets.OnLogicSendRedPacket(SendRPType.NATION_RED_PACKET, 1_000, 3, "", "the river knows");
        Role.Get<RedPackets>().RequestRedPacket(true);
        WaitUntil(() =>
        {
            // Loading is finished in each round, since the window can only appear after its assets
            // are there.
            FinishLoading();
            return Window != null;
        });
        Assert.Equal(SendRPType.NATION_RED_PACKET, Window!.CurRpType);
        Assert.True(Window.Node.FindChild("CampRPBtn/RedPoint")!.Active);

        // The phrase opens the packet, and its dot disappears.
        Click(nameof(RedPacketPanel), "ViewDetails");
        Click(nameof(RedPacketPanel), "Root/PasswordPanel/BG/ConfirmBtn");
        WaitUntil(() => Window.Node.FindChild("Root/SuccessPanel")!.Active);
        Assert.False(Window.Node.FindChild("CampRPBtn/RedPoint")!.Active);
        Assert.Single(Role.Get<RedPackets>().takeRedPacketRecord.GetAllData());

        // An answer for a packet that isn't shown removes no other packet.
        Window.OnFailedTake("12", 0);
        // The empty picture would show if the unknown number had removed the one packet in the
        // list.
        Assert.False(Window.Node.FindChild("EmptyImg")!.Active);
    }
}
