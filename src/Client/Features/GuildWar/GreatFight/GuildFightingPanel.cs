using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The main window in the great fight: how both guilds stand, the auras that the role has and may choose, and orders for the soldiers.
/// </summary>
public sealed class GuildFightingPanel() : ModeBlock(MainMode.GuildFight)
{
    private const int AuraPlaces = 4;
    private const int MostRemarks = 5;
    private const float RemarkLasts = 5;

    [NodeName]
    private static readonly string[] s_hidden = ["map", "HideRightTop", "HideTop", "ride", "SelectPlayer", "LeftCenterPanelTweenNode"];

    private NodeCopies? _offers;
    private NodeCopies? _held;
    private readonly List<APromptObject> _remarks = [];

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
        HideNews();
        Show(Need("Battle"), Need("GuildFight"));
        Board.Begin(role, fight, "GCF_Help", "GCF_Leave");
        Need("GloryAuraChoice").Active = Need("GCFRevive").Active = false;
        ShowScores(fight);
        fight.GCFPlayerInfoCallBack.Add(this, _ => ShowScores(fight));
        fight.GCFCampInfoCallBack.Add(this, _ => ShowScores(fight));
        fight.gloryAuraChooseCallBack.Add(this, OnGloryAuraChooseCallBack);
        fight.ReviveTime.Add(this, ShowDeadTimeDown);
        fight.Beaten.Add(this, ShowBeaten);
        fight.Scored.Add(this, points => Remark(new CrossScoreAndExpPromptObject(Need("GCFRemark"), RemarkLasts), "GCF_Points", points));
        Follow(role, ObjPropDefine.PropGVGGloryAura, () => ShowHeld(role));
        Follow(role, ObjPropDefine.PropGuildPosition,
            () => Need("GCFOrderAttack").Active = Need("GCFOrderBack").Active = role.Get<GuildMatch>().IsOfficer);
        GuildFight.OnLogicQueryCrossFightAllInfo();
    }

    protected override void Exit()
    {
        Board.End();
        CountDown.Stop(Need<Text>("GCFRevive"));
        _remarks.ForEach(static one => one.Dispose());
        _remarks.Clear();
    }

    protected override void OnFrame() => _remarks.RemoveAll(static one =>
    {
        bool isOver = one.Remove();
        if (isOver)
            one.Dispose();
        return isOver;
    });

    private void ShowBeaten(CrossKillPrompt news) => Remark(new CrossBuildingPrompt(Need("GCFRemark"), RemarkLasts),
        $"GCF_Kill{(int)news.type}", NameOf(news.killObject), NameOf(news.killedObject));

    private static string NameOf(CrossKillPromptObject one)
    {
        string name = one.type == GCFObjTypes.GVG_OBJ_TYPE_PLAYER ? Text.Escape(one.name) : TextManager.GetNameString(one.name) ?? "";
        return one.camp == 1 ? LabelTool.BattleRed(name) : LabelTool.BattleBlue(name);
    }

    /// <summary>The newest stands last.</summary>
    private void Remark(CrossTextPrompt remark, string key, params object?[] values)
    {
        remark.Set(UtilTools.FormatWith(TextManager.GetUIString(key), values), default, default);
        _remarks.Add(remark);
        if (_remarks.Count <= MostRemarks)
            return;
        _remarks[0].Dispose();
        _remarks.RemoveAt(0);
    }

    /// <summary>Leads on to the enemy's nearest tower, or to his hall once that is nearer.</summary>
    private static void GoToTower()
    {
        if (Role?.Get<GuildFight>() is not { } fight)
            return;
        if (fight.battleState == Data.Protocol.MessageDefine.BattleState.BATTLE_STATE_PREPARE)
            Tell("CampBattle_PathTip");
        else if (fight.Front is { } place)
            Walks.PathFinding(place, fights: true, BattleBase.BeforeWalls);
    }

    private void ShowScores(GuildFight fight)
    {
        Need<Text>("GCFOwnSide").Content = $"{fight.Sides.Own}";
        Need<Text>("GCFOtherSide").Content = $"{fight.Sides.Other}";
        BindTextFormat(Need<Text>("GCFOwn"), "GuildFight_Own", fight.Deeds.Kills, fight.Deeds.Deaths);
    }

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

    /// <summary>Four places; those without an aura are locked. The mouse finds out what each does.</summary>
    private void ShowHeld(CRoleObject role)
    {
        string[] held = role.TextOf(ObjPropDefine.PropGVGGloryAura).Split(',', StringSplitOptions.RemoveEmptyEntries);
        _held!.Show([.. Enumerable.Range(0, AuraPlaces)], (cell, index) =>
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

    private void ShowDeadTimeDown(int seconds)
    {
        Need("GCFRevive").Active = seconds > 0;
        if (seconds > 0)
            CountDown.Start(Need<Text>("GCFRevive"),
                seconds, static left => UtilTools.FormatWith(TextManager.GetUIString("GuildFight_Revive"), left),
                () => Need("GCFRevive").Active = false);
    }
}
