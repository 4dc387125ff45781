/*
 * Keeps the month's sign-in progress and turns it into a state for each award. Request asks for
 * the progress and the number of missed days, whose answers are stored through Update, which then
 * raises Changed. Sign either signs today or offers a missed day for money, and OnSigned advances
 * the progress and shows the award once the server confirms. Awards are numbered by the count of
 * sign-ins, not by the calendar day.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

public enum SignState
{
    Later = 0,
    Signed = 1,
    Today = 2,

    /// <summary>Can be bought once today is signed.</summary>
    Missed = 3,
}

/// <summary>The player's sign-ins of this month.</summary>
public sealed class SignIns : RoleFeature
{
    /// <summary>The number of today's award; 0 if the player can't sign in now.</summary>
    private int _today;
    /// <summary>
    /// How many awards after the next regular one can still be bought; StateOf marks them as
    /// Missed.
    /// </summary>
    private int _missed;

    /// <summary>Raised after each answer of the server, and when the number of bought days or its limit may have changed.</summary>
    public Listeners<SignIns> Changed { get; } = new();

    public int Days { get; private set; }

    public int Bought => Role.IntOf(ObjPropDefine.PropFillCheckTimes, 0);

    public int MaxBought => TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("fill_check_num", Role.VipLevel) ?? 0;

    /// <summary>This month's awards, in the order of the sign-ins.</summary>
    public List<TplSignUp> Month
    {
        get
        {
            // The list is looked up on each access, so it follows the local time into a new month.
            var now = UtilTools.GetLocalDataTime();
            return TemplateManager.GetTemplateData<SignInData>()?.GetCurMonthSignData(now.Year, now.Month) ?? [];
        }
    }

    public override void OnEnter()
    {
        Observe(ObjPropDefine.PropVipLevel, () => Changed.Raise(this));
        Observe(ObjPropDefine.PropFillCheckTimes, () => Changed.Raise(this));
        // The tuple is evaluated from left to right, which matches the message: first the number
        // of sign-ins, then today's number.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SIGN_IN_REPLY_VERSION_INFO,
            message => Update(() => (Days, _today) = (message.Int(), message.Int())));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES,
            message => Update(() => _missed = message.Int()));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SIGN_IN_SUCCESS, message => OnSigned(message.Skip().Int()));
    }

    /// <summary>
    /// The two answers fill different fields and are handled separately, so listeners can be called
    /// between them.
    /// </summary>
    public void Request()
    {
        Send(CTSSignInMsg.CTS_SIGN_IN_GET_FILL_SIGNIN_TIMES);
        Send(CTSSignInMsg.CTS_SIGN_IN_REQUEST_VRESION_INFO);
    }

    /// <summary>Requests the partner that players receive for frequent sign-ins.</summary>
    public static void TakePartner() => Send(CTSSignInMsg.CTS_SIGN_IN_GET_CUMULATIVE_AWARD);

    /// <summary>
    /// Counts from 1; a row that is not in this month's list gives 0.
    /// </summary>
    public int NumberOf(TplSignUp day) => Month.IndexOf(day) + 1;

    public SignState StateOf(TplSignUp day)
    {
        // With 5 sign-ins, today's number 6 and 2 missed days, awards 1 to 5 are Signed, 6 is
        // Today, 7 and 8 are Missed and 9 is Later. Once today is signed, next becomes 7 and the
        // same awards 7 and 8 stay Missed.
        int number = NumberOf(day), next = _today != 0 ? _today : Days + 1;
        if (number < next)
            return SignState.Signed;
        if (number == _today)
            return SignState.Today;
        return number < next + _missed + (_today != 0 ? 1 : 0) ? SignState.Missed : SignState.Later;
    }

    /// <summary>
    /// Today has to be signed before a missed day can be bought. The price grows with the days
    /// already bought: at a SignCost of 100 with 2 bought, the next costs 300.
    /// </summary>
    public void Sign(TplSignUp day)
    {
        if (StateOf(day) == SignState.Today)
            Send(CTSSignInMsg.CTS_SIGN_IN_REGISTER, 0);
        else if (_today != 0)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Sign_Tip"), isSystem: true);
        else
            Buy(GameConfigManager.GetIntVal("SignCost") * (Bought + 1));
    }

    private static void Send(CTSSignInMsg request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, [request, .. values]);

    private void Buy(int cost) => SystemPrompt.ShowMsgBox(
        strContent: UtilTools.FormatWith(TextManager.GetUIString("SignCost"), cost), style: PromptType.Style.CANCEL_OK, funOk: _ =>
        {
            // The cost stays as it was when the prompt opened. SendMissed is also passed to the
            // money check, and is called directly only if that returns true.
            if (Role.Get<Purse>().HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER, cost,
                jumpTo: true, SendMissed, showTip: true))
                SendMissed();
        });

    /// <summary>
    /// The 1 marks a bought day; Sign sends 0 for today.
    /// </summary>
    private void SendMissed() => Send(CTSSignInMsg.CTS_SIGN_IN_REGISTER, 1);

    private void OnSigned(int day)
    {
        // The local state moves on without a new request, and a _today of 0 stops a second sign-in
        // for today.
        Update(() => (Days, _today) = (Days + 1, 0));
        if (Month.ElementAtOrDefault(day - 1) is not { } row)
            return;
        // A VipMultiLevel of 0 means no bonus. At 3, a player with VIP level 3 gets double the
        // amount and one with level 2 the plain amount.
        int times = row.VipMultiLevel != 0 && Role.VipLevel >= row.VipMultiLevel ? 2 : 1;
        var award = AwardManager.ConvertToList(row.itemList);
        award.ForEach(item => item.stackNumber *= times);
        TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.sign);
    }

    /// <summary>
    /// Values are stored before Changed is raised, so listeners read the new state.
    /// </summary>
    private void Update(Action read)
    {
        read();
        Changed.Raise(this);
    }
}
