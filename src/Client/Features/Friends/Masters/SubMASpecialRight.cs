using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The ranks of masters: what each needs, and what it brings.</summary>
[Page(typeof(FriendPanel), Place.Rights, IsOver = true, At = "Over/ShiFuPrivilege")]
public sealed class SubMASpecialRight : MentoringPage
{
    private int _currentMasterLv = 1;

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("previousBtn"), () => ShowLevel(_currentMasterLv - 1));
        BindButton(Need<Button>("nextBtn"), () => ShowLevel(_currentMasterLv + 1));
    }

    protected override void OnRole(CRoleObject role) =>
        ShowLevel(Math.Clamp(role.mTopTeacherLv, 1, TemplateManager.GetTemplateData<TopMasterUnlockData>()!.GetAll().Length));

    protected override void OnHide() => AwardCells.TakeBack(Need("Award"));

    private void ShowLevel(int level)
    {
        var ranks = TemplateManager.GetTemplateData<TopMasterUnlockData>()!;
        if (ranks.Find(level) is not { } rank)
            return;
        _currentMasterLv = level;
        Need<Button>("previousBtn").Usable = ranks.Find(level - 1) != null;
        Need<Button>("nextBtn").Usable = ranks.Find(level + 1) != null;
        Need<Text>("Master/Level").Content = $"{level}";
        BindText("Master/Title", $"MasterTitle{level}");
        BindTextFormat(Need<Text>("Right"), "MasterPanel_Places", SubMAPanel.PlacesAt(level));

        var deeds = Bonds!.onTopTeacherRecordData.GetAllData().Values.LastOrDefault();
        Show("AbilityCondition", "Topmaster_unlock2", deeds.fightPower, rank.ability, null);
        Show("AcceptNumCondition", "Topmaster_unlock3", deeds.apprenticeCount, rank.acceptNum, Hide);
        Show("FinishNumCondition", "Topmaster_unlock1", deeds.asMasterCount, rank.finishAsMasterNum, Hide);
        Need("Nothing").Active = rank is { ability: 0, acceptNum: 0, finishAsMasterNum: 0 };
        AwardCells.Show(Need("Award"), AwardManager.ConvertToList(rank.award));
    }

    private void Show([NodeName] string condition, string words, int count, int wanted, Action? go)
    {
        Need(condition).Active = wanted > 0;
        Conditions.Show(this, Need(condition), words, count, wanted, go);
    }
}
