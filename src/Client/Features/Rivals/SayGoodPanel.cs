/*
 * Lists victories and lets the player praise one or watch its cutscene. Once there is a role, the
 * panel listens for the list and for cooldown changes, then requests the list; the answer fills
 * pooled VictoryRow rows. A row knows only its victory and hands clicks back to SayGood and Watch.
 * The countdown text and the check on a click both read CooldownLeft, so they follow the same
 * source.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Rivals;

/// <summary>The stone in Herongate lists victories after challenges. Players can praise them, and watch a cutscene of each.</summary>
public sealed class SayGoodPanel : PanelLogic
{
    /// <summary>
    /// Without a role this is 0, which counts as ready to praise.
    /// </summary>
    private static float CooldownLeft => ObjectManager.mRole?.Get<Skills>().skillCDData.GetSkillCd(Challenges.PraiseCooldownId) ?? 0;

    protected override void OnInit()
    {
        CreateRowPool<VictoryRow>(Need("InfoPrefab"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Help", () => Need("CloseHelp").Active = true);
        BindButton("CloseHelp", () => Need("CloseHelp").Active = false);
        // The text holds a line break as a backslash and an n, which are turned into a real one
        // here.
        BindText("Desc", TextManager.GetUIString("SayGoodPanel_Desc").Replace("\\n", "\n"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Challenges>().ListReceived.Add(this, InitScroll);
        role.Get<Skills>().skillCDData.Changed.Add(this, _ => ShowCD());
        // The listener above only hears later changes, so the current state is shown once by hand.
        ShowCD();
        // Comes after the listener is added, so that the answer finds it.
        Challenges.RequestList();
    }

    private void InitScroll(List<ArenaListInfo> victories)
    {
        Need("EmptyImg").Active = victories.Count == 0;
        ShowRowsFromStart<VictoryRow>(Need<RecyclingList>("ScrollView"), victories.Count,
            (row, index) => row.Show(victories[index], SayGood, Watch));
    }

    /// <summary>
    /// A cooldown that has already passed may be negative and is raised to 0, which selects the
    /// text for being ready.
    /// </summary>
    private void ShowCD() => CountDown.Start(
        Need<Text>("CDText"), Math.Max(0, CooldownLeft), static left => left > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("EnemyChallengePanel_CD"), UtilTools.TimeFormat(left))
            : TextManager.GetUIString("SayGoodPanel_Now"));

    private static void SayGood(ArenaListInfo victory)
    {
        if (CooldownLeft > 0)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("sys_info_revenge_arena_failed4"), true);
        else
            Challenges.SayGood(victory.ID);
    }

    private void Watch(ArenaListInfo victory)
    {
        // The setting must have exactly two parts: with "101:102", nation 1 sees 101 and others
        // see 102. Without a role or with another format, nothing happens and the window stays
        // open.
        if (ObjectManager.mRole is not { } role || Challenges.RevengeArenaConfig?.BeHeadCG.Split(':') is not [var first, var other])
            return;
        role.Get<CutsceneGuest>().beHeadModel = victory.eRoleModel;
        HideSelf();
        SequenceControl.StarCG(CGMode.LocalCG, UtilTools.IntParse(role.Nation == 1 ? first : other));
    }
}

[Layout("SayGoodPanel/InfoPrefab")]
public sealed class VictoryRow : SubPanelLogic
{
    public void Show(ArenaListInfo victory, Action<ArenaListInfo> praise, Action<ArenaListInfo> watch)
    {
        Open();
        // Players choose their names, so markup in them is escaped and shows as plain text.
        Need<Text>("MyName").Content = Text.Escape(victory.mName);
        Need<Text>("EnemyName").Content = Text.Escape(victory.eName);
        BindText("MyLevel", $"{victory.mLevel}");
        BindText("EnemyLevel", $"{victory.eLevel}");
        BindText("SayGoodCount", $"{victory.sayGoodCount}");
        Need<UISprite>("MyHead").spriteName = UtilTools.GetSpriteName(victory.mJob, victory.mGender);
        Need<UISprite>("EnemyHead").spriteName = UtilTools.GetSpriteName(victory.eJob, victory.eGender);
        BindButton(Need<Button>("SayGoodBtn"), () => praise(victory), isClear: true);
        BindButton(Need<Button>("WatchBtn"), () => watch(victory), isClear: true);
    }
}
