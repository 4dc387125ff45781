using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Rivals;

/// <summary>The stone in Herongate: who has settled an account with whom. Others can praise it, and look how it was.</summary>
public sealed class SayGoodPanel : PanelLogic
{
    private static float RestLeft => ObjectManager.mRole?.Get<Skills>().skillCDData.GetSkillCd(Challenges.PraiseRest) ?? 0;

    protected override void OnInit()
    {
        PoolRows<DeedRow>(Need("InfoPrefab"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Help", () => Need("CloseHelp").Active = true);
        BindButton("CloseHelp", () => Need("CloseHelp").Active = false);
        BindText("Desc", TextManager.GetUIString("SayGoodPanel_Desc").Replace("\\n", "\n"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Challenges>().ListCame.Add(this, InitScroll);
        role.Get<Skills>().skillCDData.Changed.Add(this, _ => ShowCD());
        ShowCD();
        Challenges.RequestList();
    }

    private void InitScroll(List<ArenaListInfo> deeds)
    {
        Need("EmptyImg").Active = deeds.Count == 0;
        StartRows<DeedRow>(Need<RecyclingList>("ScrollView"), deeds.Count, (row, index) => row.Show(deeds[index], SayGood, Watch));
    }

    private void ShowCD() => CountDown.Start(
        Need<Text>("CDText"), Math.Max(0, RestLeft), static left => left > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("EnemyChallengePanel_CD"), UtilTools.TimeFormat(left))
            : TextManager.GetUIString("SayGoodPanel_Now"));

    private static void SayGood(ArenaListInfo deed)
    {
        if (RestLeft > 0)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("sys_info_revenge_arena_failed4"), true);
        else
            Challenges.SayGood(deed.ID);
    }

    private void Watch(ArenaListInfo deed)
    {
        if (ObjectManager.mRole is not { } role || Challenges.RevengeArenaConfig?.BeHeadCG.Split(':') is not [var ours, var others])
            return;
        role.Get<FilmGuest>().beHeadModel = deed.eRoleModel;
        HideSelf();
        SequenceControl.StarCG(CGMode.LocalCG, UtilTools.IntParse(role.Nation == 1 ? ours : others));
    }
}

[Layout("SayGoodPanel/InfoPrefab")]
public sealed class DeedRow : SubPanelLogic
{
    public void Show(ArenaListInfo deed, Action<ArenaListInfo> praise, Action<ArenaListInfo> watch)
    {
        Open();
        BindText("MyName", Text.Escape(deed.mName));
        BindText("EnemyName", Text.Escape(deed.eName));
        BindText("MyLevel", $"{deed.mLevel}");
        BindText("EnemyLevel", $"{deed.eLevel}");
        BindText("SayGoodCount", $"{deed.sayGoodCount}");
        Need<UISprite>("MyHead").spriteName = UtilTools.GetSpriteName(deed.mJob, deed.mGender);
        Need<UISprite>("EnemyHead").spriteName = UtilTools.GetSpriteName(deed.eJob, deed.eGender);
        BindButton(Need<Button>("SayGoodBtn"), () => praise(deed), isClear: true);
        BindButton(Need<Button>("WatchBtn"), () => watch(deed), isClear: true);
    }
}
