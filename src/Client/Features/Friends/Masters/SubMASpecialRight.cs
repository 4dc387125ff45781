/*
 * Pages through the rows of TopMasterUnlockData. OnRole starts at the role's own level and the two
 * buttons step from _currentMasterLv; both ways end in ShowLevel, which draws the rank and
 * compares its conditions with the player's record. The award cells go back through Recycle when
 * the page hides.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The ranks of masters, with their conditions and awards.</summary>
[Page(typeof(FriendPanel), PageNumber.Rights, IsBox = true, NodePath = "Over/ShiFuPrivilege")]
public sealed class SubMASpecialRight : MentoringPage
{
    private int _currentMasterLv = 1;

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("previousBtn"), () => ShowLevel(_currentMasterLv - 1));
        BindButton(Need<Button>("nextBtn"), () => ShowLevel(_currentMasterLv + 1));
    }

    /// <summary>
    /// Level 0 opens rank 1, and with 5 rows level 7 opens rank 5. The table needs at least one
    /// row, because Math.Clamp throws when the maximum is below the minimum.
    /// </summary>
    protected override void OnRole(CRoleObject role) =>
        ShowLevel(Math.Clamp(role.mTopTeacherLv, 1, TemplateManager.GetTemplateData<TopMasterUnlockData>()!.GetAll().Length));

    protected override void OnHide() => AwardCells.Recycle(Need("Award"));

    private void ShowLevel(int level)
    {
        var ranks = TemplateManager.GetTemplateData<TopMasterUnlockData>()!;
        // A level without a row changes nothing, so _currentMasterLv keeps naming the rank on
        // screen.
        if (ranks.Find(level) is not { } rank)
            return;
        _currentMasterLv = level;
        Need<Button>("previousBtn").Usable = ranks.Find(level - 1) != null;
        Need<Button>("nextBtn").Usable = ranks.Find(level + 1) != null;
        Need<Text>("Master/Level").Content = $"{level}";
        BindText("Master/Title", $"MasterTitle{level}");
        BindTextFormat(Need<Text>("Right"), "MasterPanel_Places", SubMAPanel.ApprenticeSlots(level));

        var record = Bonds!.onTopTeacherRecordData.GetAllData().Values.LastOrDefault();
        ShowCondition("AbilityCondition", "Topmaster_unlock2", record.fightPower, rank.ability, null);
        ShowCondition("AcceptNumCondition", "Topmaster_unlock3", record.apprenticeCount, rank.acceptNum, Hide);
        ShowCondition("FinishNumCondition", "Topmaster_unlock1", record.asMasterCount, rank.finishAsMasterNum, Hide);
        Need("Nothing").Active = rank is { ability: 0, acceptNum: 0, finishAsMasterNum: 0 };
        AwardCells.Show(Need("Award"), AwardManager.ConvertToList(rank.award));
    }

    private void ShowCondition([NodeName] string condition, string textKey, int count, int required, Action? onClick)
    {
        // A requirement of 0 hides the line; if all three are 0, "Nothing" is shown instead. The
        // ability line passes null and so has no button.
        Need(condition).Active = required > 0;
        Conditions.Show(this, Need(condition), textKey, count, required, onClick);
    }
}
