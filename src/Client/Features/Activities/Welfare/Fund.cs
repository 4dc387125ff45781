using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

public enum FundState
{
    NotReached = 0,
    Waits = 1,
    Taken = 2,
}

/// <summary>The growth fund: bought once, it pays something back at each of its levels.</summary>
public sealed class Fund : RoleFeature
{
    private const int Bits = 64;

    public bool IsBought => (Flags & 1) != 0;

    /// <summary>What it pays back, and when.</summary>
    public IReadOnlyList<TplFundItem> Items => TemplateManager.GetTemplateData<FundItemData>()?.GetAll() ?? [];

    private long Flags => Role.LongOf(ObjPropDefine.PlayerFundFlag);

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_BUY_RSP, static read =>
        {
            if ((EmFundResult)read.Int() == EmFundResult.EM_FUND_RESULT_SUCCEED)
                SystemText.ShowNoneSystemText(TextManager.GetUIString("PurchaseFundTip"), isSystem: true);
        });
        Hear(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_DRAW_RSP, OnDrawn);
    }

    /// <summary>What waits is there only for who has bought the fund.</summary>
    public FundState StateOf(TplFundItem row) => Role.mLevel < row.Level ? FundState.NotReached
        : IsBought && (Flags >> (row.ID % Bits) & 1) == 0 ? FundState.Waits
        : FundState.Taken;

    public static void Buy() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_BUY);

    public static void Draw(TplFundItem row) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_DRAW, row.ID);

    private void OnDrawn(MessageValues read)
    {
        const int Colour = 4;
        if ((EmFundResult)read.Int() == EmFundResult.EM_FUND_RESULT_SUCCEED
            && TemplateManager.GetTemplateData<FundItemData>()?.Find(read.Int()) is { } row
            && Role.mItemPickPanel.OrNull() is { } notices)
            notices.AddItem("CapitalSilver", row.Gold, Colour);
    }
}
