/*
 * Reads the state of the growth fund from one flag property and exchanges purchase and payout
 * messages with the server. StateOf combines the player's level with the flags, and nothing is
 * stored here, so Buy and Draw only send requests and the state changes when the property does.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

public enum FundState
{
    NotReached = 0,
    Available = 1,
    Taken = 2,
}

/// <summary>The growth fund. It is bought once and pays out at certain levels.</summary>
public sealed class Fund : RoleFeature
{
    /// <summary>
    /// Row IDs wrap at the width of the flags, so ID 67 would use bit 3.
    /// </summary>
    private const int FlagBits = 64;

    public bool IsBought => (Flags & 1) != 0;

    /// <summary>The payouts with their levels.</summary>
    public IReadOnlyList<TplFundItem> Items => TemplateManager.GetTemplateData<FundItemData>()?.GetAll() ?? [];

    /// <summary>
    /// Bit 0 tells that the fund is bought, and a payout's bit tells that it was taken. With flags
    /// 9, the fund is bought and the payout with ID 3 is taken.
    /// </summary>
    private long Flags => Role.LongOf(ObjPropDefine.PlayerFundFlag);

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_BUY_RSP, static message =>
        {
            if ((EmFundResult)message.Int() == EmFundResult.EM_FUND_RESULT_SUCCEED)
                SystemText.ShowNoneSystemText(TextManager.GetUIString("PurchaseFundTip"), isSystem: true);
        });
        Handle(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_DRAW_RSP, OnPaidOut);
    }

    /// <summary>Reached payouts also count as taken if the player hasn't bought the fund.</summary>
    public FundState StateOf(TplFundItem row) => Role.mLevel < row.Level ? FundState.NotReached
        : IsBought && (Flags >> (row.ID % FlagBits) & 1) == 0 ? FundState.Available
        : FundState.Taken;

    public static void Buy() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_BUY);

    public static void Draw(TplFundItem row) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_DRAW, row.ID);

    /// <summary>
    /// The message holds the result and then the row's ID, so the ID is read only after a success.
    /// </summary>
    private void OnPaidOut(MessageValues message)
    {
        const int Quality = 4;
        if ((EmFundResult)message.Int() == EmFundResult.EM_FUND_RESULT_SUCCEED
            && TemplateManager.GetTemplateData<FundItemData>()?.Find(message.Int()) is { } row
            && Role.mItemPickPanel.OrNull() is { } notices)
            notices.AddItem("CapitalSilver", row.Gold, Quality);
    }
}
