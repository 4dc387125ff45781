using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>What the guild does together.</summary>
public sealed class GuildBlock() : ModeBlock(MainMode.GuildStation, MainMode.GuildBoss)
{
    protected internal override void OnInit() => InitGuildPanel();

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        if (mode == MainMode.GuildStation)
            OpenGuildStationPanel();
        else
            EnterGuildBossScene();
    }

    private void OnClickGuideDrinkBtn() => Unbuilt.Here();

    private void OnClickGuideBossBtn() => Unbuilt.Here();

    private void OnClickDancerAawrdBtn() => Unbuilt.Here();

    private void InitGuildPanel()
    {
        BindButton(Need<Button>("ApplyGuild/ApplyGuildImage/ApplyGuildBtn"), () => SystemPrompt.ShowMsgBox(
            "UI_Tips", TextManager.GetString("GuildPanel_ApplyApply"), PromptType.Style.CANCEL_OK, static _ => UIManager.CreatePanel("GuildListPanel")));
        BindButton(Need<Button>("GuildPanel/BtnRewardDancer"), OnClickDancerAawrdBtn);
        BindButton(Need<Button>("GuildPanel/Btns/bg/DataBtn"), () => PlayerMainPanel.Get<BossBlock>()?.OnClickDemageRankToggle());
        BindButton(Need<Button>("GuildGroup/GuideDrink"), OnClickGuideDrinkBtn);
        BindButton(Need<Button>("GuildGroup/GuideDancer"), OnClickGuideDrinkBtn);
        BindButton(Need<Button>("GuildGroup/GuideBoss"), OnClickGuideBossBtn);
        BindButton(Need<Button>("GuildGroup/GuideKidnap"), () =>
        {
            HangUpManager.CloseHangup();
            Role?.Get<GuildLife>().FindRoadGuildKidnapper();
        });
        BindButton(Need<Button>("GuildGroup/GuideHunt"), () =>
        {
            HangUpManager.CloseHangup();
            UIManager.CreatePanel("NightCitySelectItemPanel");
        });
    }

    private void OpenGuildStationPanel()
    {
        Role?.Get<GuildLife>().DoErrand();
        Unbuilt.Here();
    }

    private void EnterGuildBossScene() => Unbuilt.Here();
}
