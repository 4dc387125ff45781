/*
 * Opens the main window on sample data in four states: plain, with an open drawer, with the exit
 * button, and in a hard fight. The base stage enters a sample role, sets its properties, creates
 * the window and then writes texts, map and chat straight into the nodes. The other stages call
 * base.Open first, because the window and the role exist only after it, and then change what is
 * already open.
 */
using Orrin.Client.Combat;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Client.MainView;

/// <summary>The main window of a role of medium level, with all functions unlocked.</summary>
public class PlayerMainPanelStage : PanelStage
{
    /// <summary>Texts that features would set.</summary>
    private static readonly (string Name, string Text)[] s_texts =
    [
        ("nationName", "Willow Ford"), ("coordinate", "124, 84"),
        ("MainTask/TypeText", "Story"),
        ("MainTask/MainText", "<color=#E3C88F>The ferryman's oath</color>\nAsk Old Shen about the red lantern"),
        ("RewardTask/TypeText", "Bounty"), ("RewardTask/MainText", "Drive the wolves from the pass 3/8"),
    ];

    /// <summary>
    /// Health comes to 18,420 / 22,600, about 0.82 of its bar, and experience to 630 / 1000, or
    /// 0.63.
    /// </summary>
    private static readonly (string Property, long Value)[] s_healthAndExperience =
    [
        (ObjPropDefine.PropHP, 18_420), (ObjPropDefine.PropMaxHP, 22_600), (ObjPropDefine.PropPlayerExp, 630),
        (ObjPropDefine.PropPlayerUpgradeExp, 1000),
    ];

    /// <summary>
    /// Built anew on each read, so LabelTool is called when Fill runs and not when the class is
    /// initialised.
    /// </summary>
    private static string[] ChatLines =>
    [
        LabelTool.YellowString("World") + " Sun Yue: Who joins us at the Jade Gate tonight?",
        LabelTool.GreenString("Guild") + " Mo Chen: The wine is warm, come to the hall.",
        "You have received 3 spirit herbs.",
    ];

    /// <summary>
    /// Looks the window up on each use and only silences the compiler about null, so it must not be
    /// used before CreatePanel.
    /// </summary>
    protected static PlayerMainPanel Panel => UIManager.GetPanelScript<PlayerMainPanel>()!;

    protected override void Open()
    {
        var role = SampleRole.Enter();
        foreach (var (property, value) in s_healthAndExperience)
            role.mDataObject!.SetPropInt64(property, value);
        role.mDataObject!.SetPropInt(ObjPropDefine.PropBattleAbility, 128_460);
        role.mDataObject!.SetPropInt(ObjPropDefine.PropTeamID, 0);
        // The role already has its properties here, so the blocks of the window find them on their
        // first read.
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        Panel.OnRoleEnter();
        Panel.Reset();
        Panel.ShowDevice(true);
        // Comes last, so that the calls above can't write over the sample texts.
        Fill();
    }

    private static Node Get(string name) => Panel.Node.FindChild(name)!;

    private static T Get<T>(string name) where T : Component => Get(name).GetComponent<T>()!;

    private static void Fill()
    {
        List<OpacityGroup> opacities = [];
        Panel.Node.GetComponentsBelow(opacities);
        opacities.ForEach(static opacity => (opacity.Opacity, opacity.Touchable) = (1, true));
        foreach (var (name, text) in s_texts)
            Get<Text>(name).Content = text;
        Get("MainTask").Active = Get("RewardTask").Active = true;
        // The callback finds the map through Panel, so the window must still exist when loading
        // ends. If the first loaded object isn't a material, the map is shown with none.
        ResourceManagerEx.LoadRes(ResourceDefine.MapTexPath + "Regionmap/", "3011", static loaded =>
        {
            RawImage map = Get<RawImage>("testMap");
            (map.Material, map.Node.Active) = (loaded[0] as Material, true);
            map.Node.Area!.AnchoredPosition = new(-155, -105);
        }, LoadedWeight.Low, TYPERES.ETE_MAT);
        foreach (string line in ChatLines)
        {
            // Each line gets its own copy of the template row, activated below whatever the
            // template's own state is.
            Node row = Get("ChatItem").Copy(Get("ChatItemParent"));
            row.Active = true;
            row.GetComponent<TextPic>()!.Content = line;
        }
    }
}

/// <summary>The main window with an open drawer.</summary>
public sealed class FunctionsStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        Panel.SetFunctionState(true);
    }
}

/// <summary>The exit button, with ten minutes remaining.</summary>
public sealed class WayOutStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        // The time is in seconds, 600 for ten minutes, and the action does nothing.
        PlayerMainPanel.Get<WayOut>()!.Begin(this, 600, static () => { }, "TeamPanel_ExitTeam");
    }
}

/// <summary>A hard fight in a team of three, with several buffs, little health and a selected player.</summary>
public sealed class HardFightStage : PlayerMainPanelStage
{
    private static readonly (string Buff, int Seconds)[] s_buffs = [("buff_firm", 540), ("buff_moon", 11), ("buff_bleed", 4)];

    private static readonly (string Name, int Career, int Sex, long HP, bool Leads)[] s_team =
        [("Wei Lan", 3, 2, 3000, false), ("Mo Chen", 1, 1, 21_000, true), ("Sun Yue", 2, 2, 9000, false)];

    protected override void Open()
    {
        // Sets the game's time from this machine's UTC clock before anything opens, so that the
        // window never runs on an uncorrected time.
        UtilTools.CorrectLocalTime(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), 0);
        base.Open();
        var role = ObjectManager.mRole!;
        // Replaces the 18,420 from the base stage: 3000 / 22,600 is about 0.13 of full health.
        role.mDataObject!.SetPropInt64(ObjPropDefine.PropHP, 3000);
        int slot = 0;
        // Slots count from 1 because of the pre-increment, and the lifetime is given in
        // milliseconds, so 11 seconds become 11,000.
        foreach (var (buff, seconds) in s_buffs)
            SampleServer.AddItem<BufferDataView>(++slot, ("Config", buff), ("LifeTime", seconds * 1000), ("AddTime", 0L));
        foreach (var (name, career, sex, hp, leads) in s_team)
            SampleServer.AddRow(DataViewRecordNameDefine.TeamRecordName, name, name, 44, 1, career, sex, 90_000, 0L, leads ? 1 : 0, "",
                Scene.GameSceneManager.sceneID, "", hp,
                "Willow Hall", 22_000L, 0, 0, 0, 1, 0f, 0f, 0, 0);
        // The base stage set the team to 0. The ID changes only after the members' rows exist, so
        // whatever reacts to it finds them.
        role.mDataObject!.SetPropInt(ObjPropDefine.PropTeamID, 7);
        Panel.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.Team]();
        var other = SampleServer.AddPlayer("22", default);
        other.Name = "Bren Ashdown";
        PlayerMainPanel.Get<SelectionBlock>()!.ShowSelectUI([other]);
    }
}
