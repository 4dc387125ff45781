/*
 * Shows the packets of one kind at a time and turns clicks into requests to the server. Show and
 * RefreshRPItems bring in the lists by kind, Choose picks the tab, and ShowPackets builds from
 * both the sorted list that the rows read. A click on a packet either opens the phrase panel or
 * sets isC2Sing and sends a request. RedPackets passes the answers to RefreshRPItems,
 * OnSuccessTake, OnFailedTake and ShowDetails. The first three clear isC2Sing themselves; for
 * details, the callback given to the details panel does.
 */
using System.Numerics;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.SendRPType;

namespace Orrin.Client.Features.RedPacket;

/// <summary>The red packets for the world, the nation and the guild. The player takes shares, or sends a new packet.</summary>
public sealed class RedPacketPanel : PanelLogic
{
    /// <summary>
    /// Ties each kind to the names of its tab and its send button. Binding, tab choice and red
    /// points all loop over this table.
    /// </summary>
    private static readonly (SendRPType Kind, string Tab, string Send)[] s_kinds =
        [(WORLD_RED_PACKET, "WorldRPBtn", "SendWorldRPBtn"), (NATION_RED_PACKET, "CampRPBtn", "SendCampRPBtn"),
            (GUILD_RED_PACKET, "GuildRPBtn", "SendGuildRPBtn")];

    /// <summary>
    /// Null until the first list arrives. A kind without packets may have no entry, so lookups use
    /// a default.
    /// </summary>
    private Dictionary<SendRPType, List<RedPacketInfo>>? _dicRPs;
    /// <summary>
    /// A sorted copy of the current kind's list, to which row indexes refer. It shares its
    /// RedPacketInfo objects with _dicRPs, so a change to a packet shows in both.
    /// </summary>
    private List<RedPacketInfo> _shownPackets = [];
    private SubRPPanel _form = null!;
    private SubRPPWPanel _phrase = null!;
    private SubRPRankPanel _details = null!;

    /// <summary>
    /// Starts at a value that no tab has, so that the first Choose isn't taken for a repeated
    /// click.
    /// </summary>
    public SendRPType CurRpType { get; private set; } = MAX_RED_PACKET_TYPE_NUM;

    /// <summary>Makes clicks on packets and tabs do nothing, for example while the server's answer is pending.</summary>
    internal bool isC2Sing { get; set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    public void Show(SendRPType kind, Dictionary<SendRPType, List<RedPacketInfo>> packets)
    {
        Choose(kind);
        RefreshRPItems(packets);
    }

    public void OpenTab(SendRPType type)
    {
        if (type is < 0 or >= MAX_RED_PACKET_TYPE_NUM)
            return;
        // The answer comes back through RefreshRPItems. Until then Choose marks the tab, but
        // ShowPackets has nothing to show.
        if (_dicRPs == null)
            RedPackets.OnLogicRequstRedPacketList();
        Choose(type);
    }

    public void RefreshRPItems(Dictionary<SendRPType, List<RedPacketInfo>> dic)
    {
        isC2Sing = false;
        _dicRPs = dic;
        ShowPackets();
    }

    public void OnSuccessTake(string uid, int count, string playerName)
    {
        isC2Sing = false;
        bool isGold = RedPacketWords.IsGold(playerName);
        Need("SuccessPanel").Active = true;
        Need("Root/SuccessPanel/BG/Content/Gold").Active = isGold;
        Need("Root/SuccessPanel/BG/Content/Icon").Active = !isGold;
        BindTextFormat(Need<Text>("Root/SuccessPanel/BG/Content/Text"), "RedPacketPanel_SuccessTakeContent", $"{count:N0}");
        // RedPackets records the share before it calls this method, so HasTaken is already true
        // when the rows are refreshed. The row keeps its place until ShowPackets sorts again.
        if (Find(uid) != null)
            RefreshRows();
    }

    /// <param name="reason">0 and 2: the packet is gone. 3: all shares are taken. 4: the phrase is wrong.</param>
    public void OnFailedTake(string uid, int reason)
    {
        // Cleared before the search, since an answer about a packet that isn't on this tab would
        // otherwise leave clicks blocked.
        isC2Sing = false;
        if (Find(uid) is not { } packet)
            return;
        switch (reason)
        {
            case 0 or 2:
                // Removes the packet from the stored list, because _shownPackets is only a copy
                // that ShowPackets builds anew.
                _dicRPs?.GetValueOrDefault(packet.type)?.Remove(packet);
                ShowPackets();
                ShowTipText("RedPacketPanel_NotExist");
                break;
            case 3:
                // Changes the shared object, so IsOpenTo turns false and the tab's red point goes
                // out if no other packet of that kind is open.
                packet.residualCount = 0;
                RefreshRows();
                ShowTipText("RedPacketPanel_IsEmpty");
                break;
            case 4:
                ShowTipText("RedPacketPanel_KeyError");
                break;
        }
    }

    internal void ShowDetails(SubRPRankPanel.RPOpenParam details) => _details.Show(details);

    protected override void OnInit()
    {
        CreateRowPool<RedPacketItem>(Need("RedPacketItem"));
        (_form = Need("Root/RedPacketPanel").GetOrAddComponent<SubRPPanel>()).Init();
        (_phrase = Need("Root/PasswordPanel").GetOrAddComponent<SubRPPWPanel>()).Init();
        (_details = Need("Root/RankPanel").GetOrAddComponent<SubRPRankPanel>()).Init(() => isC2Sing = false);
        foreach (var (kind, tab, send) in s_kinds)
        {
            BindButton(Need<Button>(tab), () => Choose(kind), soundIndex: TabSound);
            BindButton(Need<Button>(send), () => OpenForm(kind));
        }

        BindButton(Need<Button>("Root/BG/Up/CloseBtn"), HideSelf);
        BindButton(Need<Button>("HelpBtn"), () => Need("HelpPanel").Active = true);
        BindButton(Need<Button>("Root/HelpPanel"), () => Need("HelpPanel").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("Root/HelpPanel/CloseBtn"), () => Need("HelpPanel").Active = false);
        BindButton(Need<Button>("Root/SuccessPanel"), () => Need("SuccessPanel").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("Root/SuccessPanel/BG/ConfirmBtn"), () => Need("SuccessPanel").Active = false);
        BindText("TipText", "RedPacketPanel_HelpTips");
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // Without parameters the world tab is chosen, and OpenTab also requests the list if none
        // has arrived.
        if (showParams is [])
            OpenTab(WORLD_RED_PACKET);
    }

    protected override void OnClose(bool forceClose)
    {
        _details.Close();
        // The request hides the notice and fetches a new list. Once the window is gone, that list
        // brings the notice back if a packet is still open to the player.
        Role?.Get<RedPackets>().RequestRedPacket(false);
    }

    /// <summary>
    /// Searches the current tab only, so a packet of another kind gives null.
    /// </summary>
    private RedPacketInfo? Find(string uid) => _shownPackets.Find(packet => packet.uid == uid);

    /// <summary>The text key of the reason why the player can't use a kind; null if the player can.</summary>
    private static string? RefusalOf(SendRPType kind) => kind switch
    {
        NATION_RED_PACKET when Role?.Nation is null or 0 => "RedPacketPanel_NationNone",
        GUILD_RED_PACKET when string.IsNullOrEmpty(Role?.GuildName) => "RedPacketPanel_GuildNone",
        _ => null,
    };

    private void Choose(SendRPType kind)
    {
        if (isC2Sing || kind == CurRpType)
            return;
        if (RefusalOf(kind) is { } refusal)
        {
            ShowTipText(refusal);
            // The world kind is never refused. A player without a guild who clicks the guild tab
            // gets the tip and lands on the world tab.
            kind = WORLD_RED_PACKET;
        }

        CurRpType = kind;
        foreach (var (each, tab, _) in s_kinds)
            Need<Button>(tab).IsChosen = each == kind;
        LoopScrollManager.Clear(Need<RecyclingList>("Middle/Scroll View"));
        ShowPackets();
    }

    /// <summary>Packets from which the player has taken a share come last.</summary>
    private void ShowPackets()
    {
        if (_dicRPs == null || Role?.Get<RedPackets>() is not { } redPackets)
            return;
        // False sorts before true and OrderBy is stable, so the server's order holds within both
        // groups: A, B, C with B taken becomes A, C, B.
        _shownPackets = [.. _dicRPs.GetValueOrDefault(CurRpType, []).OrderBy(packet => redPackets.HasTaken(packet.uid))];
        Need("EmptyImg").Active = _shownPackets.Count == 0;
        ShowRows<RedPacketItem>(
            Need<RecyclingList>("Middle/Scroll View"), _shownPackets.Count,
            (row, index) => row.Show(_shownPackets[index], redPackets.HasTaken(_shownPackets[index].uid), OnPacketClicked));
        CheckRedPointState(redPackets);
    }

    /// <summary>Updates the rows, with an effect.</summary>
    private void RefreshRows()
    {
        LoopScrollManager.RefreshData(Need<RecyclingList>("Middle/Scroll View"));
        UIManager.GetPanelScript<SystemText>().OrNull()?.AddEffect("EUI_Gifts05", new Vector3(0, -160, 0));
        if (Role?.Get<RedPackets>() is { } redPackets)
            CheckRedPointState(redPackets);
    }

    private void CheckRedPointState(RedPackets redPackets)
    {
        // Covers each kind, not just the shown one. The comparison with true turns a missing list
        // into no red point.
        foreach (var (kind, tab, _) in s_kinds)
            Need(tab).Find("RedPoint")!.Active = _dicRPs?.GetValueOrDefault(kind)?.Exists(packet => packet.IsOpenTo(redPackets)) == true;
    }

    private void OnPacketClicked(RedPacketInfo packet)
    {
        if (isC2Sing || Role?.Get<RedPackets>() is not { } redPackets)
            return;
        // Nothing is sent yet, so isC2Sing stays false while the player enters the phrase.
        if (packet.IsOpenTo(redPackets) && packet.passwordStr.Length > 0)
        {
            _phrase.Show(packet);
            return;
        }

        // Set before either request, so that a second click can't send another one before the
        // answer.
        isC2Sing = true;
        if (packet.IsOpenTo(redPackets))
            RedPackets.OnLogicTakeRedPacket(packet.type, packet.uid, "");
        else
            RedPackets.OnLogicRequstRedPacketInfo(packet.type, packet.uid, packet.passwordStr);
    }

    private void OpenForm(SendRPType kind)
    {
        // The checks run in order and the first that fails gives the only tip. RefusalOf is asked
        // here although Choose asks it too, because Choose would fall back to the world tab and
        // the form would still open for the refused kind.
        if (Role?.mLevel < GameConfigManager.GetIntVal("RedPacketLevelLimit"))
            ShowTipText("RedPacketPanel_LevelLow");
        else if (RefusalOf(kind) is { } refusal)
            ShowTipText(refusal);
        else
        {
            // The new packet will appear on this tab.
            Choose(kind);
            _form.Show(kind);
        }
    }
}
