namespace Orrin.Client.Features.RedPacket;

/// <summary>A red packet in detail: what was in it, and who has taken how much.</summary>
[Layout("RedPacketPanel/Root/RankPanel")]
public sealed class SubRPRankPanel : SubPanelLogic
{
    private Action? _hidden;

    public sealed record RPDetailInfo(string playerName, int value);

    /// <summary>What the server tells of one.</summary>
    public sealed class RPOpenParam
    {
        public string playerName = "";
        public int value;
        public string messageStr = "";
        public string passwordStr = "";
        public int curNum;
        public int maxNum;

        /// <summary>Everybody who has taken a share, in turn.</summary>
        public List<RPDetailInfo> listDetailInfos = [];

        /// <summary>The smallest share and the largest; nothing as long as these don't tell much.</summary>
        public List<RPDetailInfo> listBestInfos = [];
    }

    public void Show(RPOpenParam packet)
    {
        Open();
        bool isGold = RedPacketWords.IsGold(packet.playerName), hasPhrase = packet.passwordStr.Length > 0;
        Need<Text>("NameValue").Content = RedPacketWords.SenderOf(packet.playerName);
        Need<Text>("MoneyValue").Content = $"{packet.value:N0}";
        Need<Text>("NumValue").Content = $"{packet.curNum}/{packet.maxNum}";
        BindText("PWStr/Label", hasPhrase ? "RedPacketPanel_Password" : "RedPacketPanel_Blessing", isPath: true);
        Need<Text>("PWValue").Content = RedPacketWords.Of(packet.playerName, packet.messageStr, packet.passwordStr);
        ShowCoin(Need("NameStr/Money"), isGold);

        Need("BestPart").Active = packet.listBestInfos.Count == 2;
        if (packet.listBestInfos is [var worst, var best])
        {
            ShowShare(Need("BestPart/Best"), best, isGold);
            ShowShare(Need("BestPart/Worst"), worst, isGold);
        }

        StartRows<RankItem>(
            Need<RecyclingList>("RankPart"), packet.listDetailInfos.Count, (row, index) => row.Show(packet.listDetailInfos[index], isGold));
    }

    /// <param name="hidden">Runs when the player has seen it.</param>
    internal void Init(Action hidden)
    {
        _hidden = hidden;
        Init();
    }

    protected override void OnInit()
    {
        PoolRows<RankItem>(Need("RankItem"));
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    protected override void OnHide() => _hidden?.Invoke();

    internal static void ShowShare(Node place, RPDetailInfo share, bool isGold)
    {
        place.FindChild("Name")!.GetComponent<Text>()!.Content = Text.Escape(share.playerName);
        place.FindChild("Value")!.GetComponent<Text>()!.Content = $"{share.value:N0}";
        ShowCoin(place, isGold);
    }

    private static void ShowCoin(Node place, bool isGold)
    {
        place.FindChild("Gold")!.Active = isGold;
        place.FindChild("Copper")!.Active = !isGold;
    }
}

/// <summary>Somebody who has taken a share.</summary>
[Layout("RedPacketPanel/Root/RankPanel/BG/Scroll View/RankPart/RankItem")]
public sealed class RankItem : SubPanelLogic
{
    public void Show(SubRPRankPanel.RPDetailInfo share, bool isGold)
    {
        Open();
        SubRPRankPanel.ShowShare(Node, share, isGold);
    }
}
