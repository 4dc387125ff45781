/*
 * Turns the main window into the one for the great fight while that mode lasts. Enter hides the
 * usual parts, shows the battle's own, subscribes to GuildFight and to two role properties, and
 * finally asks the server for the whole state, which then arrives through these listeners. Kills
 * and points become short messages in _messages, which OnFrame clears as they expire and Exit
 * clears at once. Orders, the chosen aura and the state query go out through GuildFight's static
 * methods.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The main window in the great fight: the scores, the role's auras, and orders for the soldiers.</summary>
public sealed class GuildFightingPanel() : ModeBlock(MainMode.GuildFight)
{
    private const int AuraSlots = 4;
    private const int MaxMessages = 5;
    private const float MessageSeconds = 5;

    [NodeName]
    private static readonly string[] s_hidden = ["map", "HideRightTop", "HideTop", "ride", "SelectPlayer", "LeftCenterPanelTweenNode"];

    private NodeCopies? _offers;
    private NodeCopies? _held;
    /// <summary>
    /// Oldest first. This block owns the messages and must dispose each one that it takes out.
    /// </summary>
    private readonly List<APromptObject> _messages = [];

    private BattleBoard Board => Node.GetComponent<BattleBoard>()!;

    protected internal override void OnInit()
    {
        _offers = new(Need("GloryAuraOffer"));
        _held = new(Need("GloryAuraHeld"));
        BindButton(Need<Button>("GCFTower"), GoToTower);
        BindButton(Need<Button>("GCFOrderAttack"), static () => GuildFight.OnLogicSendBattleOrder("GCF_Attack"), coolTime: 3);
        BindButton(Need<Button>("GCFOrderBack"), static () => GuildFight.OnLogicSendBattleOrder("GCF_Back"), coolTime: 3);
    }

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        var fight = role.Get<GuildFight>();
        Hide([.. s_hidden.Select(Need)]);
        HideNotices();
        Show(Need("Battle"), Need("GuildFight"));
        Board.Begin(role, fight, "GCF_Help", "GCF_Leave");
        // The choice and the revival time may still be visible from an earlier fight, so both
        // start hidden.
        Need("GloryAuraChoice").Active = Need("GCFRevive").Active = false;
        // The listeners below only report changes, so the scores known so far are drawn here.
        ShowScores(fight);
        fight.GCFPlayerInfoCallBack.Add(this, _ => ShowScores(fight));
        fight.GCFCampInfoCallBack.Add(this, _ => ShowScores(fight));
        fight.gloryAuraChooseCallBack.Add(this, OnGloryAuraChooseCallBack);
        fight.ReviveTime.Add(this, ShowDeadTimeDown);
        fight.Beaten.Add(this, ShowKill);
        fight.Scored.Add(this,
            points => ShowMessage(new CrossScoreAndExpPromptObject(Need("GCFRemark"), MessageSeconds), "GCF_Points", points));
        Observe(role, ObjPropDefine.PropGVGGloryAura, () => ShowHeld(role));
        // The position can change during the fight, and the order buttons have to follow it.
        Observe(role, ObjPropDefine.PropGuildPosition,
            () => Need("GCFOrderAttack").Active = Need("GCFOrderBack").Active = role.Get<GuildMatch>().IsOfficer);
        // Comes last, so that the listeners are in place when the answer arrives.
        GuildFight.OnLogicQueryCrossFightAllInfo();
    }

    protected override void Exit()
    {
        Board.End();
        CountDown.Stop(Need<Text>("GCFRevive"));
        _messages.ForEach(static message => message.Dispose());
        _messages.Clear();
    }

    /// <summary>
    /// The predicate also does the work: Remove tells whether a message is over, and a finished one
    /// is disposed just before it leaves the list.
    /// </summary>
    protected override void OnFrame() => _messages.RemoveAll(static message =>
    {
        bool isOver = message.Remove();
        if (isOver)
            message.Dispose();
        return isOver;
    });

    /// <summary>
    /// The number of the kill type is part of the text key, so each type needs its own text: type 2
    /// would use GCF_Kill2.
    /// </summary>
    private void ShowKill(CrossKillPrompt kill) => ShowMessage(new CrossBuildingPrompt(Need("GCFRemark"), MessageSeconds),
        $"GCF_Kill{(int)kill.type}", NameOf(kill.killObject), NameOf(kill.killedObject));

    /// <summary>
    /// Players' names are free text and are escaped; other objects carry a key to look up, and an
    /// unknown one gives an empty name. Camp 1 is red and any other blue, whichever side the player
    /// is on.
    /// </summary>
    private static string NameOf(CrossKillPromptObject fighter)
    {
        string name = fighter.type == GCFObjTypes.GVG_OBJ_TYPE_PLAYER
            ? Text.Escape(fighter.name)
            : TextManager.GetNameString(fighter.name) ?? "";
        return fighter.camp == 1 ? LabelTool.BattleRed(name) : LabelTool.BattleBlue(name);
    }

    private void ShowMessage(CrossTextPrompt message, string key, params object?[] values)
    {
        message.Set(UtilTools.FormatWith(TextManager.GetUIString(key), values), default, default);
        _messages.Add(message);
        // A sixth message makes the count 6, above the limit of 5, so the oldest goes at once,
        // even if its time isn't over.
        if (_messages.Count <= MaxMessages)
            return;
        _messages[0].Dispose();
        _messages.RemoveAt(0);
    }

    /// <summary>Walks to the enemy's nearest tower or hall and fights there.</summary>
    private static void GoToTower()
    {
        if (Role?.Get<GuildFight>() is not { } fight)
            return;
        // During the preparation the player only gets a hint. Later, without a position in Front,
        // the click does nothing.
        if (fight.battleState == Data.Protocol.MessageDefine.BattleState.BATTLE_STATE_PREPARE)
            ShowTipText("CampBattle_PathTip");
        else if (fight.Front is { } position)
            Walks.PathFinding(position, fights: true, BattleBase.BuildingDistance);
    }

    private void ShowScores(GuildFight fight)
    {
        Need<Text>("GCFOwnSide").Content = $"{fight.SideScores.Own}";
        Need<Text>("GCFOtherSide").Content = $"{fight.SideScores.Other}";
        BindTextFormat(Need<Text>("GCFOwn"), "GuildFight_Own", fight.PlayerScore.Kills, fight.PlayerScore.Deaths);
    }

    /// <summary>
    /// Ids without a template are dropped, and if none remain the choice stays hidden. A click
    /// sends the aura and closes the choice without waiting for the server; the held row changes
    /// only with the role's property.
    /// </summary>
    private void OnGloryAuraChooseCallBack(List<string> offered)
    {
        List<GloryAuraConfigTpl> auras = [.. offered
            .Select(static id => TemplateManager.GetTemplateData<GloryAuraConfigData>()?.GetGloryAura(id)).OfType<GloryAuraConfigTpl>()];
        Need("GloryAuraChoice").Active = auras.Count > 0;
        _offers!.Show(auras, (cell, aura) =>
        {
            GloryAuras.Fill(cell, aura);
            BindButton(cell.GetComponent<Button>(), () =>
            {
                GuildFight.OnLogicChooseGloryAura(aura.ID);
                Need("GloryAuraChoice").Active = false;
            });
        });
    }

    /// <summary>
    /// Fills all four slots, whatever the number of auras. With "aura_attack_1" alone, slot 0 looks
    /// up that aura, while slots 1 to 3 have no id; a slot without an aura shows the lock icon, and
    /// its click does nothing.
    /// </summary>
    private void ShowHeld(CRoleObject role)
    {
        string[] held = role.TextOf(ObjPropDefine.PropGVGGloryAura).Split(',', StringSplitOptions.RemoveEmptyEntries);
        _held!.Show([.. Enumerable.Range(0, AuraSlots)], (cell, index) =>
        {
            var aura = TemplateManager.GetTemplateData<GloryAuraConfigData>()?.GetGloryAura(held.ElementAtOrDefault(index));
            cell.Find("Icon")!.GetComponent<UISprite>()!.spriteName = aura?.Path ?? "lock";
            BindButton(cell.GetComponent<Button>(), () =>
            {
                if (aura != null)
                    SystemText.ShowNoneSystemText($"{TextManager.GetUIString(aura.Name)}: {TextManager.GetUIString(aura.Desc)}");
            });
        });
    }

    /// <summary>
    /// A time of 0 or less hides the text immediately; otherwise it counts down and hides itself at
    /// the end.
    /// </summary>
    private void ShowDeadTimeDown(int seconds)
    {
        Need("GCFRevive").Active = seconds > 0;
        if (seconds > 0)
            CountDown.Start(Need<Text>("GCFRevive"),
                seconds, static left => UtilTools.FormatWith(TextManager.GetUIString("GuildFight_Revive"), left),
                () => Need("GCFRevive").Active = false);
    }
}
