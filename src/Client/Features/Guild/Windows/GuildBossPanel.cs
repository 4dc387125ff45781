/*
 * Shows how far the guild's boss has been fought and starts the next fight. When the role is
 * known, the window subscribes to the boss progress and to the number of fights used, then asks
 * for the boss state. The answer runs OnShowBossInfo, which fills the texts and builds one award
 * row per damage step through AddAward. Clear gives the award cells back, both before a rebuild
 * and on closing.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The progress of the guild's boss, its awards, and the button that enters the fight.</summary>
public sealed class GuildBossPanel : PanelLogic
{
    /// <summary>
    /// The copies of the award row now on screen. Clear needs them to recycle their cells and
    /// destroy them.
    /// </summary>
    private readonly List<Node> _rows = [];

    private static int MaxTimes => GameConfigManager.GetIntVal("GuildBossMaxTimes");

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        BindButton(Need<Button>("enterBtn"), OnClickEnter, ButtonAniType.none, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        // The subscription comes before the request at the end, so that the answer finds its
        // listener.
        role.Get<GuildLife>().BossProgressChanged.Add(this, boss => OnShowBossInfo(boss.Step, boss.Next, boss.Percent));
        role.Changes(ObjPropDefine.GuildBossTimes).Add(this, ShowGuildBossTimes);
        ShowGuildBossTimes(role);
        GuildLife.OnLogicGuildBossState();
    }

    protected override void OnClose(bool forceClose) => Clear();

    private void OnShowBossInfo(int curStep, int nextStep, int progress)
    {
        BindTextFormat(Need<Text>("curBossStepText"), "GuildBossPanel_CurBossStep_Text", curStep);
        BindTextFormat(Need<Text>("nextBossStepText"), "GuildBossPanel_NextBossStep_Text", nextStep);
        Need<Text>("curBossProgressText").Content = $"{progress}%";
        Need<Slider>("curBossSlider").Value = progress / 100f;
        // Removes the rows of the previous answer, which would otherwise stay above the new ones.
        Clear();
        GuildBossAwardTpl[] rows = [.. (TemplateManager.GetTemplateData<GuildBossAwardData>()?.GetAll() ?? [])
            .Where(row => row.Step == curStep)
            .OrderBy(static row => row.Damage)];
        // The award for the defeat is taken from the row with the lowest damage of this step. A
        // step without rows shows none.
        AwardCells.Show(Need("defeatAwardParent"), rows.Length > 0 ? AwardManager.ConvertToList(rows[0].DefeatAward) : []);
        foreach (var row in rows)
            AddAward(row);
    }

    private void AddAward(GuildBossAwardTpl row)
    {
        Node node = Need("awardItem").Copy(Need("damageAwardParent"));
        node.Active = true;
        _rows.Add(node);
        node.FindChild("Damage")!.GetComponent<Text>()!.Content = $"{row.Damage:N0}";
        BindText(node.FindChild("Grade")!.GetComponent<Text>(), row.Desc);
        AwardCells.Show(node.FindChild("Awards")!, AwardManager.ConvertToList(row.StepAward));
    }

    /// <summary>
    /// The cells go back before their row is destroyed, because they are children of it and would
    /// be destroyed too.
    /// </summary>
    private void Clear()
    {
        AwardCells.Recycle(Need("defeatAwardParent"));
        foreach (Node row in _rows)
        {
            AwardCells.Recycle(row.FindChild("Awards")!);
            row.Destroy();
        }
        _rows.Clear();
    }

    private void ShowGuildBossTimes(CGameObject role)
    {
        // With 3 fights allowed and 1 used, 2 are left and shown in green. At zero or below, a red
        // 0 is shown and never a negative number.
        int left = MaxTimes - role.IntOf(ObjPropDefine.GuildBossTimes, 0);
        BindTextFormat(Need<Text>("timesText"), "GuildBossPanel_Times_Text",
            left > 0 ? LabelTool.GreenString($"{left}") : LabelTool.RedString("0"), MaxTimes);
    }

    private static void OnClickEnter()
    {
        // Without a role the comparison with null is false, so the click ends in the notice and
        // not in a request.
        if (ObjectManager.mRole?.IntOf(ObjPropDefine.GuildBossTimes, 0) < MaxTimes)
            GuildLife.OnLogicEnterGuildBoss();
        else
            SystemText.ShowNoneSystemText("GuildBossPanel_EnterTimes_NotEnough");
    }
}
