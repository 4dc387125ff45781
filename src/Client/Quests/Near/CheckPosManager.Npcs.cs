using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;

namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    private const string Escort = "CallEscort";
    private const string Worship = "Worship";
    private const string Quest = "TaskAccept";

    /// <summary>Somebody has come who offers a button to whoever is near.</summary>
    /// <param name="_sceneId">The scene in which it does.</param>
    /// <param name="distance">0 for the usual one.</param>
    /// <param name="bCheckY">One must be at its height, too.</param>
    public static void CheckNpcIsAdd(
        string npcId, Vector3 npcPos, string btnName, string _sceneId, bool _isAltarNPC, string _NPCstrID,
        float distance, bool bCheckY, int nation) =>
        Add(new()
        {
            npcID = npcId,
            targetPos = npcPos,
            btnName = btnName,
            sceneId = _sceneId,
            isAltarNPC = _isAltarNPC,
            NPCstrID = _NPCstrID,
            distance = distance == 0 ? CheckPos.UsualDistance : distance,
            bCheckY = bCheckY,
            nation = nation,
            callFunction = OnTimerNpcNear,
        });

    /// <summary>The role has just walked up to somebody: what he offers needn't wait for the next look.</summary>
    internal static void Meet(CGameObject npc)
    {
        if (ObjectManager.mRole is { } role && s_list.Find(check => check.NPCstrID == npc.mstrIdent) is { isEnter: false } his
            && his.IsAround(role.Position))
            EnterNow(his);
    }

    public static void RemoveNpc(string npcID, string stringId)
    {
        if (s_list.Find(check => check.taskId == -1 && check.GuideId.Length == 0
            && (check.NPCstrID.Length > 0 ? check.NPCstrID == stringId : check.npcID == npcID)) is not { } gone)
            return;
        Remove(gone);
        if (!gone.isEnter)
            return;
        gone.isEnter = false;
        Offer(gone);
    }

    /// <summary>The function that must be open for a button.</summary>
    public static FuncType GetFuncType(string? btnName) => btnName switch
    {
        Escort => FuncType.Escort,
        "GuildDrink" => FuncType.Guild,
        Worship => FuncType.Worship,
        "OfferNpc" => FuncType.Wanted,
        _ => FuncType.None,
    };

    /// <summary>The nearest of those who offer a button to the role now: several may stand side by side.</summary>
    internal static CheckPos? NearestWith(string btnName) => ObjectManager.mRole is not { } role ? null
        : s_list
            .Where(check => check.isEnter && check.btnName == btnName && !check.isAltarNPC)
            .MinBy(check => Vector3.DistanceSquared(check.targetPos, role.Position));

    private static void OnTimerNpcNear(CheckPos check)
    {
        if (!check.isAltarNPC || !check.isEnter)
            Offer(check);
    }

    /// <summary>Shows the button while anybody who offers it is near.</summary>
    private static void Offer(CheckPos check)
    {
        if (PlayerMainPanel.Get<NpcButtons>() is not { } buttons || !buttons.npcBtns.TryGetValue(check.btnName, out var button))
            return;
        var near = check.isEnter ? check : s_list.FindLast(other => other.isEnter && other.btnName == check.btnName && !other.isAltarNPC);
        button.Active = near != null && IsOffered(near);
        buttons.activeNpcID[check.btnName] = near;
    }

    private static bool IsOffered(CheckPos check) => ObjectManager.mRole is { } role && check.btnName switch
    {
        Worship => role.mLevel >= GameConfigManager.GetIntVal("WorshipLimitLevel"),
        Quest => TaskAcceptRecordData.CanAcceptedByNpcId(check.npcID),
        Escort when role.Get<Escorts>().EscortID != 0 => false,
        _ => role.Get<Functions>().CheckFuncActivity(GetFuncType(check.btnName), showTip: false),
    };
}
