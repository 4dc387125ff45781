/*
 * Chooses what a plate's name line says, its colour and size, and whether the quest marker shows.
 * SetName takes the object's own name or derives one from its type, lets ColorOf judge the object
 * against the player's role, and hands both to ShowName, which writes the text. OnOpen calls
 * SetName once obj is set, but goes straight to ShowName for cutscene actors, who have no object.
 * Colours are worked out only during a call, so a change of camp, guild or bounty shows after the
 * next SetName.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Team;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>The name and its colour.</summary>
public partial class HeadInfoItem
{
    // Keys of the texts that colour a name.
    private const string Hostile = "PlayerHeadText_1";
    private const string Neutral = "PlayerHeadText_2";
    private const string Own = "PlayerHeadText_3";
    private const string Protected = "PlayerHeadText_7";
    private const string HostileOutside = "PlayerHeadText_8";
    private const string Bounty = "PlayerHeadText_9";
    private const string Teammate = "PlayerHeadText_10";
    private const string Gray = "PlayerHeadText_11";

    /// <summary>In this scene, the colour of players' names tells outlaws, not enemies.</summary>
    private const int JailScene = 450;

    private const int Nationless = 10;
    private const float PetFontSize = 14;

    /// <summary>
    /// Type and script must both match. OffsetOf relies on this to raise the plate when it follows
    /// the builder's root node.
    /// </summary>
    private bool IsGuildBuilder =>
        obj is CNpcObject { mNpcInfo: { NpcType: (int)CNpcObject.NpcType.GuildOccupyNPC, Script: ObjPropDefine.ScriptBuilderNpc } };

    /// <summary>Updates the name, its colour and the quest marker.</summary>
    public void SetName()
    {
        // A cutscene plate has no object and keeps the name that OnOpen gave it.
        if (obj?.mDataObject is not { } data)
            return;
        string name = TextOf(data, ObjPropDefine.PropName);
        float size = _defaultFontSize;
        // A pet's name needs at least two parts split by commas, of which only the first, the
        // master, is used: "Ann,x" gives "Ann" plus the pet's configured name, in the smaller
        // size. Without a comma it is shown unchanged.
        if (name.Length == 0)
            name = NameByType(obj, data);
        else if (CNpcObject.bObjIsPet(obj) && name.Split(',') is [var master, _, ..])
            (name, size) = (UtilTools.FormatWith(TextManager.GetUIString("PlayerHeadPanel_RoleName"), master, NameOf(data)), PetFontSize);
        ShowName(name, ObjectManager.mRole is { } role ? ColorOf(obj, data, role) : Neutral, size);
        BindActive(_taskFlagImage, CNpcObject.CObjAsCNpc(obj)?.mNpcInfo is { } row && HasQuest(row.ID));
    }

    /// <summary>Whether the NPC offers a quest or waits for one to be handed in.</summary>
    private static bool HasQuest(string npc) =>
        ObjectManager.mRole?.Get<QuestLog>().npcsHeadState.GetValueOrDefault(npc, TaskStages.TASK_STAGE_NOTASK)
            is TaskStages.TASK_STAGE_LOCK or TaskStages.TASK_STAGE_SUBMIT
        || (TemplateManager.GetTemplateData<TaskAcceptData>()?.HasTemplate(npc) == true && TaskAcceptRecordData.CanAcceptedByNpcId(npc));

    /// <summary>
    /// Expects the raw name, since it is escaped here before it goes into the colour's format text.
    /// The size is set on each call, so a pet's small size doesn't stay for the next name.
    /// </summary>
    private void ShowName(string name, string color, float size)
    {
        if (_nameText == null)
            return;
        _nameText.FontSize = size;
        _nameText.Content = UtilTools.FormatWith(TextManager.GetSysString(color), Text.Escape(name));
    }

    /// <summary>
    /// Names an object whose own name is empty. A convoy without a prisoner gets its player's name
    /// directly before its own, and a builder gets the scene's guild, or no name if the scene has
    /// none.
    /// </summary>
    private static string NameByType(CGameObject obj, IGameSceneObject data)
    {
        if (CNpcObject.CObjAsCNpc(obj)?.mNpcInfo is not { } row)
            return NameOf(data);
        return row.Script switch
        {
            ObjPropDefine.ScriptGuildFlagNpc =>
                UtilTools.FormatWith(TextManager.GetNameString(row.ID), TextOf(data, ObjPropDefine.PropGuildName)),
            ObjPropDefine.ScriptConvoyNpc or ObjPropDefine.ScriptEscortNpc =>
                TextOf(data, ObjPropDefine.PropPrisName) is { Length: > 0 } prisoner
                    ? UtilTools.FormatWith(TextManager.GetString("EscortVan_Name"), prisoner)
                    : TextOf(data, ObjPropDefine.PropConvoyPlayer) + NameOf(data),
            ObjPropDefine.ScriptCustomNpc =>
                TemplateManager.GetTemplateData<RandomNameData>()?.RandomNameU(1, NameOf(data)) ?? NameOf(data),
            ObjPropDefine.ScriptBuilderNpc when row.NpcType == (int)CNpcObject.NpcType.GuildOccupyNPC =>
                GameSceneManager.mScene?.QueryPropString("OccupyGuild", out string guild) == true ? guild : "",
            _ => NameOf(data),
        };
    }

    private static string ColorOf(CGameObject obj, IGameSceneObject data, CRoleObject role) => obj switch
    {
        CRoleObject => obj.IsRedName ? Hostile : obj.IsGrayName ? Gray : Own,
        CPlayerObject player => ColorOfPlayer(player, role),
        CNpcObject { mNpcInfo: { } row } npc => ColorOfNpc(npc, row, data, role),
        _ => Neutral,
    };

    private static string ColorOfPlayer(CPlayerObject player, CRoleObject role)
    {
        // Protection is tested first, so a teammate of a low level gets the protected colour.
        string otherwise = IsProtected(player) ? Protected
            : role.Get<Teams>().teamMemberRecordData.HasKey(player.Name) ? Teammate
            : Neutral;
        if (CampManager.GetSceneType() == 0)
        {
            // The length test keeps two empty guild names from matching. Being hunted counts at
            // any time, the guild only in the night city.
            bool isTarget = player.Name == role.Get<Bounties>().chaseName
                || player.enemyGuildName.Length > 0 && player.enemyGuildName == role.mstrGuildName && GameSceneManager.bInNightCity();
            return isTarget ? Hostile : Outlaw() ?? otherwise;
        }

        // Outside the jail scene, red and gray names have no effect here; only the camp relation
        // counts.
        return (GameSceneManager.sceneID == JailScene ? Outlaw() : IsEnemy(player) ? Hostile : null) ?? otherwise;

        string? Outlaw() => player.IsGrayName ? Gray : player.IsRedName ? Hostile : null;
    }

    private static string ColorOfNpc(CNpcObject npc, NpcClientTpl row, IGameSceneObject data, CRoleObject role)
    {
        switch (row.Script)
        {
            case ObjPropDefine.ScriptConvoyNpc or ObjPropDefine.ScriptEscortNpc:
                return TextOf(data, ObjPropDefine.PropConvoyPlayer) is { Length: > 0 } escort && escort == role.Name ? Own : Neutral;
            // Nationless puppets fail this guard and reach the next case, which is neutral without
            // testing bounty or protection.
            case ObjPropDefine.ScriptPuppetNpc when npc.Nation != Nationless:
                return role.Get<Bounties>().WantedTrackData?.targetName == npc.Name ? Bounty : IsProtected(npc) ? Protected : Neutral;
            case ObjPropDefine.ScriptPuppetNpc or ObjPropDefine.ScriptPetNpc
                or ObjPropDefine.ScriptCustomNpc or ObjPropDefine.ScriptPatrolNpc:
                return Neutral;
        }

        // Only scripts not handled above get here, so convoys, puppets and pets never turn
        // hostile.
        if (!IsEnemy(npc))
            return Neutral;
        // With scene type 0, a battle NPC of the role's own camp stays neutral unless it has a red
        // name or bKidnap is set.
        if (row.Script == ObjPropDefine.ScriptBattleNpc)
            return CampManager.GetSceneType() != 0 || npc.IsRedName || npc.bKidnap || npc.mCamp != role.mCamp ? Hostile : Neutral;
        return GameSceneManager.bSceneInOutside ? HostileOutside : Hostile;
    }

    /// <summary>Whether it is a player of a low level.</summary>
    private static bool IsProtected(CGameObject obj) =>
        obj.miType == CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER && obj.mLevel <= SkillDetermination.PlayersProtectionRating;

    /// <summary>
    /// Any other relation counts as no enemy. NpcHeadInfoItem also uses this to choose a tower's
    /// bar.
    /// </summary>
    private protected static bool IsEnemy(CGameObject obj) =>
        SkillDetermination.CheckIsEnemy(obj) == (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY;

    private static string NameOf(IGameSceneObject data) => TextManager.GetNameString(TextOf(data, ObjPropDefine.PropConfig)) ?? "";

    /// <summary>
    /// A missing property reads as empty text, so callers test only the length.
    /// </summary>
    private protected static string TextOf(IGameSceneObject data, string property) =>
        data.QueryPropString(property, out string value) ? value : "";

    /// <summary>
    /// Accepts null data, and gives 0 for that as for a missing property.
    /// </summary>
    private protected static int IntOf(IGameSceneObject? data, string property) =>
        data?.QueryPropInt(property, out int value) == true ? value : 0;
}
