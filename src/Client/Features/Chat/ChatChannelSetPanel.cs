/*
 * Sets the toggles from ChatModule's channel states on opening and writes them back only on
 * confirmation, so cancelling or clicking the shade changes nothing. Toggles and channels are
 * matched by position, so the layout needs at least as many toggles as s_channels has entries.
 */
namespace Orrin.Client.Features.Chat;

/// <summary>Lets the player choose which channels the combined channel shows.</summary>
public sealed class ChatChannelSetPanel : PanelLogic
{
    /// <summary>In the order of the layout's toggles.</summary>
    private static readonly ChatType[] s_channels =
        [ChatType.World, ChatType.Country, ChatType.Guild, ChatType.Team, ChatType.Private, ChatType.System,
            ChatType.TeamInvite, ChatType.Scene, ChatType.Cross];

    private readonly List<Toggle> _toggles = [];

    protected override void OnInit()
    {
        Need("Toggles").GetComponentsBelow(_toggles);
        BindButton("ConfirmBtn", Confirm);
        BindButton("CancelBtn", HideSelf);
        BindButton("Shade", HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        for (int i = 0; i < s_channels.Length; i++)
            _toggles[i].IsOn = ChatModule.CheckChannelState(s_channels[i]);
    }

    private void Confirm()
    {
        // Only the last call, for index 8 of the 9 channels, passes setLocal as true, after the
        // other channels have been set.
        for (int i = 0; i < s_channels.Length; i++)
            ChatModule.SetChannelToggle(ObjectManager.mRole?.Name ?? "", s_channels[i], _toggles[i].IsOn,
                setLocal: i == s_channels.Length - 1);
        HideSelf();
    }
}
