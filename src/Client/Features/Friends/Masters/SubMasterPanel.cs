using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master, and what a lesson of his is worth.</summary>
[Page(typeof(FriendPanel), Place.Master, IsOver = true, At = "Over/MasterPart")]
public sealed class SubMasterPanel : MentoringPage
{
    private const int HasRate = 30;

    private MasterApprenticeItem _masterItem = null!;

    /// <summary>Who is behind the best of the world learns faster.</summary>
    public static int ExperienceOfLesson(int level, int worldLevel)
    {
        float rate =
            level >= HasRate && TemplateManager.GetTemplateData<WorldLevelExpRateData>()?.GetRateData(worldLevel - level) is { } row
                ? 1 + row.AddExpRate
                : 1;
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
        role.Changes(ObjPropDefine.PropMasterName).Add(this, _ => ShowMaster());
        BindTextFormat(Need<Text>("Text3"), "MATaskText4", ExperienceOfLesson(role.mLevel, role.Get<WorldLevel>().worldLevel));
        ShowMaster();
    }

    private void OnMember(RecordNews<string, MAMemberInfoItem> news) => ShowMaster();

    private void ShowMaster()
    {
        if (!Node.Active || ObjectManager.mRole is not { } role)
            return;
        bool mayHaveOne = Bonds!.GetMasterPupilRela() != MasterApprenticeCondition.NO_TEACHER;
        Need("MasterPart").Active = mayHaveOne;
        Need("NoMaster").Active = !mayHaveOne;
        var master = Bonds.masterApprenticeReccord.GetMAItem(role.TextOf(ObjPropDefine.PropMasterName));
        _masterItem.Show(MasterApprenticeItem.MAItemType.Master, master);
    }
}
