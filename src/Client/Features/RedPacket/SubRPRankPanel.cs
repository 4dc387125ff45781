/*
 * Fills the detail window of one red packet from an RPOpenParam and tells its owner when the
 * window is hidden. The owner calls Init with its callback, and OnInit then creates the pool of
 * rows that Show draws from. ShowShare writes a name, an amount and a coin for the best share, the
 * worst share and each RankItem alike, so those nodes need the same child names.
 */
namespace Orrin.Client.Features.RedPacket;

/// <summary>A red packet in detail: what was in it, and who has taken how much.</summary>
[Layout("RedPacketPanel/Root/RankPanel")]
public sealed class SubRPRankPanel : SubPanelLogic
{
    private Action? _onHidden;

    public sealed record RPDetailInfo(string playerName, int value);

    /// <summary>The server's details of a packet.</summary>
    public sealed class RPOpenParam
    {
        public string playerName = "";
        public int value;
        public string messageStr = "";
        public string passwordStr = "";
        public int curNum;
        public int maxNum;

        /// <summary>The players who have taken a share, the first one first.</summary>
        public List<RPDetailInfo> listDetailInfos = [];

        /// <summary>The smallest and the largest share; empty while there are too few.</summary>
        public List<RPDetailInfo> listBestInfos = [];
    }

    public void Show(RPOpenParam packet)
    {
        Open();
        // The currency follows from the sender's name alone. It is worked out once and passed on,
        // so the total and the shares show the same coin.
        bool isGold = RedPacketWords.IsGold(packet.playerName), hasPhrase = packet.passwordStr.Length > 0;
        Need<Text>("NameValue").Content = RedPacketWords.SenderOf(packet.playerName);
        Need<Text>("MoneyValue").Content = $"{packet.value:N0}";
        Need<Text>("NumValue").Content = $"{packet.curNum}/{packet.maxNum}";
        BindText("PWStr/Label", hasPhrase ? "RedPacketPanel_Password" : "RedPacketPanel_Blessing", isPath: true);
        Need<Text>("PWValue").Content = RedPacketWords.MessageOf(packet.playerName, packet.messageStr, packet.passwordStr);
        ShowCoin(Need("NameStr/Money"), isGold);

        // The list holds the smallest share first and the largest second. With any other count
        // than two the part is hidden and its old texts are left alone.
        Need("BestPart").Active = packet.listBestInfos.Count == 2;
        if (packet.listBestInfos is [var worst, var best])
        {
            ShowShare(Need("BestPart/Best"), best, isGold);
            ShowShare(Need("BestPart/Worst"), worst, isGold);
        }

        // The callback reads the packet's own list and not a copy, so entries must not be removed
        // while rows can still be drawn from it.
        ShowRowsFromStart<RankItem>(
            Need<RecyclingList>("RankPart"), packet.listDetailInfos.Count, (row, index) => row.Show(packet.listDetailInfos[index], isGold));
    }

    /// <param name="onHidden">Runs when the details are closed.</param>
    internal void Init(Action onHidden)
    {
        // Stored before the window is set up, so that OnHide can already find it. Without a
        // callback, hiding simply reports to nobody.
        _onHidden = onHidden;
        Init();
    }

    protected override void OnInit()
    {
        CreateRowPool<RankItem>(Need("RankItem"));
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    protected override void OnHide() => _onHidden?.Invoke();

    internal static void ShowShare(Node node, RPDetailInfo share, bool isGold)
    {
        node.FindChild("Name")!.GetComponent<Text>()!.Content = Text.Escape(share.playerName);
        node.FindChild("Value")!.GetComponent<Text>()!.Content = $"{share.value:N0}";
        ShowCoin(node, isGold);
    }

    /// <summary>
    /// Switches both coins each time, because a reused row may still show the coin of an earlier
    /// packet.
    /// </summary>
    private static void ShowCoin(Node node, bool isGold)
    {
        node.FindChild("Gold")!.Active = isGold;
        node.FindChild("Copper")!.Active = !isGold;
    }
}

/// <summary>A player who has taken a share.</summary>
[Layout("RedPacketPanel/Root/RankPanel/BG/Scroll View/RankPart/RankItem")]
public sealed class RankItem : SubPanelLogic
{
    public void Show(SubRPRankPanel.RPDetailInfo share, bool isGold)
    {
        Open();
        SubRPRankPanel.ShowShare(Node, share, isGold);
    }
}
