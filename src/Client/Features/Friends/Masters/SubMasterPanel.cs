/*
 * Shows either the master's row or the "NoMaster" part, and the experience of a lesson at the
 * role's level. OnRole writes the experience once and registers two triggers, the member record
 * and the master's name; both lead to ShowMaster, which reads the current state afresh.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master, and the experience that a lesson gives.</summary>
[Page(typeof(FriendPanel), PageNumber.Master, IsBox = true, NodePath = "Over/MasterPart")]
public sealed class SubMasterPanel : MentoringPage
{
    private const int MinLevelForBonus = 30;

    private MasterApprenticeItem _masterItem = null!;

    /// <summary>From level 30, roles far below the world level get more experience.</summary>
    public static int ExperienceOfLesson(int level, int worldLevel)
    {
        // Below level 30, or without a row for the level difference, the rate stays 1.
        float rate = level >= MinLevelForBonus
            && TemplateManager.GetTemplateData<WorldLevelExpRateData>()?.GetRateData(worldLevel - level) is { } row
                ? 1 + row.AddExpRate
                : 1;
        // Level 30 gives 96 * 30 + 1584 = 4464; with an AddExpRate of 0.5 it becomes 6696.
        // Fractions are rounded up.
        return (int)MathF.Ceiling(rate * ((96 * level) + 1584));
    }

    protected override void OnInit()
    {
        base.OnInit();
        _masterItem = Need("MAMemberItem").AddComponent<MasterApprenticeItem>();
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnMember);
        // ShowMaster finds the member by this name, so a change of the name alone must also
        // redraw.
        role.Changes(ObjPropDefine.PropMasterName).Add(this, _ => ShowMaster());
        BindTextFormat(Need<Text>("Text3"), "MATaskText4", ExperienceOfLesson(role.mLevel, role.Get<WorldLevel>().worldLevel));
        ShowMaster();
    }

    private void OnMember(RecordChange<string, MAMemberInfoItem> news) => ShowMaster();

    private void ShowMaster()
    {
        // The triggers can fire while the page is hidden; then nothing is drawn.
        if (!Node.Active || ObjectManager.mRole is not { } role)
            return;
        bool mayHaveMaster = Bonds!.GetMasterPupilRela() != MasterApprenticeCondition.NO_TEACHER;
        Need("MasterPart").Active = mayHaveMaster;
        Need("NoMaster").Active = !mayHaveMaster;
        var master = Bonds.masterApprenticeReccord.GetMAItem(role.TextOf(ObjPropDefine.PropMasterName));
        _masterItem.Show(MasterApprenticeItem.MAItemType.Master, master);
    }
}
