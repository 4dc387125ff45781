using Orrin.Client.Messages;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The window of red packets opens as soon as their list is there.</summary>
    public bool bOpenRedPacket;

    /// <summary>Where the search for a packet to take goes on.</summary>
    public int rpSearchIndex;

    public void RequestRedPacket(bool bOpenUI)
    {
        bOpenRedPacket = bOpenUI;
        rpSearchIndex = 0;
        if (mPlayerMainPanel != null)
            mPlayerMainPanel.SetRedPacketTip(false);
        MessageHandler.OnLogicRequstRedPacketList();
    }

    private void RequestRedPacket() => RequestRedPacket(false);
}
