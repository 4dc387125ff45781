/*
 * Runs a lesson's waiting window, and an invitation in the same layout. `Wait` and `Invite` each
 * switch on their own half, `goWait` or `goInvite`, and switch off the other. `Wait` counts down,
 * tells the server that the player is ready and then gives it limited time; `Invite` sends its
 * outcome through the local `Answer`, whether by click or by timeout.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;

namespace Orrin.Client.Features.Guild;

/// <summary>Shows teacher and learner while they wait for their lesson.</summary>
public sealed class GuildTeachInvitePanel : PanelLogic
{
    /// <summary>If the server doesn't start the lesson within this time, the window closes.</summary>
    private const int StartTimeoutSeconds = 15;

    public void Wait(GuildTeachUnit teacher, GuildTeachUnit learner)
    {
        Need("goWait").Active = true;
        Need("goInvite").Active = false;
        Need<UISprite>("imageSender").spriteName = UtilTools.GetSpriteName(teacher.job, teacher.sex);
        Need<UISprite>("imageGetter").spriteName = UtilTools.GetSpriteName(learner.job, learner.sex);
        (Need<Text>("textSenderName").Content, Need<Text>("textSenderLevel").Content) = (Text.Escape(teacher.name), $"Lv.{teacher.level}");
        (Need<Text>("textGetterName").Content, Need<Text>("textGetterLevel").Content) = (Text.Escape(learner.name), $"Lv.{learner.level}");
        var text = Need<Text>("textWaitTime");
        // Shows the seconds only while some are left, so at 0 the text stands alone.
        CountDown.Start(text, GameConfigManager.GetIntVal("GuildTeachWaitTime"),
            static left => $"{TextManager.GetUIString("GT19")}{(left > 0 ? $"{left}s" : "")}", () =>
            {
                // Readiness is reported only when the first countdown ends. The second one reuses
                // the same text without a number and merely hides the window when it runs out.
                GuildLife.OnLogicTeachReady();
                CountDown.Start(text, StartTimeoutSeconds, static _ => TextManager.GetUIString("GT19") ?? "", HideSelf);
            });
    }

    /// <summary>Shows a request for a lesson, on a stage. In the game, the <see cref="GuildTeachPanel"/> shows requests.</summary>
    public void Invite(string targetName, GuildBeTeachType type)
    {
        // `BeGet` means that this player is the learner, which decides the limit, the texts and
        // the reward below.
        bool learns = type == GuildBeTeachType.BeGet;
        var role = ObjectManager.mRole!;
        var teaching = role.Get<GuildTeaching>();
        int max = learns ? GuildTeaching.MaxLessonsTaken : GuildTeaching.MaxLessonsGiven,
            seconds = GameConfigManager.GetIntVal("GuildInviteTeachWaitTime");
        Need("goWait").Active = false;
        Need("goInvite").Active = true;
        BindTextFormat(Need<Text>("textContent"), learns ? "GT15" : "GT16", Text.Escape(targetName));
        BindText("textDesc", learns ? "GT21" : "GT20");
        // Lessons left out of the limit: with a limit of 3 and one used, it reads 2/3.
        Need<Text>("textTime").Content = $"{max - (learns ? teaching.GuildTeachGetTime : teaching.GuildTeachSendTime)}/{max}";
        if (TemplateManager.GetTemplateData<GuildTeachRewardData>()?.GetTpl(role.mLevel) is { } row)
            AwardCells.Show(Need("awardItemParent"), AwardManager.ConvertToList(learns ? row.GetReward : row.SendReward));
        BindButton("BtnFunc1", () => Answer(EmTeachAckResult.EM_TEACH_ACK_REFUSE), isClear: true);
        BindButton("BtnFunc2", () => Answer(EmTeachAckResult.EM_TEACH_ACK_ACCEPT), isClear: true);
        CountDown.Start(Need<Text>("textInviteTime"), seconds, left =>
        {
            // The cast keeps the fraction, so 5 of 20 seconds gives 0.25, and `Math.Max` prevents
            // division by a configured 0.
            Need<Slider>("imageSlider").Value = (float)left / Math.Max(seconds, 1);
            return $"{left}s";
        }, () => Answer(EmTeachAckResult.EM_TEACH_ACK_REFUSE));

        void Answer(EmTeachAckResult answer)
        {
            // Sends the raw name, since the escaped one is only for display. A refusal, including
            // a timeout, also sends the other player a private message.
            GuildLife.OnLogicResponceTeach(targetName, type, answer);
            if (answer == EmTeachAckResult.EM_TEACH_ACK_REFUSE)
                ChatModule.SendPrivateChat(targetName, TextManager.GetUIString("GT38") ?? "");
            HideSelf();
        }
    }

    /// <summary>
    /// `Invite` binds this button to refusal, so escaping an invitation answers it instead of
    /// leaving the other player waiting.
    /// </summary>
    protected override Button? FindEscapeButton() => Need<Button>("BtnFunc1");

    /// <summary>
    /// Gives back the reward cells that `Invite` may have placed here.
    /// </summary>
    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("awardItemParent"));
}
