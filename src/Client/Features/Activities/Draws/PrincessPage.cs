/*
 * Displays the sale and award phases of the blessing and sends the player's requests. OnRole
 * subscribes to the role's PrincessBlessing and asks for the rules; their arrival raises Changed,
 * which runs Show, and also triggers a query for the player's own blessings, whose answer runs
 * Show again. Show switches the nodes by activityState and, in the award phase, has GetAward
 * request the winners, which arrive separately in GetAwardList. The number texts are filled from
 * templates that OnInit reads once from the layout.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The princess's blessing: the sale, and then the winners.</summary>
[Page(typeof(LimitActivityPanel), DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS, "Event_Princess", Order = 2)]
public sealed class PrincessPage : Page
{
    private const int MaxListedWinners = 5;
    private const int MainPrizeQuality = 4;

    private NodeCopies _winners = null!;
    /// <summary>
    /// Must be read before the first Show, which overwrites the same text nodes with filled-in
    /// numbers.
    /// </summary>
    private string _tempNeedStr = "", _tempMyCountStr = "", _total = "";

    private static PrincessBlessing? State => ObjectManager.mRole?.Get<PrincessBlessing>();

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<Welfare>().Find(Number) != null;

    protected override void OnInit()
    {
        _winners = new(Need("PlayerAward"));

        // The texts in the layout are templates for the numbers.
        (_tempNeedStr, _tempMyCountStr, _total) =
            (Need<Text>("NeedTimes").Content, Need<Text>("MyTimes").Content, Need<Text>("TotalBuyCount").Content);
        BindButton("InvolveBtn", Buy);
        BindButton("AwardItem", ShowBigAward);
        BindButton("HadGotBtn", PrincessBlessing.OnClientGetReward);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("PrincessWishPanel_Help")));
    }

    protected override void OnRole(CRoleObject role)
    {
        var blessing = role.Get<PrincessBlessing>();
        // Both listeners are added before the request, so that its answers find them. The request
        // also resets activityState to unknown, so until the rules arrive Show would display
        // neither phase.
        blessing.Changed.Add(this, Show);
        blessing.Winners.Add(this, GetAwardList);
        blessing.OnClientQueryBlessConfigInfo();
    }

    protected override void OnHide() => AwardCells.Recycle(Need("AwardContent"));

    protected override void OnClose() => OnHide();

    /// <summary>
    /// At zero the phase is over but the server's next state may not be here yet, so a settling
    /// text replaces the time.
    /// </summary>
    private static string CountdownText(int left) =>
        left > 0 ? UtilTools.TimeFormatWithoutHour(left) : TextManager.GetString("PrincessWishPanel_ServerSettlingText") ?? "";

    private static void Buy()
    {
        // Does nothing without a role or when the limit is used up, the same condition that
        // disables the button in Show.
        if (State is { maxBuyCount: > 0 } blessing)
            PurchasePromptPanel.Ask(TextManager.GetString("buyWish") ?? "", blessing.price, 1, blessing.maxBuyCount,
                PurchasePromptPanel.PurchaseT.Normal, PrincessBlessing.OnClientBuyBlees);
    }

    private static void ShowBigAward()
    {
        if (AwardManager.ConvertToList(State?.BigAward ?? "") is not [{ itemInfo: { } award }, ..])
            return;
        // The quality is overwritten for the tip only; the copy keeps that change out of the
        // converted item.
        award = award.Copy();
        award.iColorLevel = MainPrizeQuality;
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(award));
    }

    private void Show(PrincessBlessing blessing)
    {
        // Changed can also be raised while the page isn't open. The values stay in
        // PrincessBlessing, and skipping here also avoids a needless request for winners.
        if (!IsOpened)
            return;
        // In any other state both flags are false: the two count texts stay visible, and the start
        // tip appears.
        bool isBuying = blessing.activityState == PrincessBlessActivityState.PB_ACT_STATE_APPLY,
            isAwarding = blessing.activityState == PrincessBlessActivityState.PB_ACT_STATE_AWARD;
        Need("InvolveCountdown").Active = Need("AnnounceSoon").Active = Need("InvolveBtn").Active = isBuying;
        // The space at the end of "PlayerScrollView " is part of the name that is looked up, so
        // don't trim it here alone.
        Need("MyAwards").Active = Need("PlayerScrollView ").Active = Need("NextCountTimer").Active = Need("Gets").Active = isAwarding;
        Need("NeedTimes").Active = Need("MyTimes").Active = !isAwarding;
        BindText("StartTip", isBuying || isAwarding ? "" : "PrincessStartTip");
        Need<Text>("NeedTimes").Content = UtilTools.FormatWith(_tempNeedStr, blessing.maxBuyCount);
        Need<Text>("MyTimes").Content = UtilTools.FormatWith(_tempMyCountStr, blessing.myBuyCount);
        Need<Button>("InvolveBtn").Usable = blessing.maxBuyCount > 0;
        BindTextFormat(Need<Text>("PriceTxt"), "PrincessWishPanel_SingleCost", blessing.price);
        ShowAwards(blessing);
        if (isBuying)
            CountDown.Until(Need<Text>("CountDownTime"), blessing.Until, CountdownText);
        if (isAwarding)
            GetAward(blessing);
    }

    private void ShowAwards(PrincessBlessing blessing)
    {
        // Without a main prize the icon stays as it was.
        if (AwardManager.ConvertToList(blessing.BigAward) is [{ itemInfo: { } big }, ..])
            BindImage(Need<Image>("AwardItem/Icon"), UtilsProp.GetItemIconPath(big.strID));
        // Sorting is off, so the four cells are the first four awards in the order of
        // NormalAwards.
        AwardCells.Show(Need("AwardContent"), AwardManager.ConvertToList(blessing.NormalAwards, bSort: false).Take(4));
    }

    private void GetAward(PrincessBlessing blessing)
    {
        bool hasBlessings = blessing.myBuyCount > 0;
        CountDown.Until(Need<Text>("NextStartTime"), blessing.Until, CountdownText);
        BindText("LuckText", $"{blessing.luckyAward}");
        // Blessings that haven't won the main prize: with 5 bought and 2 winning, the texts show 2
        // and 3.
        BindText("BasicText", $"{blessing.myBuyCount - blessing.luckyAward}");
        Need<Text>("TotalBuyCount").Content = UtilTools.FormatWith(_total, blessing.myBuyCount);
        Need("NotInvolvedBtn").Active = Need("Ranlottery02").Active = !hasBlessings;
        Need("HadGotBtn").Active = hasBlessings;
        // After collection the button stays visible but can't be pressed, and its text changes to
        // match.
        Need<Button>("HadGotBtn").Usable = !blessing.IsCollected;
        BindText("HadGotBtn/Text", blessing.IsCollected ? "Princess_Collected" : "Princess_Collect");
        // Sent at each Show of the award phase. The answer raises Winners and not Changed, so it
        // doesn't lead back here.
        PrincessBlessing.OnClientQueryRewardList(0, MaxListedWinners);
    }

    /// <summary>
    /// The lines contain text from players, so they are escaped to appear literally.
    /// </summary>
    private void GetAwardList(List<string> players) =>
        _winners.Show(players, static (line, player) => line.Find("Text")!.GetComponent<Text>()!.Content = Text.Escape(player));
}
