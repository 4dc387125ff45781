/*
 * Stages the sign-in page with made-up awards for the current month. It replaces the month's entry
 * in the sign-in table, scripts the replies for the version, the fill-in times and the sign-in
 * itself, and then shows the panel. The table and the replies have to be ready before the panel
 * opens.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Activities;

/// <summary>The sign-in awards on the eleventh day of a month, with three missed days.</summary>
public sealed class WelfarePanelStage : PanelStage
{
    private static readonly string[] s_awards =
        ["Item2010001:5", "CapitalCopper:2000", "Item1010001:3", "CapitalTradeSilver:40", "Item2010001:10", "Item1010003:5"];

    protected override void Open()
    {
        SampleRole.Enter();
        var now = UtilTools.GetLocalDataTime();
        // Always makes 30 days, whatever the month. The index runs backwards through the six
        // awards: day 1 gives 5, day 2 gives 10 % 6 = 4, and day 6 gives 0.
        List<TplSignUp> days = [.. Enumerable.Range(1, 30)
            .Select(day => new TplSignUp { ID = $"{now.Year}/{now.Month}/{day}", Item = s_awards[day * 5 % 6] })];
        days.ForEach(static day => day.Init());
        // The key is the year and month of the same clock reading that made the IDs, so the two
        // can't disagree.
        TemplateManager.GetTemplateData<SignInData>()!.signDic[(now.Year, now.Month)] = days;
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, CTSSignInMsg.CTS_SIGN_IN_REQUEST_VRESION_INFO, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SIGN_IN_REPLY_VERSION_INFO, 7, 8));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, CTSSignInMsg.CTS_SIGN_IN_GET_FILL_SIGNIN_TIMES, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES, 3));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, CTSSignInMsg.CTS_SIGN_IN_REGISTER, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN, STCSignInMsg.STC_SIGN_IN_SUCCESS, 0, 8));
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare);
    }
}
