/*
 * Fills one pooled name plate for a character: title, guild, nation, VIP icon, quest marks and
 * health bar. The part nodes are looked up once per plate in OnInit, and OnOpen then hides
 * leftovers of the last owner and runs the matching table lines through Bind, which draws a line
 * at once and again on each change of its property. Health and quest stage have no subscription;
 * UpdateUI polls them. OnClose must remove what was bound, because the same plate is opened again
 * for another object.
 */
using System.Globalization;
using Orrin.Client.Features.Achievements;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>
/// The plate of players and some NPCs. Most lines follow a property of the object. The table in <see cref="OnInit"/> lists these properties
/// and the objects to which they apply.
/// </summary>
[Layout("PlayerHeadPanel/PlayerName")]
public sealed class PlayerHeadInfoItem : HeadInfoItem
{
    private const int King = 1;
    /// <summary>
    /// The title ribbon is as wide as its text plus the padding, but not below the minimum: text of
    /// 100 gives 150, text of 200 gives 236.
    /// </summary>
    private const float MinRibbonWidth = 150, RibbonPadding = 36;

    /// <summary>Parts that are hidden by default.</summary>
    private static readonly string[] s_parts =
    [
        "Title", "GuildText", "FrontierTScoreText", "EscortRatioNum", "GuildDrinkBuff", "WorshipTitle", "StealInfo", "Nation1",
        "Nation2", "Plead", "Insult", "Vip", "CanAcceptTask", "DoingTask", "CanSubmitTask", "WorkState", "catch", "reward", "Protected",
        "InteractiveAction", "RSlider", "GSlider",
    ];

    /// <summary>
    /// A part that the layout lacks is stored as null, so FindPart answers null for it without
    /// searching again.
    /// </summary>
    private readonly Dictionary<string, Node?> _parts = [];
    /// <summary>
    /// The object is kept with each entry because it isn't always the plate's own: street actions
    /// listen to the player's role. The delegate is kept because removal needs the same instance
    /// that was added.
    /// </summary>
    private readonly List<(CGameObject Object, string Property, Action<CGameObject> Line)> _bound = [];
    private (string Property, Func<CGameObject, bool> Fits, Action<IGameSceneObject?> Line)[] _lines = [];
    private Slider? _slider;
    /// <summary>
    /// The stage that the quest marks show now. ShowTask compares against it, and any stage but
    /// NOTASK also makes the plate important.
    /// </summary>
    private TaskStages _task = TaskStages.TASK_STAGE_NOTASK;

    /// <summary>
    /// The panel hides plates by kind and reads this right after Open, so it depends on the object
    /// being set by then.
    /// </summary>
    internal override PlayerHeadPanel.HeadInfoType Kind =>
        obj is CRoleObject ? PlayerHeadPanel.HeadInfoType.MainRole : PlayerHeadPanel.HeadInfoType.Player;

    private protected override bool IsImportant => base.IsImportant || _task != TaskStages.TASK_STAGE_NOTASK;

    public override void UpdateUI(Camera mainCamera, Canvas canvas)
    {
        base.UpdateUI(mainCamera, canvas);
        if (obj == null)
            return;
        // Health is read only while the bar is visible, so a bar that has just been activated gets
        // its value in the next update.
        if (_slider != null && _slider.Node.Active)
            _slider.Value = HealthShareOf(obj);
        ShowTask();
    }

    /// <summary>Chooses the colour of the health bar. Some NPCs show it from the start.</summary>
    public void SetSlider()
    {
        if (obj == null)
            return;
        // The old bar must be hidden before the field changes. If the object turns from friend to
        // enemy, the green bar would otherwise stay visible beside the red one.
        SetHPActive(false);
        _slider = FindPart(IsEnemy(obj) ? "RSlider" : "GSlider").OrNull()?.GetComponent<Slider>();
        SetHPActive(CNpcObject.bConvoyNpc(obj) || CNpcObject.bSecretNpc(obj));
    }

    public void SetHPActive(bool active) => BindActive(_slider, active);

    /// <summary>
    /// Shows a bonus of the guild's feast; a negative one hides it. The type is 0 for the dancers' bonus, and 1 for that of the feast's
    /// level.
    /// </summary>
    public void SetGuildDrinkState(int state, int type)
    {
        var part = FindPart("GuildDrinkBuff");
        // Zero is still a bonus and is shown; only values below zero hide the part.
        Show("GuildDrinkBuff", state >= 0);
        if (part == null || state < 0)
            return;
        // The first two children are the pictures of the two types: type 1 turns child 0 off and
        // child 1 on.
        for (int i = 0; i < 2 && i < part.ChildCount; i++)
            part.GetChild(i).Active = i == type;
        SetText(part, "RatioNum", UtilTools.FormatWith(TextManager.GetUIString("PlayerHeadPanel_GuildDrinkkBuff"), state));
    }

    /// <summary>Shows the object's social action.</summary>
    public void InteractiveActionShow(string actionName, bool show)
    {
        Show("InteractiveAction", show);
        if (show)
            SetSprite("InteractiveAction", actionName);
    }

    /// <summary>The health as a share of the maximum; 1 while it is unknown.</summary>
    internal static float HealthShareOf(CGameObject obj) => obj.mMaxHP is -1 or 0 ? 1 : (float)obj.mHp / obj.mMaxHP;

    protected override void OnInit()
    {
        base.OnInit();
        foreach (string name in s_parts)
            _parts[name] = Node.FindChild(name);
        // A line with several inputs has a row for each of them and reads them all on each call,
        // so the order of the rows doesn't matter to it. To make a line follow a further property,
        // add a row here.
        _lines =
        [
            (ObjPropDefine.PropPeerageLevel, IsPerson, ShowTitle),
            (ObjPropDefine.PropCurTitle, IsPerson, ShowTitle),
            (ObjPropDefine.PropGuildName, IsPerson, ShowGuild),
            (ObjPropDefine.PropNation, ShowsNation, ShowNation),
            (ObjPropDefine.PropLevel, IsPerson, ShowProtection),
            (ObjPropDefine.AvoidPVP, IsPerson, ShowProtection),
            (ObjPropDefine.PropVipLevel, _ => true, data => ShowVip(IntOf(data, ObjPropDefine.PropVipLevel))),
            (ObjPropDefine.WantedTarget, IsRole, ShowOutlaw),
            (ObjPropDefine.ChaseState, IsRole, ShowOutlaw),
            (ObjPropDefine.CrimeState, IsRole, _ => SetName()),
            (ObjPropDefine.AsuraScore, _ => true, ShowScore),
            (ObjPropDefine.PropInccReward, CNpcObject.bConvoyNpc, ShowAward),
            (ObjPropDefine.PropPrisName, CNpcObject.bConvoyNpc, _ => SetName()),
            (ObjPropDefine.PropWorshipValue, CNpcObject.bWorshipNpc, ShowWorship),
            (ObjPropDefine.PropWorshipType, CNpcObject.bWorshipNpc, ShowWorship),
        ];
    }

    protected override void OnOpen(params object?[] args)
    {
        base.OnOpen(args);
        // The plate may still show the parts of its previous owner. This has to come before the
        // table, whose lines turn on what the new owner needs.
        foreach (string name in s_parts)
            Show(name, false);
        // Matches the quest marks that were just hidden. With the old stage left here, ShowTask
        // would see no change for a new owner in the same stage and show no mark.
        _task = TaskStages.TASK_STAGE_NOTASK;
        // Worship NPCs have their name in the WorshipTitle block instead, where ShowWorship writes
        // it.
        BindActive(GetText("NameText"), !CNpcObject.bWorshipNpc(obj));
        if (obj == null)
            return;
        foreach (var (property, appliesTo, line) in _lines)
            if (appliesTo(obj))
                Bind(obj, property, line);
        BindStreetActions(obj);
        Show("WorkState", CNpcObject.bWorkNpc(obj));
        Show("WorshipTitle", CNpcObject.bWorshipNpc(obj));
        // Runs after the table because the VIP row fits all objects and would overwrite the level
        // that is set here.
        if (CNpcObject.bCustomNpc(obj))
            ShowAsPlayer((CNpcObject)obj);
        if (obj is CNpcObject && ObjectManager.mRole?.Get<QuestLog>() is { } quests)
        {
            // The event reports later changes; the direct call below sets the state for the
            // current target.
            quests.OnStealTargetChange.Add(this, ShowStealing);
            ShowStealing(quests.stealTarget);
        }
        SetSlider();
    }

    protected override void OnClose()
    {
        // Removes each line from the object it was bound to, so that changes of a former owner
        // can't redraw a plate that now belongs to another.
        foreach (var (bound, property, line) in _bound)
            bound.Changes(property).Remove(line);
        _bound.Clear();
        ObjectManager.mRole?.Get<QuestLog>().OnStealTargetChange.Remove(ShowStealing);
        _slider = null;
        base.OnClose();
    }

    private static bool IsRole(CGameObject obj) => obj is CRoleObject or CPlayerObject;

    /// <summary>
    /// Battle NPCs count as persons and get title, guild and protection like players, but not the
    /// wanted and chase marks.
    /// </summary>
    private static bool IsPerson(CGameObject obj) => IsRole(obj) || CNpcObject.bBattleNpc(obj);

    /// <summary>
    /// An object without NPC data yields null, which matches none of the excluded scripts, so
    /// players show their nation.
    /// </summary>
    private static bool ShowsNation(CGameObject obj) => CNpcObject.CObjAsCNpc(obj)?.mNpcInfo?.Script
        is not (ObjPropDefine.ScriptConvoyNpc or ObjPropDefine.ScriptPetNpc or ObjPropDefine.ScriptCustomNpc
            or "GuideNationBattleAIReviveNpc");

    private void Bind(CGameObject owner, string property, Action<IGameSceneObject?> line)
    {
        // The data object is fetched on each call and not captured once. It is the data of the
        // bound owner, which may differ from the plate's object.
        Action<CGameObject> read = it => line(it.mDataObject);
        _bound.Add((owner, property, read));
        owner.Changes(property).Add(this, read);
        read(owner);
    }

    /// <summary>Offers to plead for a street NPC, or to insult one of the other nation, until the player has reached the limit.</summary>
    private void BindStreetActions(CGameObject npc)
    {
        if (!CNpcObject.bCheckShowStreet(npc) || ((CNpcObject)npc).workState != 0 || ObjectManager.mRole is not { } role)
            return;
        var (part, property, limit) = npc.Nation == role.Nation
            ? ("Plead", ObjPropDefine.PropPleadNum, "PleadNumMax") : ("Insult", ObjPropDefine.PropInsultNum, "PleadInsultNumMax");
        // The counter belongs to the role, so one change updates the plates of all street NPCs
        // bound to it.
        Bind(role, property, data => Show(part, IntOf(data, property) != GameConfigManager.GetIntVal(limit)));
    }

    /// <summary>An earned title is shown instead of the rank's name.</summary>
    private void ShowTitle(IGameSceneObject? data)
    {
        // Rank 0 means no rank name; numbers outside the range are moved to its nearest end.
        int rank = Math.Clamp(IntOf(data, ObjPropDefine.PropPeerageLevel), 0, Peerage.rankMaxCnt);
        var title = TemplateManager.GetTemplateData<TitleListData>()?.Find(IntOf(data, ObjPropDefine.PropCurTitle));
        string? rankName = rank > 0 ? Peerage.GetRankName(obj, rank) : null;
        bool isPicture = title is { hasImageName: not 0 };
        Show("Title", title != null || rankName != null);
        Show("imgNameTitle", isPicture);
        Show("TitleName", !isPicture);
        if (isPicture)
            SetSprite("imgNameTitle", title!.imageName);
        else
            SetText(Node, "TitleName",
                title != null ? TextManager.GetUIString(title.nameText) : TextManager.GetNameString(TextManager.GetNameString(rankName)));
        // The background follows the rank even under an earned text title. A picture title, or
        // rank 0, has none.
        string background = isPicture || rankName == null ? "" : Peerage.GetRankBack(obj, rank) ?? "";
        Show("TitleBg", background.Length > 0);
        if (background.Length > 0)
            SetSprite("TitleBg", background);

        // The ribbon grows with the title.
        var text = Node.FindBelow("TitleName")!.GetComponent<Text>()!;
        // Measured after the text was set above. Unlike other parts, TitleName and Title must
        // exist in the layout, or this throws.
        Area ribbon = Node.FindBelow("Title")!.Area!;
        ribbon.SizeOffset = ribbon.SizeOffset with { X = Math.Max(MinRibbonWidth, text.PreferredWidth + RibbonPadding) };
    }

    private void ShowGuild(IGameSceneObject? data)
    {
        // The scene is only checked when this line runs, that is on opening and when the guild's
        // name changes.
        string guild = data == null || obj == null || !IsPerson(obj) || GameSceneManager.bStationScene ? ""
            : TextOf(data, ObjPropDefine.PropGuildName);
        Show("GuildText", guild.Length > 0);
        SetText(Node, "GuildText", Text.Escape(guild));
    }

    private void ShowNation(IGameSceneObject? data) => ShowNation(IntOf(data, ObjPropDefine.PropNation));

    private void ShowNation(int nation)
    {
        Show("Nation1", nation == 1);
        Show("Nation2", nation == 2);
    }

    /// <summary>
    /// The level limit is inclusive: with a limit of 30, level 30 is protected and level 31 only
    /// with AvoidPVP set to 1. In the arena the mark stays hidden.
    /// </summary>
    private void ShowProtection(IGameSceneObject? data) => Show("Protected", GameSceneManager.GetSceneMode() != SceneMode.Arena
        && (IntOf(data, ObjPropDefine.PropLevel) <= GameConfigManager.GetIntVal("NewPlayerProtectLv")
            || IntOf(data, ObjPropDefine.AvoidPVP) == 1));

    private void ShowVip(int level)
    {
        level = CGameObject.GetClientVip(level);
        Show("Vip", level != 0);
        if (level != 0)
            SetSprite("Vip", UtilTools.GetVipIconName(level));
    }

    private void ShowOutlaw(IGameSceneObject? data)
    {
        // Wanted wins over chased: with both set, only the reward mark is shown.
        bool isWanted = IntOf(data, ObjPropDefine.WantedTarget) == 1;
        Show("reward", isWanted);
        Show("catch", !isWanted && IntOf(data, ObjPropDefine.ChaseState) == 1);
    }

    private void ShowScore(IGameSceneObject? data)
    {
        // NPCs take the score from their table row and show it only above 0; players take it from
        // the property and also show 0.
        int score = obj is CNpcObject npc ? npc.mNpcInfo?.FrontierScore ?? 0 : IntOf(data, ObjPropDefine.AsuraScore);
        Show("FrontierTScoreText", GameSceneManager.GetSceneMode() == SceneMode.AsuraBattle && (score > 0 || obj is not CNpcObject));
        SetText(Node, "FrontierTScoreText", score.ToString(CultureInfo.InvariantCulture));
    }

    private void ShowAward(IGameSceneObject? data)
    {
        float share = data?.QueryPropFloat(ObjPropDefine.PropInccReward, out float value) == true ? value : 0;
        Show("EscortRatioNum", share != 0);
        // Seven digits hide the rounding error of the float: 0.15 times 100 is 15.000001, but is
        // written as 15%.
        SetText(Node, "EscortRatioNum", (share * 100).ToString("G7", CultureInfo.InvariantCulture) + "%");
    }

    private void ShowWorship(IGameSceneObject? data)
    {
        if (obj is not CNpcObject npc || FindPart("WorshipTitle") is not { } block)
            return;
        // The king's text depends on the nation, so nation 2 uses the key WorshipType_King2. Other
        // types use the NPC's own type as the key.
        string rank = IntOf(data, ObjPropDefine.PropWorshipType) == King ? $"WorshipType_King{npc.Nation}" : $"{npc.worshipType}";
        SetText(block, "rankName", TextManager.GetUIString(rank));
        SetText(block, "playerName", Text.Escape(npc.Name));
        SetText(block, "worshipNum",
            UtilTools.FormatWith(TextManager.GetUIString("WorshipPanel_Desc01"), IntOf(data, ObjPropDefine.PropWorshipValue)));
    }

    /// <summary>Some NPCs pretend to be players; some of them get a random nation.</summary>
    private void ShowAsPlayer(CNpcObject npc)
    {
        // The upper bound is exclusive, so this gives 1 or 2. It is drawn on each opening, so the
        // nation can change when the plate is added again.
        ShowNation(npc.mNpcInfo!.Resource.Contains("Nation") ? Random.Shared.Next(1, 3) : npc.mNpcInfo.Nation);
        ShowVip(npc.vipLevel);
        ShowTitle(npc.mDataObject);
        Show("Protected", true);
    }

    /// <summary>
    /// Compares row ids, so all NPCs made from the same row are marked together.
    /// </summary>
    private void ShowStealing(string target) => Show("StealInfo", obj is CNpcObject { mNpcInfo: { } row } && target == row.ID);

    private void ShowTask()
    {
        // Objects without a known quest state fall back to this, which clears marks that were
        // shown before.
        var task = TaskStages.TASK_STAGE_NOTASK;
        if (obj is CNpcObject { mNpcInfo: { } row }
            && ObjectManager.mRole?.Get<QuestLog>().npcsHeadState.TryGetValue(row.ID, out var known) == true)
            task = known;
        if (task == _task)
            return;
        _task = task;
        Show("CanAcceptTask", task == TaskStages.TASK_STAGE_LOCK);
        Show("DoingTask", task == TaskStages.TASK_STAGE_ACTIVE);
        Show("CanSubmitTask", task == TaskStages.TASK_STAGE_SUBMIT);
    }

    /// <summary>
    /// Names outside the list of default-hidden parts, such as TitleBg, are searched on each call.
    /// </summary>
    [LiveResult]
    private Node? FindPart(string name) => _parts.TryGetValue(name, out var part) ? part.OrNull() : Node.FindChild(name);

    private void Show(string name, bool isShown) => BindActive(FindPart(name), isShown);

    private void SetSprite(string name, string sprite) => BindUI(FindPart(name).OrNull()?.GetComponent<UISprite>(), sprite);

    /// <summary>
    /// Does nothing if the holder has no such text; null content clears it.
    /// </summary>
    private static void SetText(Node holder, string name, string? content)
    {
        if (holder.FindChild(name).OrNull()?.GetComponent<Text>() is { } text)
            text.Content = content ?? "";
    }
}
